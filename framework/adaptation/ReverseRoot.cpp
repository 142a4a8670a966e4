#include "framework/adaptation/ReverseRoot.h"

#include "engine/tree/Service.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"

namespace game
{

namespace
{
struct AppDirection
{
    std::optional<bool> isRightToLeft;
};
} // namespace

void SetRightToLeft(std::optional<bool> isRightToLeft)
{
    The<AppDirection>().isRightToLeft = isRightToLeft;
}

// Without the component App, there is no current language.
static bool IsRightToLeft()
{
    return The<AppDirection>().isRightToLeft.value_or(App::Localization &&
                                                      App::Localization->CurrentIsRTLLanguage());
}

ReverseRoot::ReverseRoot()
{
    if (IsRightToLeft())
        Reverse();
}

void ReverseRoot::Mirror(bool reverse)
{
    if (std::exchange(_alreadyReverse, reverse) == reverse)
        return;
    if (!_isSubRoot)
        node.mirrored = !node.mirrored;
    for (const Ref<KeepReverse>& kept : node.GetAll<KeepReverse>())
        kept->node.mirrored = reverse;
}

KeepReverseWhenAdded::KeepReverseWhenAdded()
{
    if (IsRightToLeft())
        node.mirrored = true; // also on a copy of a node that is mirrored already, such as a row of a List
}

Vec2 FixRTL(Vec2 to)
{
    return IsRightToLeft() ? Vec2{-to.x, to.y} : to;
}

} // namespace game
