/*
 * Loads the JSON of templates and resolves "use". SourceOf looks in the cache; otherwise it takes
 * the JSON from the preloaded files or reads it, merges it over the template that it uses and
 * caches the result. PreloadTemplate only parses one file ahead of time: a template that this one
 * uses is not loaded with it.
 */
#include "templates/Source.h"
#include "assets/Lookup.h"
#include "engine/host/Files.h"
#include "engine/tasks/Threads.h"
#include <algorithm>

namespace engine
{

static std::map<std::string, Json> sources;
static std::map<std::string, Json> preloaded; // by file: loaded by PreloadTemplate, not used yet

void ClearSourceCache()
{
    sources.clear();
    preloaded.clear();
}

static std::string FileOfTemplate(const std::string& path)
{
    return ResolveAsset(WithDefaultExtension(path, ".prefab"));
}

static Json Parse(const std::string& path, const std::string& file)
{
    std::optional<std::string> text = Files::Read(file);
    if (!text)
        throw std::runtime_error("no template " + path);
    try
    {
        return ParseJson(*text);
    }
    catch (const std::exception& error)
    {
        throw std::runtime_error(path + ": " + error.what());
    }
}

Task PreloadTemplate(std::string path)
{
    if (sources.contains(path))
        co_return;
    try
    {
        std::string file = FileOfTemplate(path);
        Json json = co_await RunOnWorker([=] { return Parse(path, file); });
        preloaded[file] = std::move(json);
    }
    catch (const std::exception&)
    {
    }
}

static Json Parse(const std::string& path)
{
    std::string file = FileOfTemplate(path);
    // Takes the entry out, as the merged result is cached in sources from then on.
    auto read = preloaded.extract(file);
    return read ? std::move(read.mapped()) : Parse(path, file);
}

using Users = std::vector<std::string>; // templates that "use" the one being read, innermost last

static const Json& SourceOf(const std::string& path, Users& users);

// Children first: merging would drop the nulls with which they remove parts of the template that they use.
static Json ResolveUse(Json json, Users& users)
{
    if (!json.is_object())
        return json;
    for (auto& [key, value] : json.items())
        if (key.starts_with('/'))
            value = ResolveUse(std::move(value), users);
    auto base = json.find("use");
    if (base == json.end())
        return json;
    if (!base->is_string())
        throw std::runtime_error(users.back() + " can't use " + base->dump());
    // A copy, as the merge must not change the cached template.
    Json whole = SourceOf(*base, users);
    json.erase(base);
    // Own values win and a null removes a key: {"size": 1, "/A": {}} merged with {"/A": null}
    // gives {"size": 1}.
    whole.merge_patch(json);
    return whole;
}

static const Json& SourceOf(const std::string& path, Users& users)
{
    if (auto known = sources.find(path); known != sources.end())
        return known->second;
    // If A uses B and B uses A, users holds A and B when A is wanted again, and this throws
    // instead of recursing forever.
    if (std::ranges::count(users, path))
        throw std::runtime_error(path + " uses itself");
    users.push_back(path);
    Json json = ResolveUse(Parse(path), users);
    users.pop_back();
    return sources[path] = std::move(json);
}

const Json& SourceOf(const std::string& path)
{
    Users users;
    return SourceOf(path, users);
}

} // namespace engine
