#include "engine/assets/Assets.h"
#include <algorithm>
#include <fstream>

namespace engine
{

static std::vector<std::string> folders;

static std::string FileOf(const std::string& path)
{
    for (auto folder = folders.rbegin(); folder != folders.rend(); ++folder)
        for (const char* ending : {"", ".json", ".svg", ".ogg"})
            if (std::ifstream(*folder + "/" + path + ending).peek() != EOF)
                return *folder + "/" + path + ending;
    return "";
}

void Assets::AddFolder(const std::string& folder)
{
    std::erase(folders, folder);
    folders.push_back(folder);
}
bool Assets::Has(const std::string& path)
{
    return !FileOf(path).empty();
}
void Assets::Unload(const std::string&) {}
std::string Assets::Bytes(const std::string& path)
{
    std::ifstream file(FileOf(path));
    return {std::istreambuf_iterator<char>(file), {}};
}
float Assets::LengthOf(const std::string&)
{
    return 1;
}

Later<bool> Assets::Load(std::string path)
{
    co_await NextFrame();
    co_return Has(path);
}

} // namespace engine
