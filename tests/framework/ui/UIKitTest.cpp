#include "framework/ui/UIKit.h"

#include "AppPlayer.h"
#include "engine/templates/Template.h"
#include "framework/events/Define.h"
#include "framework/events/EventKit.h"
#include "framework/language/LocalizationKit.h"
#include "kit/Memory.h"
#include "sdk/core/log/Log.h"

namespace game
{
namespace
{

std::string eventLog;

class Screen : public UIView
{
    void OnBeforeStart() override { eventLog += node.name + " begins,"; }
    void OnEnter() override { eventLog += node.name + " enters,"; }
    void OnRefresh() override { eventLog += node.name + " refreshes,"; }
    void OnDeviceBack() override { eventLog += node.name + " goes back,"; }
    void OnExit() override { eventLog += node.name + " exits,"; }
};

struct Home : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::BaseLayer, "Home"};
};
struct Shop : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::BaseLayer, "Shop"};
};
struct Scenery : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::SceneLayer, "Scenery"};
};
struct Popup : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer, "Popup"};
};
struct Toast : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::TopLayer, "Toast"};
};
struct Middle : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::MiddleLayer, "Middle"};
};
struct Notice : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::NotifyLayer, "Notice"};
};
struct Kept : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::BaseLayer, "Kept", true};
};
struct Slow : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer, "Slow"};
};
struct Hasty : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer, "Hasty"};
    void ScriptGenerator() override { App::UI->Close<Hasty>(); }
};
struct HastyAndSlow : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer, "HastyAndSlow"};
    void ScriptGenerator() override { App::UI->Close<HastyAndSlow>(); }
};
struct Successor : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::BaseLayer, "Successor"};
    void ScriptGenerator() override { App::UI->Close<Home>(); }
};
struct Returning : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer, "Returning"};
    void OnExit() override
    {
        App::UI->Close<Returning>();
        App::UI->OpenAsync<Returning>();
    }
};
struct Nowhere : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::BaseLayer, "Nowhere"};
};

// A screen that throws while it opens, until `works` is set.
struct Broken : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::BaseLayer, "Broken"};
    static inline bool works = false;

    void ScriptGenerator() override
    {
        if (App::UI->GetUI<Notice>())
            App::UI->OpenAsync<Notice>(); // hides the screens below
        if (!works)
            throw std::runtime_error("on purpose");
    }
};

struct Priced : Screen
{
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer, "Priced"};

    struct Args
    {
        int price = 0;
        std::string name;
        void Fields(auto& field) { field("price", price), field("name", name); }
    } args;
};

struct UIKitTest : testing::Test
{
    AppPlayer player;

    UIKitTest()
    {
        Register<Home, Shop, Scenery, Middle, Notice, Popup, Toast, Kept, Slow, Hasty, HastyAndSlow, Broken,
                 Priced, Successor, Returning>();
        player.Wait(0.1f);
        eventLog.clear();
        Broken::works = false;
    }

    template <class Screen> Ref<Screen> Open()
    {
        Future<Ref<Screen>> opened = App::UI->OpenAsync<Screen>();
        player.Wait(0.1f);
        return opened.Result().value_or(nullptr);
    }
    template <class Screen> void Close()
    {
        App::UI->Close<Screen>();
        player.Wait(0.1f);
    }
    // Whether UIKit and the navigator agree that this is the top screen.
    template <class Screen> static bool IsOnTop()
    {
        return App::UI->GetTopUI() == Ref<UIView>(App::UI->GetUI<Screen>()) &&
               sdk::Navigator::Instance().CurrentRoutePath().Name() == Screen::Attribute.path;
    }
    bool Sees(const std::string& names) // "Home Popup": exactly these screens
    {
        std::string seen;
        for (const Ref<Node>& screen : App::UI->GetUIRoot()->Children())
            if (screen->Visible())
                seen += (seen.empty() ? "" : " ") + screen->name;
        EXPECT_EQ(seen, names);
        return seen == names;
    }
};

TEST_F(UIKitTest, ScreenHidesTheOneBelowOnItsLayerOrAHigherOne)
{
    Open<Home>();
    Open<Popup>();
    Sees("Home Popup");
    EXPECT_TRUE(App::UI->IsShowUIByLayer(UILayer::PopupLayer));
    Open<Shop>();
    Sees("Home Shop"); // hides only the next screen in the stack, the popup
    EXPECT_FALSE(App::UI->IsShowUIByLayer(UILayer::PopupLayer));
    Open<Toast>();
    Open<Scenery>();
    Sees("Home Shop Toast Scenery");
    EXPECT_EQ(App::UI->GetUI<Shop>()->node.order, 200);
    EXPECT_EQ(App::UI->GetUI<Shop>()->node.layer, "BaseLayer");
    EXPECT_EQ(App::UI->GetUI<Popup>()->node.order, 0);
}

TEST_F(UIKitTest, CloseShowsAndRefreshesTheScreenBelow)
{
    Open<Home>();
    Open<Shop>();
    Sees("Shop");
    eventLog.clear();
    App::UI->Close<Shop>([] { eventLog += "closed,"; });
    App::UI->Close<Shop>([] { eventLog += "never,"; });
    EXPECT_EQ(eventLog, "Shop exits,Home refreshes,closed,");
    player.Wait(0.1f);
    Sees("Home");
}

TEST_F(UIKitTest, TopScreenIsVisibleAfterAClose)
{
    Open<Popup>();
    Open<Scenery>(); // hides the popup
    Open<Home>();
    Close<Home>();
    Sees("Scenery");
    Open<Home>();
    Open<Shop>();
    Close<Shop>();
    Sees("Scenery Home");
}

TEST_F(UIKitTest, ScreenCoveredAtOnceStartsWhenItIsUncovered)
{
    App::UI->OpenAsync<Home>();
    App::UI->OpenAsync<Shop>();
    player.Wait(0.1f);
    Close<Shop>();
    EXPECT_EQ(eventLog, "Shop begins,Shop enters,Shop exits,Home refreshes,Home begins,Home enters,");
}

TEST_F(UIKitTest, OpensOneScreenPerClass)
{
    Future<Ref<Home>> first = App::UI->OpenAsync<Home>(), second = App::UI->OpenAsync<Home>();
    EXPECT_FALSE(*second.Result());
    EXPECT_EQ(player.Errors(), std::vector<std::string>{"界面正在打开中，无法重复打开"});
    player.Wait(0.1f);
    Open<Popup>();
    EXPECT_EQ(Open<Home>(), *first.Result());
    EXPECT_EQ(App::UI->GetTopUI(), Ref<UIView>(App::UI->GetUI<Home>()));
    EXPECT_EQ(eventLog, "Home begins,Home enters,Popup begins,Popup enters,Home refreshes,");
}

TEST_F(UIKitTest, KeepsArgumentsUntilNewOnesArePassed)
{
    App::UI->OpenAsync<Priced>({.price = 25, .name = "hint"});
    player.Wait(0.1f);
    EXPECT_EQ(Open<Priced>()->args.price, 25);
    App::UI->OpenAsync<Priced>({.price = 30});
    EXPECT_EQ(App::UI->GetUI<Priced>()->args.price, 30);
}

TEST_F(UIKitTest, FailedScreenCanBeOpenedAgain)
{
    for (int i = 0; i < 2; ++i)
    {
        Open<Broken>();
        Open<Nowhere>();
        EXPECT_EQ(player.Errors().size(), 2);
    }
    Sees("");
    Broken::works = true;
    EXPECT_TRUE(Open<Broken>());
}

TEST_F(UIKitTest, FailedScreenHidesNoOtherScreen)
{
    Open<Home>();
    Open<Notice>();
    Open<Broken>();
    EXPECT_EQ(player.Errors().size(), 1);
    Sees("Home Notice");
}

TEST_F(UIKitTest, StackIsSortedByOpenRequest)
{
    Open<Popup>();
    Close<Popup>();
    App::UI->OpenAsync<Home>();
    App::UI->OpenAsync<Popup>(); // loads faster, as its template is cached
    player.Wait(0.1f);
    Sees("Popup Home");
    EXPECT_TRUE(IsOnTop<Popup>());

    App::UI->OpenAsync<Shop>();
    App::UI->OpenAsync<Popup>(); // loads faster, as its template is cached
    player.Wait(0.1f);
    Sees("Popup Shop");
    EXPECT_TRUE(IsOnTop<Popup>());
}

TEST_F(UIKitTest, NavigatorFollowsTheTopScreen)
{
    Open<Home>();
    Open<Kept>();
    Open<Popup>();
    Open<Home>();
    EXPECT_TRUE(IsOnTop<Home>());
    Open<Kept>();
    Close<Kept>(); // hides it, but keeps the instance
    EXPECT_TRUE(IsOnTop<Home>());
    Close<Home>();
    EXPECT_TRUE(IsOnTop<Popup>());
    Open<Hasty>();
    EXPECT_TRUE(IsOnTop<Popup>());
}

TEST_F(UIKitTest, CloseWaitsForTheExitAnimation)
{
    Open<Slow>();
    App::UI->Close<Slow>([] { eventLog += "closed,"; });
    player.Wait(0.1f);
    Sees("Slow");
    App::UI->Close<Slow>([] { eventLog += "never,"; });
    EXPECT_EQ(player.Errors(), std::vector<std::string>{"game::(anonymous namespace)::Slow 正在关闭中..."});
    player.Wait(0.2f);
    Sees("");
    EXPECT_EQ(eventLog, "Slow begins,Slow enters,Slow exits,closed,");
}

TEST_F(UIKitTest, ClosingScreenStaysVisible)
{
    Open<Slow>();
    App::UI->Close<Slow>();
    Open<Home>();
    Sees("Slow Home");
    player.Wait(0.2f);
    Sees("Home");
}

TEST_F(UIKitTest, ScreenCanCloseItselfWhileItOpens)
{
    Open<Home>();
    EXPECT_FALSE(Open<Hasty>());
    Open<HastyAndSlow>();
    player.Wait(0.5f);
    Sees("Home");
    EXPECT_FALSE(App::UI->GetUI<HastyAndSlow>());
}

TEST_F(UIKitTest, ScreenCanCloseTheOneBelowWhileItOpens)
{
    Open<Home>();
    Open<Successor>();
    Sees("Successor");
    EXPECT_TRUE(IsOnTop<Successor>());
}

TEST_F(UIKitTest, ClosingScreenCanBeReopened)
{
    Ref<Slow> first = Open<Slow>();
    App::UI->Close<Slow>();
    Future<Ref<Slow>> second = App::UI->OpenAsync<Slow>();
    player.Wait(0.5f);
    EXPECT_FALSE(first);
    EXPECT_TRUE(*second.Result());
    Sees("Slow");
}

TEST_F(UIKitTest, OnExitMayCloseAndReopenItsScreen)
{
    Ref<Returning> first = Open<Returning>();
    Close<Returning>();
    EXPECT_EQ(player.Errors(),
              std::vector<std::string>{"game::(anonymous namespace)::Returning 正在关闭中..."});
    EXPECT_FALSE(first);
    Sees("Returning");
}

TEST_F(UIKitTest, HideWhenRemoveKeepsTheInstance)
{
    Open<Home>();
    Ref<Kept> kept = Open<Kept>();
    Close<Kept>();
    Sees("Home");
    EXPECT_TRUE(App::UI->GetUI<Kept>());
    EXPECT_EQ(Open<Kept>(), kept);
    Sees("Kept");
}

TEST_F(UIKitTest, CloseAllCancelsLoadingScreens)
{
    Open<Home>();
    Open<Slow>();
    App::UI->Close<Slow>();
    App::UI->OpenAsync<Shop>();
    App::UI->CloseAll();
    Open<Slow>(); // a new instance, while the first one still closes
    player.Wait(0.5f);
    Sees("Slow");
}

TEST_F(UIKitTest, CloseAllAbandonsScreensThatAreOpenedAgain)
{
    Open<Returning>(); // opens itself again in OnExit
    Open<Slow>();
    App::UI->Close<Slow>();
    App::UI->OpenAsync<Slow>();
    App::UI->CloseAll();
    player.Wait(0.5f);
    Sees("");
    EXPECT_TRUE(Open<Slow>());
}

TEST_F(UIKitTest, AScreenOpenedAfterCloseAllGetsItsOwnArguments)
{
    auto abandoned = App::UI->OpenAsync<Priced>({.price = 25});
    App::UI->CloseAll();
    auto opened = App::UI->OpenAsync<Priced>({.price = 30});
    player.Wait(0.1f);
    EXPECT_FALSE(*abandoned.Result());
    ASSERT_TRUE(*opened.Result());
    EXPECT_EQ((*opened.Result())->args.price, 30);
}

TEST_F(UIKitTest, OpeningAndClosingLeaksNoMemory)
{
    sdk::Log::SetRuntimeLevel(sdk::LogLevel::Warning); // keeps log records out of memory
    sdk::Log::SetPersistentLevel(sdk::LogLevel::None); // also those waiting for a log file
    auto playRounds = [&](int rounds) {
        for (int i = 0; i < rounds; ++i)
        {
            App::UI->OpenAsync<Scenery>();
            Open<Home>();
            Open<Shop>();
            Open<Middle>();
            Open<Popup>();
            Open<Slow>();
            Open<Toast>();
            Open<Notice>();
            App::UI->Close<Slow>();
            Close<Shop>();
            Open<Home>();
            Open<Scenery>(); // moves to the top and hides the others
            App::UI->Close<Notice>();
            App::UI->Close<Popup>();
            Close<Home>();
            i % 2 ? App::UI->CloseAll() : App::UI->Close<Middle>();
            Close<Toast>();
            Close<Scenery>();
            player.Wait(0.2f);
            eventLog.clear();
        }
        return HeapBytesInUse();
    };
    size_t before = playRounds(20);
    EXPECT_NEAR(playRounds(500), before, 1000);
    Sees("");
}

TEST_F(UIKitTest, BackKeyGoesToTheTopScreen)
{
    Scene::PressBackKey();
    Open<Home>();
    Open<Popup>();
    eventLog.clear();
    Scene::PressBackKey();
    EXPECT_EQ(eventLog, "Popup goes back,");
}

TEST_F(UIKitTest, OnlyTemplatesWithAReverseRootAreMirrored)
{
    App::Localization->ChangeLanguage("ar");
    EXPECT_TRUE(Open<Home>()->node.mirrored);
    EXPECT_FALSE(Open<Shop>()->node.mirrored);
}

TEST_F(UIKitTest, OpenSyncReturnsTheScreenAtOnce)
{
    Ref<Priced> priced = App::UI->OpenSync<Priced>({.price = 25});
    ASSERT_TRUE(priced);
    EXPECT_EQ(priced->args.price, 25);
    EXPECT_EQ(App::UI->OpenSync<Priced>({.price = 30}), priced);
    EXPECT_EQ(priced->args.price, 30);
    EXPECT_TRUE(IsOnTop<Priced>());

    Open<Slow>();
    App::UI->Close<Slow>();
    EXPECT_FALSE(App::UI->OpenSync<Slow>()) << "it still closes";
    App::UI->OpenAsync<Home>();
    EXPECT_FALSE(App::UI->OpenSync<Home>()) << "it still loads";
    EXPECT_EQ(player.Errors().size(), 2u);
    player.Wait(0.5f);
    Sees("Home");
}

TEST_F(UIKitTest, DispatchesOnUIViewShowAtTop)
{
    App::Event->AddEvent(Define::Event::OnUIViewShowAtTop, &*App::Instance,
                         [](std::string name) { eventLog += name + "!"; });
    Open<Home>();
    EXPECT_EQ(eventLog, "Home begins,Home!Home enters,");

    App::Event->AddEvent(Define::Event::OnUIViewShowAtTop, &*App::Instance,
                         [] { throw std::runtime_error("on purpose"); });
    eventLog.clear();
    Open<Shop>();
    EXPECT_EQ(eventLog, "Shop begins,Shop!Shop enters,");
    EXPECT_EQ(player.Errors().size(), 1u);
}

} // namespace
} // namespace game
