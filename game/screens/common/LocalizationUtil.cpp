#include "game/screens/common/LocalizationUtil.h"

#include "framework/App.h"
#include "framework/language/LocalizationKit.h"

namespace game
{

std::string LocalizationUtil::GroupDigits(int number)
{
    std::string text = Format("{0}", number);
    for (int at = int(text.size()) - 3; at > 0; at -= 3)
        text.insert(size_t(at), ",");
    return text;
}

// One value after the other: what comes in with the first is filled by the next.
std::string LocalizationUtil::TranslateTexts(const std::string& termKey, const std::vector<std::string>& args)
{
    std::string text = App::Localization->Translate(termKey);
    for (size_t i = 0; i < args.size(); ++i)
    {
        const std::string place = Format("{{0}}", i);
        for (size_t at = text.find(place); at != text.npos; at = text.find(place, at + args[i].size()))
            text.replace(at, place.size(), args[i]);
    }
    return text;
}

} // namespace game
