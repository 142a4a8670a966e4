#pragma once

#include <string>
#include <vector>

namespace game
{

// The package files that the application itself brings.
struct BuildinFileManifest
{
    struct Element
    {
        std::string PackageName, FileName, FileCRC32;

        void Fields(auto& field)
        {
            field("PackageName", PackageName), field("FileName", FileName), field("FileCRC32", FileCRC32);
        }
    };

    std::vector<Element> BuildinFiles;

    void Fields(auto& field) { field("BuildinFiles", BuildinFiles); }
};

} // namespace game
