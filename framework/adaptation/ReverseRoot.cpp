#include "framework/adaptation/ReverseRoot.h"

#include "framework/App.h"
#include "framework/language/LocalizationKit.h"

namespace game
{

ReverseRoot::ReverseRoot()
{
    if (App::Localization->CurrentIsRTLLanguage())
        Reverse();
}

void ReverseRoot::Mirror(bool reverse)
{
    if (std::exchange(_alreadyReverse, reverse) == reverse)
        return;
    node.mirrored = !node.mirrored;
    for (const Ref<KeepReverse>& kept : node.GetAll<KeepReverse>())
        kept->node.mirrored = reverse;
}

KeepReverseWhenAdded::KeepReverseWhenAdded()
{
    if (App::Localization->CurrentIsRTLLanguage())
        node.mirrored = !node.mirrored;
}

Vec2 FixRTL(Vec2 to)
{
    return App::Localization->CurrentIsRTLLanguage() ? Vec2{-to.x, to.y} : to;
}

} // namespace game
