#include "sdk/debug/KivoDebugger.h"

#include "sdk/core/start/KivoSdk.h"
#include "tests/sdk/core/SdkPlayer.h"
#include <gtest/gtest.h>

namespace sdk
{

// An app can replace the debug view.
TEST(KivoDebuggerTest, WaitsForTheSdkAndUsesTheAppsView)
{
    struct OwnView : IDebuggerViewAdapter
    {
        void ShowMonitor() override { VisibilityChanged.Set(true); }
        void CloseMonitor() override
        {
            VisibilityChanged.Set(false);
            throw std::runtime_error("not open");
        }
    };
    SdkPlayer player;
    KivoDebugger& debugger = KivoDebugger::Instance();
    debugger.SetViewAdapterFactory([] { return std::make_unique<OwnView>(); });
    debugger.ShowAdsMonitor();
    player.Wait(1);
    EXPECT_FALSE(debugger.OnVisibleChanged.Get());
    KivoSdk::ObservableInitialized().Set(true);
    player.Wait(0.1f);
    EXPECT_TRUE(debugger.OnVisibleChanged.Get());
    debugger.CloseAdsMonitor();
    EXPECT_FALSE(debugger.OnVisibleChanged.Get());
    EXPECT_EQ(player.Errors().size(), 1u) << "exceptions are logged";
}

} // namespace sdk
