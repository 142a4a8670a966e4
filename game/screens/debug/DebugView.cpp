/*
 * Fills the three debug screens, which share the setup of title and close button. DebugView makes
 * a row of each action from DebugLogic and covers them with a mask until a code is accepted. The
 * config screen has one row per key, and the statistics screen reloads its lines whenever a record
 * is added.
 */
#include "game/screens/debug/DebugView.h"

#include "engine/ui/TextField.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsRecords.h"
#include "game/screens/debug/DebugLogic.h"
#include "sdk/debug/panel/DebuggerViewRoot.h"

namespace game
{

using sdk::OptionModel;
using sdk::OptionRows;

template <class Screen> static Ref<sdk::DebuggerViewRoot> PanelOf(Screen* screen, const std::string& title)
{
    // Since the type of `screen` is a template parameter, `template` is needed for the compiler to
    // read the < as the start of a type argument.
    auto panel = screen->node.template Child<sdk::DebuggerViewRoot>("debug_panel");
    panel->RefreshTabs({title}, title);
    panel->CloseClicked.Connect(screen, [] { App::UI->Close<Screen>(); });
    return panel;
}

// ---------------------------------------------------------------- actions

static std::shared_ptr<OptionModel> RowFor(const DebugData& data)
{
    auto row = std::make_shared<OptionModel>(OptionModel{.OptName = data.ActionName});
    // Field and button share this string, so the action gets the text as it is when the button is
    // tapped.
    auto typed = std::make_shared<std::string>(data.Input ? data.Input() : "");
    if (data.Input)
        row->AddInput(typed);
    if (data.Action)
        row->AddButton(data.ButtonName, [action = data.Action, typed] { action(*typed); });
    return row;
}

void DebugView::OnEnter()
{
    OptionRows::Models rows;
    for (const DebugData& data : DebugLogic::Instance().DebugDataArray())
        rows.push_back(RowFor(data));
    PanelOf(this, "Debug")->Rows->Show(rows);
    _mask->Show(!DebugLogic::Instance().CheckNoPasswordMode());
    Child<TextField>("obj_pwd/text")->submitted.Connect(this, &DebugView::TryCode);
}

void DebugView::TryCode()
{
    // After a wrong code the mask stays and another try is possible.
    if (DebugLogic::Instance().CheckCode(Child("obj_pwd/text")->text))
        _mask->Hide();
}

// ---------------------------------------------------------------- data

void RemoteConfigDebugView::OnEnter()
{
    auto panel = PanelOf(this, "Remote Config");
    OptionRows::Models rows;
    for (const auto& [key, json] : RemoteConfigManager::Instance().GetAllRemoteConfigData())
    {
        // Captures copies, because the button is tapped long after the loop has ended.
        auto show = [dialog = panel->Dialog, key, json] { dialog->ShowDetails(key, json, json); };
        rows.push_back(std::make_shared<OptionModel>(OptionModel{.OptName = key}));
        rows.back()->AddButton("Open", show);
    }
    panel->Rows->Show(rows);
}

void StatisticsDebugView::OnEnter()
{
    PanelOf(this, "Statistics");
    // Shows the existing records first; the signal only reports new ones.
    Refresh();
    StatisticsRecords::Instance().added.Connect(this, &StatisticsDebugView::Refresh);
}

void StatisticsDebugView::Refresh()
{
    Child<OptionRows>("rows")->ShowLines(StatisticsRecords::Instance().All());
}

} // namespace game
