/*
 * Drives the debug panel and its ads monitor by taps, as a developer would, and reads the result
 * from the nodes, the clipboard or the log. The fixture offers the steps: Open() goes through the
 * monitor to a tab, Press() taps and waits, Content(), Copied() and Details() read a row. Later
 * tests add rows of their own through the shared DebugOptionsController, whose tabs, rows and
 * callbacks may change while the panel is open.
 */
#include "FakeAdsSdk.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/host/Log.h"
#include "engine/ui/Toggle.h"
#include "engine/values/Format.h"
#include "sdk/core/account/AccountManager.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/AppProperty.h"
#include "sdk/core/storage/KivoSettings.h"
#include "sdk/debug/KivoDebugger.h"
#include "sdk/debug/monitor/AdStatus.h"
#include "sdk/debug/panel/DebugOptionsController.h"
#include "sdk/debug/rpc/WebsocketServerService.h"
#include "uikit/KitPlayer.h"
#include <regex>

namespace game
{

using sdk::AccountDataStore;
using sdk::DebugOptionsController;
using Texts = std::pair<std::string, std::string>;

// Tests of the SDK's debug panel within the game.
struct DebugPanelTest : testing::Test
{
    // Declared before the panel, as members are initialized in this order and the game has to run
    // first.
    KitPlayer player;
    DebugOptionsController& panel = DebugOptionsController::Instance();
    // Rows are nodes named after their option, so a row is found by adding its name to this path.
    static inline const std::string Rows = "debugger_root/panel/rows/content/";

    // Opens a tab as a developer does: from the ads monitor.
    void Open(const std::string& tab)
    {
        sdk::KivoDebugger::Instance().ShowAdsMonitor();
        player.Wait(0.1f);
        Press("ads_status");
        Press("tab_" + tab);
    }
    void Press(const std::string& name)
    {
        player.Tap(name);
        // Gives the panel some frames to rebuild itself before the next step looks for its nodes.
        player.Wait(0.1f);
    }
    std::string Content(const std::string& row) { return player.Read(Rows + row + "/texts/line/content"); }
    std::string Copied(const std::string& row, const std::string& button = "btn_copy")
    {
        // A marker: if it is still there afterwards, the button copied nothing.
        ThisDevice().copiedText = "nothing";
        Press(Rows + row + "/" + button);
        return ThisDevice().copiedText;
    }

    // Presses a button that opens a dialog. Returns the dialog's text and what its OK button copies; checks
    // that the other buttons copy nothing.
    Texts Details(const std::string& button)
    {
        ThisDevice().copiedText = "nothing";
        for (const char* closeButton : {"btn_cancel", "card/btn_close"})
        {
            Press(Rows + button);
            Press(closeButton);
            EXPECT_EQ(ThisDevice().copiedText, "nothing") << closeButton;
        }
        Press(Rows + button);
        // Has to be read before OK closes the dialog.
        const std::string shown = player.Read("txt_content");
        Press("btn_ok");
        return {shown, ThisDevice().copiedText};
    }
};

TEST_F(DebugPanelTest, InfoTabShowsAppAndDevice)
{
    Open("Info");
    const std::string device = AccountDataStore::Instance().CurrentDevice.DeviceId;
    for (const auto& [row, content] : {Texts("Kivo SDK", sdk::KivoSdk::Version),
                                       {"Engine Version", "1.0"},
                                       {"Name", "Pondlight"},
                                       {"Bundle Id", "com.pondlight.game"},
                                       {"Version", "1.0.0"},
                                       {"Device ID", device},
                                       {"Debug Mode", "false"},
                                       {"Screen size", "1080 x 2340"}})
        EXPECT_EQ(Content(row), content) << row;
    EXPECT_EQ(Copied("Device ID"), device);
    // These values are not known here. The rows still show N/A, and their copy buttons still write
    // to the clipboard.
    for (const char* unknown : {"Push Token", "Cloud App Id", "Adjust Id", "IDFA", "GSADID"})
    {
        EXPECT_EQ(Content(unknown), "N/A") << unknown;
        EXPECT_NE(Copied(unknown), "nothing") << unknown;
    }
    std::string logged;
    // The listener writes to the text above, which is declared first and therefore outlives the
    // handle that is kept here.
    auto listening = Log::AddListener([&](Log::Kind, std::string_view text) { logged += text; });
    Press(Rows + "TQM/btn_self_click");
    EXPECT_NE(logged.find("文件发送失败！"), logged.npos) << "no chat is set";
    // This row closes the panel and the monitor together, and the SDK reports itself as hidden.
    Press(Rows + "Debugger (2.0.0)/btn_self_click");
    EXPECT_FALSE(player.Sees("debugger_root"));
    EXPECT_FALSE(player.Sees("ads_status"));
    EXPECT_FALSE(sdk::KivoDebugger::Instance().OnVisibleChanged.Get());
}

TEST_F(DebugPanelTest, MasksSecretsButCopiesThem)
{
    // Changes a copy and sets it as a whole, so that the store sees a new user.
    sdk::KivoUser user = *AccountDataStore::Instance().User.Get();
    user.Token = "secret-token", user.AuthToken = "cloud-token";
    AccountDataStore::Instance().User.Set(user);
    Open("Account");
    // The name "Is User " ends with a space, which is needed to find its row.
    for (const auto& [row, content] : {Texts("Is User ", "False"),
                                       {"User ID", user.Uid},
                                       {"Created At", ToText(user.CreatedAtTimestamp)},
                                       {"Uid2Identity", "N/A"},
                                       {"Game Bind Strategy", "IgnoreOnConflict"},
                                       {"Credentials", "1 credentials found"},
                                       {"Cloud User Id", "N/A"},
                                       {"Cloud User Name", "N/A"},
                                       {"Cloud User Email", "N/A"}})
    {
        EXPECT_EQ(Content(row), content) << row;
        // These two rows are left out of the copy check.
        if (row != "Is User " && row != "Credentials")
            EXPECT_EQ(Copied(row), content) << row;
    }
    // Two letters at each end stay readable, with eight stars between them; OK copies the full
    // token.
    EXPECT_EQ(Details("Auth Token/icon"), Texts("se********en", "secret-token"));
    const std::string secret =
        sdk::AppProperty::Get(sdk::PropertyKey::General("anonymous_secret_key", "account"), "");
    // The stored key must be absent from the text on the screen but present in the copied one.
    const auto [shown, copied] = Details("Anonymous/button");
    EXPECT_EQ(shown.find(secret), shown.npos);
    EXPECT_NE(copied.find(secret), copied.npos);

    Press(Rows + "Cloud Token/button"); // refreshes the token
    player.Wait(1);
    // The time is not fixed, so the pattern only demands its form: a date in 20xx, a time in
    // seconds that ends with Z, then an empty line.
    EXPECT_TRUE(std::regex_search(Details("Cloud Token/icon").second,
                                  std::regex("^LastRefreshTime: 20..-..-.. ..:..:..Z\n\n")));

    // Signing out must change the open tab without a press: the rows of the user give way to a
    // single one.
    AccountDataStore::Instance().User.Set({});
    player.Wait(0.1f);
    EXPECT_TRUE(player.Sees(Rows + "No User Logged In"));
    EXPECT_FALSE(player.Sees(Rows + "User ID"));
}

TEST_F(DebugPanelTest, RemoteTabShowsTheFetchedConfig)
{
    Open("Remote");
    EXPECT_TRUE(player.Sees(Rows + "back_home_config [Default]"));
    // The dialog shows the value indented over several lines, while OK copies it in its compact
    // form.
    EXPECT_EQ(Details("back_home_config [Default]/icon"),
              Texts("{\n  \"validation\": 5\n}", "{\"validation\":5}"));
    // Update reads this file as the fetched configuration. The source is part of the row's name,
    // so the row [Default] disappears and [Remote] takes its place.
    Files::Write(ThisDevice().dataFolder + "/remote_config.json",
                 R"({"back_home_config": {"validation": 9}})");
    Press(Rows + "Update/btn_self_click");
    player.Wait(0.5f);
    EXPECT_TRUE(player.Sees(Rows + "back_home_config [Remote]"));
    EXPECT_FALSE(player.Sees(Rows + "back_home_config [Default]"));

    Press("tab_Ads");
    for (const char* row : {"Banner Id", "Interstitial Id", "Rewarded Id"})
        EXPECT_EQ(Content(row), "N/A") << row;
    Press(Rows + "Debugger/btn_self_click");
    // Exactly one error also means that the steps before this one logged none.
    EXPECT_EQ(player.Errors().size(), 1u) << "there is no ads SDK";
}

// ---------------------------------------------------------------- the monitor

TEST_F(DebugPanelTest, MonitorCanBeDraggedAndOpensThePanel)
{
    sdk::KivoDebugger::Instance().ShowAdsMonitor();
    player.Wait(0.1f);
    const Ref<Node> monitor = Scene::Root().Child("ads_status");
    const Vec2 place = monitor->WorldPosition();
    // At rest the monitor is translucent.
    EXPECT_EQ(monitor->alpha, 0.72f);
    player.Drag("ads_status", {50, -70});
    EXPECT_EQ(monitor->WorldPosition(), place + (Vec2{50, -70}));
    EXPECT_FALSE(player.Sees("debugger_root")) << "a drag is no tap";
    // The drag makes the monitor opaque for 5 s: it still is after 4.9 s and no longer after 5.1
    // s.
    player.Wait(4.9f);
    EXPECT_EQ(monitor->alpha, 1);
    player.Wait(0.2f);
    EXPECT_EQ(monitor->alpha, 0.72f);

    Press("ads_status");
    EXPECT_TRUE(player.Sees("tab_Info"));
    EXPECT_FALSE(player.Sees("ads_status"));
    Press("debugger_root/panel/bar/btn_close");
    // The monitor is hidden while the panel is open and comes back where it was dragged to.
    EXPECT_EQ(Scene::Root().Child("ads_status")->WorldPosition(), place + (Vec2{50, -70}));

    // Turns the device while the panel covers the monitor, so that the monitor meets the new
    // screen size only when the panel closes.
    auto turn = [&] {
        Press("ads_status");
        std::swap(ThisDevice().pixels.x, ThisDevice().pixels.y);
        player.Wait(0.1f);
        Press("debugger_root/panel/bar/btn_close");
    };
    turn();
    // Goes to the right edge of the wide screen. After turning back, that place lies outside the
    // narrow one, and the monitor must be moved in; positions count from the middle, hence half
    // the width as the limit.
    player.Drag("ads_status", {3000, 0});
    turn();
    EXPECT_LT(Scene::Root().Child("ads_status")->WorldPosition().x, ThisDevice().CanvasSize().x / 2)
        << "out of reach";
    sdk::KivoDebugger::Instance().CloseAdsMonitor();
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees("ads_status"));
}

TEST_F(DebugPanelTest, MonitorShowsAdStatus)
{
    sdk::KivoDebugger::Instance().ShowAdsMonitor();
    player.Wait(0.1f);
    EXPECT_EQ(player.Read("txt_info"), "ads is on loading...");
    auto ads = FakeAdsSdk::Install();
    // Lets the ads load, so that the Result() of GetAds() is there when the events below are sent.
    player.Wait(1);
    EXPECT_TRUE(player.Read("txt_info").starts_with("BADS: <color=#88FF00>loaded</color>"))
        << player.Read("txt_info");

    // Sends an event straight to the advertisement. The error code goes along with each of them,
    // but the monitor shows it only for the failed load.
    auto dispatch = [](sdk::AdType type, sdk::AdEvent event) {
        sdk::AdsManager::Instance().GetAds(type).Result()->get()->DispatchEvent(event,
                                                                                {{"ad_error_code", "204"}});
    };
    dispatch(sdk::AdType::Banner, sdk::AdEvent::AdClick);
    dispatch(sdk::AdType::Interstitial, sdk::AdEvent::AdLoadFailed);
    dispatch(sdk::AdType::Rewarded, sdk::AdEvent::AdHidden);
    // Read without a wait: each event must change the text at once. A click and a closed
    // advertisement leave the type waiting and name the event as its status.
    EXPECT_EQ(player.Read("txt_info"),
              "BADS: <color=#747474>waiting</color>\n\tstatus: <color=#FFE700>Clicked</color>\n"
              "IADS: <color=#FF0000>failed</color>\n\terrorCode: 204\n"
              "RADS: <color=#747474>waiting</color>\n\tstatus: <color=#FFE700>Closed</color>\n");
    // Reports skip the advertisements and go to the monitor's data. Paid reads as display with its
    // id for the banner b1, and as paid with its revenue for the interstitial with 0.25; a report
    // with only a type reads as not ready.
    sdk::AdStatus::Instance().Report({sdk::AdType::Banner, sdk::AdStatusType::Paid, "b1"});
    sdk::AdStatus::Instance().Report({sdk::AdType::Interstitial, sdk::AdStatusType::Paid, "i1", 0, 0.25});
    sdk::AdStatus::Instance().Report({.adsType = sdk::AdType::Rewarded});
    EXPECT_EQ(player.Read("txt_info"),
              "BADS: <color=#88FF00>display</color>\n\tadId: b1\n"
              "IADS: <color=#88FF00>paid</color>\n\trevenue: 0.25\n"
              "RADS: <color=#747474>not ready</color>\n\t<color=#747474>---</color>\n");
}

TEST_F(DebugPanelTest, MonitorShowsTheResultOfALoadRequest)
{
    sdk::KivoDebugger::Instance().ShowAdsMonitor();
    auto ads = FakeAdsSdk::Install();
    player.Wait(1);
    sdk::Ads& banner = **sdk::AdsManager::Instance().GetAds(sdk::AdType::Banner).Result();
    for (const auto& [result, status] : {std::pair(sdk::AdCause::Success, "<color=#88FF00>loaded"),
                                         {sdk::AdCause::LoadFailed, "<color=#FF0000>failed"}})
    {
        // The fake answers the next Load() with this result, and the text is read right after the
        // call, without a frame between.
        ads->loadResult = result;
        banner.Load();
        EXPECT_TRUE(player.Read("txt_info").starts_with(std::string("BADS: ") + status))
            << player.Read("txt_info");
    }
}

TEST_F(DebugPanelTest, MonitorShowsTheAdThatReplacesADisposedOne)
{
    sdk::KivoDebugger::Instance().ShowAdsMonitor();
    auto ads = FakeAdsSdk::Install();
    player.Wait(1);
    // Asks the manager anew on each call, because the object from before Dispose() is no longer
    // the current one.
    auto banner = [] { return *sdk::AdsManager::Instance().GetAds(sdk::AdType::Banner).Result(); };
    banner()->Dispose();
    // Time for the manager to offer a new banner and for the monitor to listen to it; the click
    // below is sent to that new one.
    player.Wait(0.1f);
    banner()->DispatchEvent(sdk::AdEvent::AdClick, {});
    EXPECT_NE(player.Read("txt_info").find("Clicked"), std::string::npos) << player.Read("txt_info");
}

TEST_F(DebugPanelTest, ServerPanelStartsAndStopsTheServer)
{
    // The server panel is used on its own here, without the debug panel around it.
    player.top->AddTemplate("Resources/ui/websocket_config");
    player.Wait(0.1f);
    Press("btn_action"); // does nothing outside debug mode
    EXPECT_EQ(player.Read("txt_status"), "Server stopped");
    sdk::KivoSettings::Instance().DebugMode.Set(true);
    Press("btn_action");
    EXPECT_EQ(player.Read("txt_status"), "Server running");
    EXPECT_EQ(player.Read("txt_ip"), "IP: " + sdk::WebsocketServerService::Instance().LocalIP());
    EXPECT_EQ(player.Read("txt_port"), "Port: " + ToText(sdk::WebsocketServerService::Instance().Port()));
    EXPECT_EQ(player.Read("txt_clients"), "Connected clients: 0");
    // With no client connected there is nobody to receive these; the presses only show that
    // sending copes with that.
    Press("btn_send_log");
    Press("btn_send_property");
    Press("btn_action");
    // The button names what it would do next, so this text means that the server has stopped.
    EXPECT_EQ(player.Read("btn_action"), "Start Server");
}

// ---------------------------------------------------------------- rows added by other code

TEST_F(DebugPanelTest, RowsAreGroupedByTabInOrder)
{
    // The part before the first slash is the tab and the rest is the row, so this is row "a/b" of
    // tab "Mine". A name without a slash goes to row "Opt" of tab "Tab".
    panel.AddOption("Mine/a/b", "1");
    panel.AddOption("no path", "2");
    panel.AddOption("Mine/c", "3");
    panel.ShowOptions();
    player.Wait(0.1f);
    EXPECT_EQ(Content("Name"), "Pondlight") << "the SDK's tabs come first";
    std::string tabs;
    for (const Ref<Node>& tab : Scene::Root().Child("debugger_root/panel/bar/tabs")->Children())
        tabs += tab->text + " ";
    // The four tabs of the SDK lead although the others were added earlier; those follow in the
    // order of their first row.
    EXPECT_EQ(tabs, "Info Account Ads Remote Mine Tab ");
    Press("tab_Mine");
    EXPECT_EQ(Content("a/b"), "1");
    // A larger y is higher up: the row added first is on top.
    EXPECT_GT(Scene::Root().Child(Rows + "a/b")->WorldPosition().y,
              Scene::Root().Child(Rows + "c")->WorldPosition().y);
    Press("tab_Tab");
    EXPECT_EQ(Content("Opt"), "2");
    // Deleting tells whether there was something to delete, so the second try returns false.
    EXPECT_TRUE(panel.DeleteOption("Mine/c"));
    EXPECT_FALSE(panel.DeleteOption("Mine/c"));
    EXPECT_TRUE(panel.DeleteTable("Tab"));
    EXPECT_FALSE(panel.DeleteTable("Tab"));
    // Asking for a tab that is gone logs one error and does not bring the tab back.
    panel.ShowOptions("Tab");
    player.Wait(0.1f);
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_FALSE(player.Sees(Rows + "Opt"));
    EXPECT_FALSE(player.Sees("tab_Tab"));
}

TEST_F(DebugPanelTest, FirstTabIsTheFirstThatIsLeft)
{
    panel.ShowOptions();
    // Deleted while the panel is open. The next opening has to pick Account, the next in order.
    EXPECT_TRUE(panel.DeleteTable("Info"));
    panel.CloseAll();
    panel.ShowOptions();
    EXPECT_EQ(panel.CurTabName(), "Account");
}

// An app rebuilds the rows of its tab each time that it is shown.
TEST_F(DebugPanelTest, ShowingTheOpenTabRebuildsIt)
{
    int shown = 0;
    std::string closed;
    // Runs before a page is drawn and replaces the rows it is about to show. The comparison adds 1
    // for "Mine" and 0 for another tab, so the text of the row counts how often "Mine" was drawn.
    panel.BeforeTabPageRender.Connect(&panel, [&](const std::string& tab) {
        panel.DeleteTable("Mine");
        panel.AddOption("Mine/shown", ToText(shown += tab == "Mine"));
    });
    panel.OnTabClosed.Connect(&panel, [&](const std::string& tab) { closed += tab; });
    for (const char* times : {"1", "2"})
    {
        // The second call meets the tab already open and must still draw it again, which makes the
        // count 2.
        panel.ShowOptions("Mine");
        player.Wait(0.1f);
        EXPECT_EQ(Content("shown"), times);
    }
    Press("tab_Mine");
    EXPECT_EQ(shown, 2) << "a tap on the open tab does nothing";
    // Neither showing the open tab again nor tapping it counts as closing it; only the change to
    // Ads below does.
    EXPECT_EQ(closed, "");
    Press("tab_Ads");
    EXPECT_EQ(closed, "Mine");
}

TEST_F(DebugPanelTest, ClosingThePanelAnswersItsDialog)
{
    panel.ShowOptions();
    // Nobody presses a button of this dialog. Closing the panel must answer with false, as code
    // that waits for the answer would otherwise never go on.
    Future<bool> answer = panel.Dialog()->Show("Delete", "all data?");
    panel.CloseAll();
    player.Wait(0.1f);
    EXPECT_EQ(answer.Result(), false);
}

TEST_F(DebugPanelTest, DuplicateNamesNeedControlsInTheFirstRow)
{
    panel.AddOption("Info/Name", "1");
    // The first "Name" row has no controls, so adding a button through the second one logs an
    // error. With the button on the first row, as below, the same name may be used again.
    panel.AddOption("Info/Name", "2")->AddCopyButton();
    EXPECT_EQ(player.Errors().size(), 1u);
    panel.DeleteTable("Info");
    panel.AddOption("Info/Name", "1")->AddCopyButton();
    panel.AddOption("Info/Name", "2");
}

TEST_F(DebugPanelTest, CallbacksCanChangeThePanel)
{
    // Shared by both callbacks. The tab pressed below is called "Tab 1", so addTab has to run
    // before a row asks for its text.
    int more = 0;
    auto addTab = [&] { panel.AddOption("Tab " + ToText(++more) + "/<5 min", "a"); };
    // The comma adds a row and then yields "b" as the text. This lengthens the list of rows while
    // the panel may be walking through it.
    auto addRow = [&] { return panel.AddOption("Game/Row " + ToText(++more), "a"), "b"; };
    panel.AddOption("Game/Growing", addRow)->SetDetails(addRow);
    // A callback that throws must not keep the other rows from showing. Its error is logged once
    // and not again at later refreshes, which the 0.5 s below check.
    panel.AddOption("Game/Broken", []() -> std::string { throw std::runtime_error("no value"); });
    panel.IsVisible.Connect(&panel, addTab);
    panel.ShowOptions("Game");
    player.Wait(0.1f);
    EXPECT_EQ(player.Errors().size(), 1u);
    player.Wait(0.5f); // logs no further errors
    EXPECT_EQ(Content("Growing"), "b");
    Press("tab_Tab 1");
    // The name starts with "<", which must be taken as plain text and not as the start of a tag.
    EXPECT_EQ(Content("<5 min"), "a");
}

TEST_F(DebugPanelTest, RowsCanRefreshTheirPageEachTime)
{
    // Asks for a new page while the page is being built. Were it rebuilt right there, the row
    // would be read again and ask once more, without end.
    auto refresh = [this] { return panel.RefreshCurrentPage(), "a"; };
    panel.AddOption("First/one", refresh);
    panel.AddOption("Second/two", refresh);
    panel.ShowOptions("First");
    player.Wait(0.1f);
    Press("tab_Second");
    EXPECT_TRUE(player.Sees(Rows + "two"));
    // A refresh that the first tab still had pending must not bring its rows back after the
    // change.
    EXPECT_FALSE(player.Sees(Rows + "one"));
    // Deletes the tab it belongs to while its own text is being read, then asks for a refresh. No
    // step here calls for it: the row "two" keeps refreshing the page, which gets this one read.
    panel.AddOption("Second/three", [&] { return panel.DeleteTable("Second"), refresh(); });
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees(Rows + "two"));
}

TEST_F(DebugPanelTest, AllRowControlsWork)
{
    std::string events;
    // Shared by the input and the button, so the button sees what was typed: "5" and then "00"
    // give 500.
    auto typed = std::make_shared<std::string>("5");
    auto row = panel.AddOption("Game/Coins");
    row->AddInput(typed).AddButton("Add", [&] { events += "add " + *typed + ", "; });
    // The getter always returns true, so a press asks for the opposite and logs "off".
    row->Items.push_back(
        sdk::OptionToggleData{[] { return true; }, [&](bool isOn) { events += isOn ? "on, " : "off, "; }});
    row->Items.push_back(sdk::OptionIconData{"", [&] { events += "icon, "; }});
    // Its text comes from a callback, so after the refresh below it lists the events of the other
    // controls.
    row->Items.push_back(sdk::OptionLabelData{[&] { return events; }});
    panel.ShowOptions("Game");
    player.Wait(0.1f);
    // The press puts the cursor into the input, which then receives the typed text.
    Press(Rows + "Coins/input");
    Scene::Type("00");
    for (const char* control : {"button", "toggle", "icon"})
        Press(Rows + "Coins/" + control);
    EXPECT_EQ(events, "add 500, off, icon, ");
    panel.RefreshCurrentPage();
    player.Wait(0.1f);
    EXPECT_EQ(player.Read(Rows + "Coins/label"), events);
}

} // namespace game
