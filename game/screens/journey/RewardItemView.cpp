#include "game/screens/journey/RewardItemView.h"

#include "game/player/LocalizationUtil.h"

namespace game
{

static const char* PictureOf(PropConfig::PropType type)
{
    using enum PropConfig::PropType;
    return type == Hint     ? "Assets/QNGame/Bundles/Atlas/UI_props.spriteatlas/prop_hint"
           : type == Undo   ? "Assets/QNGame/Bundles/Atlas/UI_props.spriteatlas/prop_undo"
           : type == Hammer ? "Assets/QNGame/Bundles/Atlas/UI_props.spriteatlas/prop_hammer"
                            : "Assets/QNGame/Bundles/Atlas/UI_common.spriteatlas/icon_coin";
}

void RewardItemView::Init(PropConfig::PropType type, int count)
{
    Child("img_icon")->sprite = PictureOf(type);
    Child("txt_itemNums")->text =
        LocalizationUtil::Translate("k_symbol_num", "×", LocalizationUtil::GroupDigits(count));
}

} // namespace game
