/*
 * Builds the text of a route path from names and parents, and compares and hashes paths by value,
 * so that they can be keys of an unordered map. Copies of a path share its parent, which is const.
 */
#include "sdk/core/navigation/RoutePath.h"

#include "engine/values/Format.h"
#include "sdk/core/values/IdUtils.h"
#include <stdexcept>
#include <utility>

namespace sdk
{

RoutePath::RoutePath(std::string name, bool segmentSpecifier, std::optional<RoutePath> parent)
    : _name(std::move(name)), _segmentSpecifier(segmentSpecifier),
      _parent(parent ? std::make_shared<RoutePath>(*std::move(parent)) : nullptr)
{
}

RoutePath RoutePath::Anonymous()
{
    RoutePath path(IdUtils::UuidV4());
    path._isAnonymous = true;
    return path;
}

const RoutePath& RoutePath::Invalid()
{
    static const RoutePath invalid("");
    return invalid;
}

std::string RoutePath::MainPath() const
{
    if (!_segmentSpecifier)
        return "/" + _name;
    return (_parent ? _parent->MainPath() : "") + "/:" + _name;
}

std::string RoutePath::Path() const
{
    if (_segmentSpecifier || !_parent)
        return MainPath();
    return _parent->Path() + MainPath();
}

std::string RoutePath::PathWithParams(const std::string& segmentPath,
                                      const std::map<std::string, std::string>& queryParams) const
{
    std::string path = Path();
    if (_segmentSpecifier)
    {
        if (segmentPath.empty())
            throw std::invalid_argument(
                engine::Format("The route({0}) needs to provide segment path parameters!!", path));
        // Cuts at the colon: "/home/:id" has 9 characters and the name 2, so the text from
        // position 6 on is replaced, and "42" gives "/home/42".
        path.replace(path.size() - _name.size() - 1, std::string::npos, segmentPath);
    }
    char before = '?';
    for (const auto& [key, value] : queryParams)
        path += std::exchange(before, '&') + key + "=" + value;
    return path;
}

bool operator==(const RoutePath& a, const RoutePath& b)
{
    // Two parents are compared by value, up to the root. If either is null, the pointers match
    // only when both are.
    bool sameParent = a._parent && b._parent ? *a._parent == *b._parent : a._parent == b._parent;
    return sameParent && a._name == b._name && a._segmentSpecifier == b._segmentSpecifier &&
           a._isAnonymous == b._isAnonymous;
}

} // namespace sdk

size_t std::hash<sdk::RoutePath>::operator()(const sdk::RoutePath& path) const
{
    // Uses the same fields as operator==, so equal paths get equal hashes. Without a parent, a
    // placeholder contributes 0 * 31 + 2 + 0 = 2.
    size_t parent = path.Parent() ? (*this)(*path.Parent()) : 0;
    return hash<string>()(path.Name()) ^ (parent * 31 + path.SegmentSpecifier() * 2 + path.IsAnonymous());
}
