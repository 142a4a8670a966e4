/*
 * Looks up the tile type from args in a fixed table and fills in title, explanation and picture
 * from the entry found. A new special tile needs an entry in that table, two texts and a sprite in
 * the journey atlas.
 */
#include "game/screens/journey/NewObsUnlockView.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/player/LocalizationUtil.h"
#include <map>

namespace game
{
namespace
{

struct Explanation
{
    const char* picture;
    std::string text; // text key of the name; with "_desc" added, that of the explanation
};
const std::map<TileType, Explanation> Explanations{
    {TileType::Obstacle, {"img_stone", "k_tile_stone"}},
    {TileType::Puzzle, {"img_mystery", "k_tile_mystery"}},
    {TileType::Lock, {"img_forzen", "k_tile_frozen"}},
    {TileType::Link, {"img_linked", "k_tile_linked"}},
    {TileType::MagicMove, {"img_arrow", "k_tile_arrow"}},
    {TileType::Layered, {"img_hidden", "k_tile_stacked"}},
};

} // namespace

void NewObsUnlockView::OnEnter()
{
    // Connected before the lookup, so that the player can close the popup even if the type is
    // unknown.
    Utility::UIButton::AddButtonListener(Child("btn_Continue"), this,
                                         [] { App::UI->Close<NewObsUnlockView>(); },
                                         {.effectType = Utility::BtnEffectType::None});
    auto found = Explanations.find(args.type);
    // For a type without an entry a warning is logged, and the texts and picture stay as the
    // prefab has them.
    if (found == Explanations.end())
        return LogKit::W(Format("[NewObsUnlockView] Unsupported gameplay type: {0}", int(args.type)));
    const Explanation& explanation = found->second;
    Child("txt_title")->text = LocalizationUtil::Translate(explanation.text);
    // Both texts come from one key: Lock takes its title from "k_tile_frozen" and its explanation
    // from "k_tile_frozen_desc".
    Child("txt_tips")->text = LocalizationUtil::Translate(explanation.text + "_desc");
    Child("picture")->sprite =
        std::string("Assets/QNGame/Bundles/Atlas/UI_journey.spriteatlas/") + explanation.picture;
}

} // namespace game
