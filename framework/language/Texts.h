#pragma once

#include <map>
#include <string>

namespace game
{

// The translated texts of one language. They come from the asset CODE.json, which has the texts by their
// keys. Texts that a regional file ("pt-BR") lacks come from the file of its language, which is named "pt" or
// by the language's own code in ILLanguage.cpp, "pt-PT".
class Texts
{
public:
    explicit Texts(std::string folder) : _folder(std::move(folder)) {}

    void SetLanguage(const std::string& code);
    bool IsRightToLeft() const;

    // Falls back to the English text, and then to the key itself.
    std::string Translate(const std::string& key) const;

private:
    using Table = std::map<std::string, std::string>;

    std::string FileOf(const std::string& code) const { return _folder + "/" + code + ".json"; }
    Table Read(const std::string& code) const;

    std::string _folder, _language;
    Table _texts;
};

} // namespace game
