#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <optional>

namespace app
{
namespace
{

// The layers of the code, lowest first. A folder may include files of its own layer and of those above it in
// this list.
const std::vector<std::vector<std::string>> Layers{
    {"engine/"},
    {"sdk/core/values/"},
    {"sdk/core/log/"},
    {"sdk/core/start/"},
    {"sdk/core/channel/"},
    {"sdk/core/device/"},
    {"sdk/core/storage/"},
    {"sdk/core/web/"},
    {"sdk/core/config/"},
    {"sdk/core/consent/"},
    {"sdk/core/analytics/"},
    {"sdk/core/navigation/", "sdk/core/lifecycle/"},
    {"sdk/core/account/"},
    {"sdk/core/ads/"},
    {"sdk/core/Start.cpp"},
    {"framework/"},
    {"sdk/uikit/UsingEngine.h", "sdk/uikit/KivoApp."},
    {"sdk/uikit/theme/", "sdk/uikit/measures/"},
    {"sdk/uikit/widgets/", "sdk/uikit/layout/"},
    {"sdk/uikit/"},
    {"sdk/ads/"},
    {"sdk/debug/"},
    {"game/rules/"},
    {"game/player/"},
    {"game/services/"},
    {"game/catalogs/"},
    {"game/"},
    {"phone/"},
    {"app/"},
};

// The index of a file's layer; none if its folder isn't listed.
std::optional<size_t> LayerIndexOf(const std::string& file)
{
    for (size_t layer = 0; layer < Layers.size(); ++layer)
        for (const std::string& folder : Layers[layer])
            if (file.starts_with(folder))
                return layer;
    return {};
}

std::vector<std::string> IncludesOf(const std::filesystem::path& file)
{
    const std::string word = "#include ";
    std::ifstream lines(file);
    std::vector<std::string> includes;
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with(word))
            includes.push_back(line.substr(word.size() + 1, line.find_last_of("\">") - word.size() - 1));
    return includes;
}

TEST(IncludesTest, EachFolderKnowsOnlyThoseBelowIt)
{
    const std::filesystem::path root = "../..";
    int files = 0;
    for (const char* top : {"engine", "sdk", "framework", "game", "phone", "app"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root / top))
        {
            if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp")
                continue;
            ++files;
            const std::string file = std::filesystem::relative(entry.path(), root).string();
            std::optional<size_t> layer = LayerIndexOf(file);
            ASSERT_TRUE(layer) << file << " is in no layer: add its folder to Layers in IncludesTest.cpp";
            for (const std::string& include : IncludesOf(entry.path()))
            {
                EXPECT_LE(LayerIndexOf(include).value_or(0), *layer) << file << " includes " << include;
                for (const auto& [library, folder] : {std::pair("curl/", "sdk/core/web/"),
                                                      {"sqlite3.h", "phone/"},
                                                      {"boost/", "sdk/debug/rpc/"}})
                    EXPECT_TRUE(!include.starts_with(library) || file.starts_with(folder))
                        << file << " includes " << include;
            }
        }
    EXPECT_GT(files, 100);
}

} // namespace
} // namespace app
