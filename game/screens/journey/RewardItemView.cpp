/*
 * Fills one reward entry with the icon for its type and its count, as in "×3".
 */
#include "game/screens/journey/RewardItemView.h"

#include "game/player/LocalizationUtil.h"
#include "game/player/PlayerData.h"

namespace game
{

static std::string PictureOf(PropConfig::PropType type)
{
    const GameProp* prop = PlayerData::Instance().GetProp(type);
    // Coins have no GameProp, and the missing entry selects the coin icon. Any other type without
    // one gets that icon too.
    return prop ? "Assets/QNGame/Bundles/Atlas/UI_props.spriteatlas/prop_" + prop->PropName()
                : "Assets/QNGame/Bundles/Atlas/UI_common.spriteatlas/icon_coin";
}

void RewardItemView::Init(PropConfig::PropType type, int count)
{
    Child("img_icon")->sprite = PictureOf(type);
    Child("txt_itemNums")->text =
        LocalizationUtil::Translate("k_symbol_num", "×", LocalizationUtil::GroupDigits(count));
}

} // namespace game
