#include "sdk/debug/KivoDebugView.h"

#include "engine/host/Device.h"
#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "sdk/core/account/AccountManager.h"
#include "sdk/core/account/PushMessagingManager.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/AppProperty.h"
#include "sdk/core/storage/KivoSettings.h"
#include "sdk/debug/OfflineLogUpload.h"
#include "sdk/debug/panel/DebugOptionsController.h"
#include "sdk/uikit/widgets/HighlightMatches.h"

namespace sdk
{

using engine::Format;

static constexpr auto DebuggerVersion = "2.0.0";
static const VLabelStyle ColoredTitle{
    .FontSize = 32, .IsBold = true, .Color = engine::Color{1, 0.6f, 0.1f, 0.788f}};

static DebugOptionsController& Panel()
{
    return DebugOptionsController::Instance();
}

static std::shared_ptr<OptionModel> Add(const std::string& uri, StringValueDelegate content)
{
    return Panel().AddOption(uri, [content = std::move(content)] {
        const std::string text = content();
        return text.empty() ? "N/A" : text;
    });
}

static std::shared_ptr<OptionModel> Add(const std::string& uri, const std::string& content)
{
    return Add(uri, [content] { return content; });
}

static std::string Green(const std::string& title)
{
    return "<color=#88ff00>" + title + "</color>";
}

static std::string Orange(const std::string& title)
{
    return "<color=#ff8800>" + title + "</color>";
}

// ---------------------------------------------------------------- long texts and secrets

// A text to display, in which secrets are masked, and the full text to copy to the clipboard.
struct Details
{
    std::string shown, copied = shown;
};

static Details MaskSecret(const std::string& text)
{
    return {text.empty() ? "N/A" : ToSecretString(text, 2), text};
}

static std::function<void()> DialogOpener(const std::string& title, const Details& details)
{
    return [=] { Panel().Dialog()->ShowDetails(title, details.shown, details.copied); };
}

// Adds a row with a colored title and the first line of a text. Its icon opens a dialog with the whole text.
static std::shared_ptr<OptionModel> AddDetails(const std::string& uri, const std::string& dialogTitle,
                                               const Details& details)
{
    auto row = Panel().AddOption(uri);
    row->TitleStyle = ColoredTitle;
    row->SetDetails([=] { return details.shown; }, DialogOpener(dialogTitle, details));
    return row;
}

// ---------------------------------------------------------------- tabs

// Filled only once, as other code may have added rows to this tab.
static void FillInfo()
{
    static constexpr auto Ids = [] { return KivoAnalytics::Instance().ObservableUserIdentification().Get(); };
    static constexpr auto PushToken = [] { return PushMessagingManager::Instance().PushToken(); };
    Add("Info/Kivo SDK", KivoSdk::Version);
    Add("Info/Engine Version", "1.0");
    Add("Info/Name", [] { return KivoSdk::AppName(); });
    Add("Info/Bundle Id", [] { return KivoSdk::Details().BundleId; });
    Add("Info/Version", [] { return KivoSettings::Instance().Version.Get(); });
    Add("Info/Device ID", [] {
        return AccountDataStore::Instance().CurrentDevice.DeviceId;
    })->AddCopyButton();
    Add("Info/Push Token", [] { return MaskSecret(PushToken()).shown; })->AddCopyButton([] {
        engine::ThisDevice().CopyText(PushToken());
    });
    Add("Info/Cloud App Id", [] { return Ids().AppInstanceId; })->AddCopyButton();
    Add("Info/Adjust Id", "")->AddCopyButton();
    Add("Info/IDFA", [] { return Ids().Idfa; })->AddCopyButton();
    Add("Info/GSADID", [] { return Ids().GpsAdId; })->AddCopyButton();
    Add("Info/Debug Mode", [] { return KivoSettings::Instance().DebugMode.Get() ? "true" : "false"; });
    Add("Info/Screen size", [] {
        const engine::Vec2 screen = engine::ThisDevice().pixels;
        return Format("{0} x {1}", int(screen.x), int(screen.y));
    });
    Panel().AddOption("Info/TQM", "Send Offline Log to TQM", [] { OfflineLogUpload::SendLogToTqm(); });
    Panel().AddOption(Format("Info/Debugger ({0})", DebuggerVersion),
                      Format("Quit Debugger ({0})", DebuggerVersion), [] { Panel().CloseAll(); });
}

// The credential of an anonymous account, the only kind there is. Whoever has the secret owns the account.
static std::string AnonymousCredential(const std::string& secret)
{
    return engine::ToJson(KivoMap{{"provider", "Anonymous"}, {"authBody", KivoMap{{"secret", secret}}}});
}

static void FillCredentials()
{
    const std::vector<AuthType>& credentials = AccountDataStore::Instance().Credentials;
    if (credentials.empty())
        Panel().AddOption("Account/" + Orange("No Credentials Found"));
    else
        Add("Account/" + Green("Credentials"), Format("{0} credentials found", credentials.size()));
    for (AuthType type : credentials)
    {
        const std::string secret =
            AppProperty::Get(PropertyKey::General("anonymous_secret_key", "account"), "");
        auto row = Panel().AddOption("Account/" + engine::ToText(type));
        row->TitleStyle = ColoredTitle;
        row->AddButton("Details",
                       DialogOpener("Credential Details", {AnonymousCredential(ToSecretString(secret, 2)),
                                                           AnonymousCredential(secret)}));
    }
    Panel().AddOption("Account/" + Orange("No Discrete Credentials Found")); // no other sign-in exists
}

static void FillAccount()
{
    const AccountDataStore& account = AccountDataStore::Instance();
    if (!account.User.Get())
        return void(Panel().AddOption("Account/" + Orange("No User Logged In")));
    const KivoUser& user = *account.User.Get();
    Add("Account/" + Green("Is User "), engine::ToText(user.NewUser));
    Add("Account/" + Green("User ID"), user.Uid)->AddCopyButton();
    Add("Account/" + Green("Created At"), engine::ToText(user.CreatedAtTimestamp))->AddCopyButton();
    Add("Account/" + Green("Uid2Identity"), user.Uid2Identity)->AddCopyButton();
    Add("Account/" + Green("Game Bind Strategy"),
        engine::ToText(KivoSdk::Deployment().BindGameCredentialStrategy))
        ->AddCopyButton();
    AddDetails("Account/Auth Token", "Auth Token Details", MaskSecret(user.Token));
    FillCredentials();
    // These rows are always empty, as there is no cloud account.
    for (const char* title : {"Cloud User Id", "Cloud User Name", "Cloud User Email"})
        Add("Account/" + Green(title), "")->AddCopyButton();

    const long long refreshed = account.AuthTokenLastRefreshTime;
    const std::string time =
        refreshed ? engine::Clock::FormatDate("%Y-%m-%d %H:%M:%SZ", engine::Clock::Utc(refreshed)) : "N/A";
    const std::string head = "LastRefreshTime: " + time + "\n\n";
    const Details token = MaskSecret(user.AuthToken);
    AddDetails("Account/Cloud Token", "Cloud Token Details", {head + token.shown, head + token.copied})
        ->AddButton("Refresh manually", [] { AccountManager::Instance().ForceRefreshAuthToken(); });
}

static void FillAds()
{
    static constexpr auto Profile = [] { return AdsManager::Instance().GetCurrentAdsProfile(); };
    Add("Ads/Banner Id", [] { return Profile().BannerId.Id(); });
    Add("Ads/Interstitial Id", [] { return Profile().InterstitialId.Id(); });
    Add("Ads/Rewarded Id", [] { return Profile().RewardsId.Id(); });
    Panel().AddOption("Ads/Debugger", "Show Ads Debugger",
                      [] { AdsManager::Instance().Invoke("openDebugger"); });
}

static void FillRemote()
{
    Panel().AddOption("Remote/Update", "Force fetch", [] { RemoteConfigManager::Instance().ForceFetch(); });
    for (const auto& [key, value] : RemoteConfigManager::Instance().AllData())
        AddDetails("Remote/" +
                       HighlightMatches(HighlightMatches(key, "[Remote]", "#88ff00"), "[Default]", "#0088AA"),
                   "Remote Config Details", {value});
}

// Rebuilds the Account or the Remote tab, whose rows vary. Does nothing for other tabs.
static void RebuildTab(const std::string& tab)
{
    for (const auto& [name, content, fill] :
         {std::tuple("Account", "Account", &FillAccount), {"Remote", "Remote Config", &FillRemote}})
        if (tab == name)
        {
            Log::I(Format("=== Refresh {0} ===", content));
            Panel().DeleteTable(name);
            fill();
        }
}

// ---------------------------------------------------------------- the view

KivoDebugView::KivoDebugView()
{
    FillInfo();
    FillAccount();
    FillAds();
    FillRemote();
    Panel().BeforeTabPageRender.Connect(this, [](const std::string& tab) {
        Log::I("=== Open Tab: " + tab + " ===");
        RebuildTab(tab);
    });

    auto refresh = [](const char* tab) {
        return [tab] {
            if (Panel().CurTabName() != tab)
                return;
            RebuildTab(tab);
            Panel().RefreshCurrentPage();
        };
    };
    RemoteConfigManager::Instance().ObserveConfigGetter().Connect(this, refresh("Remote"));
    AccountDataStore::Instance().User.Connect(this, refresh("Account"));
}

} // namespace sdk
