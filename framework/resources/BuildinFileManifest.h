#pragma once

#include <string>
#include <vector>

namespace game
{

// The list of package files that ship with the application.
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
