#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

namespace sdk
{

// Path of a page, including its parent pages: "/home/settings".
class RoutePath
{
public:
    // `segmentSpecifier` makes this a placeholder for a value, such as an id: "/home/:id".
    explicit RoutePath(std::string name, bool segmentSpecifier = false, std::optional<RoutePath> parent = {});

    static RoutePath Anonymous();      // a unique path, equal only to its copies
    static const RoutePath& Invalid(); // the current path while no page is open
    bool IsValid() const { return *this != Invalid(); }

    const std::string& Name() const { return _name; }
    bool SegmentSpecifier() const { return _segmentSpecifier; }
    const RoutePath* Parent() const { return _parent.get(); }
    bool IsAnonymous() const { return _isAnonymous; }

    std::string MainPath() const; // "/settings", or "/home/:id" for a segment
    std::string Path() const;     // with all parents: "/home/settings"

    // Path() with `segmentPath` in place of the placeholder, followed by "?key=value&..", not escaped.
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
