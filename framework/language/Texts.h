#pragma once

#include <map>
#include <string>

namespace game
{

// What the game says in one language. The asset CODE.json has the texts of a language by their keys: those
// for one country in "zh-HK", those for all other countries in "zh".
class Texts
{
public:
    explicit Texts(std::string folder) : _folder(std::move(folder)) {}

    void SetLanguage(const std::string& code);
    bool IsRightToLeft() const;

    // In English when the language lacks it, and the key itself when English does, too.
    std::string Translate(const std::string& key) const;

private:
    using Table = std::map<std::string, std::string>;

    Table Read(const std::string& code) const;

    std::string _folder, _language;
    Table _texts;
};

} // namespace game
