#include "framework/language/Texts.h"

#include "engine/assets/Assets.h"
#include "framework/utility/Json.h"
#include <set>

namespace game
{

void Texts::SetLanguage(const std::string& code)
{
    _language = code;
    _texts = Read(code);
    _texts.merge(Read("en"));
}

bool Texts::IsRightToLeft() const
{
    static const std::set<std::string> codes{"ar", "fa", "he", "ur"};
    return codes.contains(_language);
}

std::string Texts::Translate(const std::string& key) const
{
    auto found = _texts.find(key);
    return found == _texts.end() ? key : found->second;
}

Texts::Table Texts::Read(const std::string& code) const
{
    std::string file = _folder + "/" + code + ".json";
    if (!Assets::Has(file))
        return {};
    return Utility::Json::Deserialize<Table>(Assets::Bytes(file)).value_or(Table());
}

} // namespace game
