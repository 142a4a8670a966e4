#include "templates/Source.h"
#include "engine/assets/Assets.h"
#include <algorithm>

namespace engine
{

static std::map<std::string, Json> sources;

void ForgetSources()
{
    sources.clear();
}

static Json Parse(const std::string& path)
{
    std::string text = Assets::Bytes(path);
    if (text.empty())
        throw std::runtime_error("no template " + path);
    try
    {
        return Json::parse(text);
    }
    catch (const Json::parse_error& error)
    {
        auto line = 1 + std::count(text.begin(), text.begin() + std::min(error.byte, text.size()), '\n');
        throw std::runtime_error(path + ": line " + std::to_string(line) + " is no JSON");
    }
}

using Users = std::vector<std::string>; // of the template that is being read, the innermost last

static const Json& SourceOf(const std::string& path, Users& users);

static Json LayOver(Json json, Users& users)
{
    if (!json.is_object())
        return json;
    if (auto base = json.find("use"); base != json.end())
    {
        if (!base->is_string())
            throw std::runtime_error(users.back() + " can't use " + base->dump());
        Json whole = SourceOf(*base, users);
        json.erase(base);
        whole.merge_patch(json);
        json = std::move(whole);
    }
    for (auto& [key, value] : json.items())
        if (key.starts_with('/'))
            value = LayOver(std::move(value), users);
    return json;
}

static const Json& SourceOf(const std::string& path, Users& users)
{
    if (auto known = sources.find(path); known != sources.end())
        return known->second;
    if (std::ranges::count(users, path))
        throw std::runtime_error(path + " uses itself");
    users.push_back(path);
    Json json = LayOver(Parse(path), users);
    users.pop_back();
    return sources[path] = std::move(json);
}

const Json& SourceOf(const std::string& path)
{
    Users users;
    return SourceOf(path, users);
}

} // namespace engine
