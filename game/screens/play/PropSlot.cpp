/*
 * Keeps a prop button in step with the player's stock: the result of GetState decides which badge
 * is visible and whether the slot looks disabled. The constructor subscribes Refresh to changes of
 * the prop, the remote config and ad availability, then calls it once for the first drawing. A
 * press goes to the GameLogic method listed for the slot's type, without a look at the state.
 */
#include "game/screens/play/PropSlot.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "game/flow/DEZIroReduvav.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/PlayerData.h"
#include <algorithm>
#include <map>

namespace game
{
namespace
{

using PropConfig::PropType;

// The constructor looks its type up with at(), which throws if there is no entry, so a type that
// gets a slot needs a row here.
const std::map<PropType, void (GameLogic::*)()> Actions{
    {PropType::Hint, &GameLogic::UseHint},
    {PropType::Undo, &GameLogic::UseUndo},
    {PropType::Hammer, &GameLogic::EnterHammerMode},
    {PropType::Shuffle, &GameLogic::UseShuffle},
};

bool CanUndo()
{
    const auto& game = GameLogic::Instance().InGameData;
    return game && !game->UndoHistory.empty();
}

} // namespace

PropSlot::PropSlot()
{
    App::Event->AddEvent(PlayerData::Instance().GetProp(type)->Changed(), this, &PropSlot::Refresh);
    App::Event->AddEvent(EventDefines::OnRemoteConfigFetched, this, &PropSlot::Refresh); // may unlock it
    DEZIroReduvav::Instance().availabilityChanged.Connect(this, &PropSlot::Refresh);
    Utility::UIButton::AddButtonListener(&node, this,
                                         [use = Actions.at(type)] { (GameLogic::Instance().*use)(); });
    Child("txt_free")->text = LocalizationUtil::Translate("k_free");
    Refresh();
}

// The order of the checks is the priority: Undo with an empty history is Banned even if the player
// owns some, and a free use comes before the owned count.
PropSlot::State PropSlot::GetState() const
{
    const GameProp& prop = *PlayerData::Instance().GetProp(type);
    if (!prop.CheckUnlockCondition())
        return State::Locked;
    if (type == PropType::Undo && !CanUndo())
        return State::Banned;
    if (prop.HasGuideFreeUse())
        return State::Free;
    if (prop.Count() > 0)
        return State::Owned;
    return GameLogic::IsOfferedForAd(prop) ? State::FreeAd : State::Buy;
}

void PropSlot::Refresh()
{
    const GameProp& prop = *PlayerData::Instance().GetProp(type);
    State state = GetState();
    // Badges are matched by name, so a renamed State or badge node would leave that state without
    // a badge.
    for (const Ref<Node>& badge : _badges->Children())
        badge->Show(badge->name == ToText(state));
    Ref<Node> count = Child("txt_count");
    count->text = ToText(prop.Count());
    count->font.size = prop.Count() < 10 ? 42 : 30;
    // Text 30 wide gives max(72, 66) = 72; text 50 wide gives 86.
    Child("Owned")->size.x = std::max(72.f, count->TextSize().x + 36); // round, wider for long numbers
    Child("txt_price")->text = LocalizationUtil::GroupDigits(prop.CoinPrice());

    bool isOff = state == State::Locked || state == State::Banned;
    _slot->sprite = isOff ? "Assets/QNGame/Bundles/Atlas/UI_props.spriteatlas/prop_slot_ban"
                          : "Assets/QNGame/Bundles/Atlas/UI_props.spriteatlas/prop_slot";
    _icon->alpha = isOff ? 0.55f : 1;
}

void PropSlot::SetSelected(bool isSelected)
{
    _select->Show(isSelected);
}

} // namespace game
