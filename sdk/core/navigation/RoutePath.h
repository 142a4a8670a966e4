#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

namespace sdk
{

// Names a page, with the pages that it stands in.
class RoutePath
{
public:
    // With `segmentSpecifier` it stands for a value that changes, such as an id.
    explicit RoutePath(std::string name, bool segmentSpecifier = false, std::optional<RoutePath> parent = {});

    static RoutePath Anonymous();      // equal to no other
    static const RoutePath& Invalid(); // the path on top when no page is open
    bool IsValid() const { return *this != Invalid(); }

    const std::string& Name() const { return _name; }
    bool SegmentSpecifier() const { return _segmentSpecifier; }
    const RoutePath* Parent() const { return _parent.get(); }
    bool IsAnonymous() const { return _isAnonymous; }

    std::string MainPath() const; // "/settings", or "/home/:id" for a segment
    std::string Path() const;     // with all parents: "/home/settings"

    // Path, with the value in place of the segment, and "?key=value&.." behind it.
    std::string PathWithParams(const std::string& segmentPath,
                               const std::map<std::string, std::string>& queryParams = {}) const;

    friend bool operator==(const RoutePath& a, const RoutePath& b);

private:
    std::string _name;
    bool _segmentSpecifier = false;
    std::shared_ptr<const RoutePath> _parent;
    bool _isAnonymous = false;
};

} // namespace sdk

template <> struct std::hash<sdk::RoutePath>
{
    size_t operator()(const sdk::RoutePath& path) const;
};
