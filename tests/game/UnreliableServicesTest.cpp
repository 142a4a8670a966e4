#include "GamePlayer.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/values/Format.h"
#include "game/player/CoinLogic.h"
#include "game/player/PlayerData.h"
#include "kit/WebServer.h"
#include "phone/NativeHost.h"
#include "sdk/core/account/AccountDataStore.h"
#include "sdk/core/account/PushMessagingManager.h"
#include "sdk/core/analytics/AnalyticsKivo.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/analytics/KivoAttribution.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/consent/NotificationManager.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/device/PlatformUtils.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/storage/AppProperty.h"
#include <random>

// An evening with a phone and a server that fail at random. The player must keep the account and the coins,
// and each event must be reported exactly once.
namespace game
{
namespace
{

// Random numbers of the test's own: the game's generator deals the boards.
struct Dice
{
    std::mt19937 generator{unsigned(testing::UnitTest::GetInstance()->random_seed())};
    float trouble = 0; // probability of each failure

    int Int(int from, int to) { return std::uniform_int_distribution(from, to)(generator); }
    bool GoesWrong() { return std::uniform_real_distribution<float>(0, 1)(generator) < trouble; }
};

// Implements the platform services. Each call may throw, return nonsense or never be answered.
struct BadPhone : Service,
                  sdk::IDeviceAgent,
                  sdk::INotificationAgent,
                  sdk::IConsentAgent,
                  sdk::IRemoteConfigService,
                  sdk::IPushMessaging,
                  sdk::IAttributionSdk,
                  sdk::IAnalyticsAgent
{
    using Reports = std::map<std::string, int>; // how often each event was received

    Dice& dice;
    Reports &attributed, &logged;

    BadPhone(Dice& someDice, Reports& byAttribution, Reports& byAgent)
        : dice(someDice), attributed(byAttribution), logged(byAgent)
    {
    }

    std::string Say(const std::string& truth)
    {
        static const std::string lies[]{"", "null", "{\"a\":", "caf\xC3", "-1", std::string(5000, ':')};
        if (dice.GoesWrong())
            throw std::runtime_error("the phone is busy");
        return dice.GoesWrong() ? lies[dice.Int(0, int(std::size(lies)) - 1)] : truth;
    }

    Future<std::string> Answer(std::string truth)
    {
        const Future<std::string> never;
        if (dice.GoesWrong())
            co_return co_await never;
        co_await RealSeconds(float(dice.GoesWrong() ? dice.Int(0, 100) : 1));
        co_return Say(truth);
    }

    sdk::KivoDeviceInfo GetDeviceInfo() override
    {
        return {.Brand = Say("acme"), .Language = Say("de"), .Model = Say("X1"), .CountryCode = Say("DE")};
    }
    std::string GetAndroidAdvertiserId() override { return Say("38400000-8cf0-11bd-b23e-10b96e40000d"); }
    std::string GetAndroidId() override { return Say("a1B2c3D4e5F60718"); }

    std::string Status() override { return Say("granted"); }
    Future<std::string> Request() override { return Answer("granted"); }
    void ConsumeReddot() override { Say(""); }

    Future<sdk::UMPConsentStatus> RequestGdpr(int, std::string) override
    {
        co_return sdk::ParseConsentStatus(co_await Answer(R"({"action": "gdpr", "data": {"status": 3}})"));
    }
    std::string GetPurposesValue() override { return Say("1111111111"); }
    void ResetGdpr() override {}

    Future<std::optional<std::string>> Fetch(float, float) override
    {
        co_return co_await Answer(R"({"economy_config": {"hint_price": 90}})");
    }

    Future<std::string> FetchToken() override { return Answer("push-token"); }

    void Init(const std::string&, const std::string&, const std::string&) override { Say(""); }
    void Start() override { Say(""); }
    std::string AttributionId() override { return Say("install-1"); }
    void SendEvent(const std::string& name, const std::map<std::string, std::string>&) override
    {
        Say("");
        ++attributed[name];
    }
    void SetConsentData(const sdk::AttributionConsent&) override { Say(""); }
    void LogAdRevenue(sdk::MediationNetwork, const sdk::KivoMap&) override { Say(""); }
    void UpdateServerUninstallToken(const std::string&) override { Say(""); }

    void Init(const sdk::KivoMap&) override { Say(""); }
    void SetUserProperty(const std::string&, const std::string&) override { Say(""); }
    void LogEvent(const std::string& name, const std::string&, int) override
    {
        Say("");
        ++logged[name];
    }
    int GetEventCountTotal() override { return 0; }
    int GetEventCountUploaded() override { return 0; }
    std::string GetAuditSnapshot() override { return Say("{}"); }
};

// Is asked on a worker thread, so the test decides what it answers.
struct BadNetwork : sdk::INetworkConnectivityMonitor
{
    enum { Up, Down, Fails };
    std::atomic<int> state = Up;

    sdk::NetworkConnections GetNetConnectivity() override
    {
        if (state == Fails)
            throw std::runtime_error("no connectivity manager");
        return state == Up ? sdk::NetworkConnections{sdk::NetworkConnection::Wifi}
                           : sdk::NetworkConnections{};
    }
};

// The phone's database, which is used on a worker thread, too.
struct BadDatabase : phone::NativeHost
{
    enum { Works, CannotWrite, Fails, IsSilent };
    const std::atomic<int>& state;

    explicit BadDatabase(const std::atomic<int>& ofTheTest) : state(ofTheTest)
    {
        AddHandler("sqlite.invoke", [this,
                                     sqlite = phone::MakeSqliteHandler()](const sdk::KivoValue& payload) {
            constexpr int Full = 13; // result code of SQLite
            if (state == Fails || (state == CannotWrite && payload["method"].ToText() == "batch"))
                throw sdk::RemoteCallException({"sqlite_error", "", sdk::KivoMap{{"errorResultCode", Full}}});
            return sqlite(payload);
        });
    }

    void PostFrame(sdk::KivoBytes frame) override
    {
        if (state != IsSilent)
            NativeHost::PostFrame(std::move(frame));
    }
};

struct EveningTest : testing::Test
{
    const std::vector<std::string> answers{
        WebServer::Page(R"({"uid": "u-1234567", "token": "access-token", "firebaseToken": "auth-token"})"),
        WebServer::Page("{}", "401 Unauthorized"),
        WebServer::Page("maintenance", "503 Service Unavailable"),
        WebServer::Page(R"({"uid": 7, "token": "two\nlines", "firebaseToken": []})"),
        WebServer::Page("<html>Please sign in to this hotspot</html>"),
        "nonsense"};
    std::atomic<size_t> answer = 0;
    WebServer server{[this](const std::string&) { return answers[answer]; }};

    GamePlayer player;
    TemporaryFolder assets;
    Dice dice;
    std::shared_ptr<BadNetwork> network = std::make_shared<BadNetwork>();
    std::atomic<int> database = BadDatabase::Works;
    BadPhone::Reports attributed, logged;
    std::vector<std::string> reports; // the names of all events so far
    int coins = 0;

    EveningTest()
    {
        std::string spec = Assets::Bytes("Resources/AppSpec.json");
        spec.insert(spec.find('{') + 1, "\"ApiHost\": \"" + server.url + "\",");
        Files::Write(assets.path + "/Resources/AppSpec.json", spec);
        Assets::AddFolder(assets.path);
        TurnOn();
    }
    ~EveningTest() override { player.Errors(); }

    // Replaces the services of the desktop. The SDK starts in the next frame.
    void TurnOn()
    {
        auto phone = std::make_shared<BadPhone>(dice, attributed, logged);
        using namespace sdk::PlatformServices;
        Register<sdk::IDeviceAgent>(phone);
        Register<sdk::INotificationAgent>(phone);
        Register<sdk::IConsentAgent>(phone);
        Register<sdk::IRemoteConfigService>(phone);
        Register<sdk::IPushMessaging>(phone);
        Register<sdk::IAttributionSdk>(phone);
        Register<sdk::IAnalyticsAgent>(phone);
        Register<sdk::INetworkConnectivityMonitor>(network);
        Register<sdk::INativeBridge>(std::make_shared<BadDatabase>(database));
    }

    void Restart()
    {
        ThisDevice().paused(true); // the system ends apps in the background
        player.Restart();
        TurnOn();
        Pass(5);
        EXPECT_EQ(PlayerData::Instance().CoinData.Coin(), coins);
    }

    static void Pass(float seconds)
    {
        constexpr int Frames = 10;
        for (int frame = 0; frame < Frames; ++frame)
            Scene::Frame(seconds / Frames);
    }

    // From now on all works. Waits for the next attempts: the longest pause between two is 900 s.
    void CalmDown()
    {
        dice.trouble = 0;
        answer = 0;
        database = BadDatabase::Works;
        for (int state : {BadNetwork::Down, BadNetwork::Up})
        {
            network->state = state;
            Pass(1000);
        }
    }

    void Report(const std::string& event)
    {
        reports.push_back(event);
        sdk::KivoAnalytics::Instance().LogEvent(event);
    }

    void DoSomething()
    {
        answer = dice.GoesWrong() ? size_t(dice.Int(1, int(answers.size()) - 1)) : 0;
        network->state = dice.GoesWrong() ? dice.Int(BadNetwork::Down, BadNetwork::Fails) : BadNetwork::Up;
        database =
            dice.GoesWrong() ? dice.Int(BadDatabase::CannotWrite, BadDatabase::IsSilent) : BadDatabase::Works;
        const int what = dice.Int(1, 9);
        if (what == 1)
            sdk::NotificationManager::Instance().RequestNotificationPermission();
        else if (what == 2)
            sdk::ConsentManager::Instance().RequestConsents();
        else if (what == 3)
            sdk::RemoteConfigManager::Instance().ForceFetch();
        else if (what < 7 && CoinLogic::TryAddCoin(25, "Test", "level", ""))
            coins += 25;
        else if (CoinLogic::TrySpendCoin(50, "Test", "hint"))
            coins -= 50;
        Report(Format("evening_{0}", reports.size()));
    }

    // Counts the lines of an event in the analytics log.
    static int CountReports(const std::string& log, const std::string& event)
    {
        int count = 0;
        for (size_t at = 0; (at = log.find("> " + event + " ", at)) != log.npos; ++at)
            ++count;
        return count;
    }
};

TEST_F(EveningTest, AccountCoinsAndEventsAreKept)
{
    const sdk::PropertyKey secretKey = sdk::PropertyKey::General("anonymous_secret_key");
    Pass(10);
    coins = PlayerData::Instance().CoinData.Coin();
    const std::string device = sdk::AccountDataStore::Instance().CurrentDevice.DeviceId;
    const std::string secret = sdk::AppProperty::Get(secretKey, "");

    for (int start = 0; start < 8; ++start)
    {
        SCOPED_TRACE(start);
        dice.trouble = 0.2f;
        database = start % 2 ? BadDatabase::CannotWrite : BadDatabase::Works;
        Restart();
        for (int step = 0; step < 12; ++step)
        {
            DoSomething();
            Pass(float(dice.Int(0, 150)));
        }
        CalmDown();
        const sdk::AccountDataStore& account = sdk::AccountDataStore::Instance();
        EXPECT_EQ(account.Uid(), "u-1234567");
        EXPECT_EQ(account.CurrentDevice.DeviceId, device);
        EXPECT_NE(account.CurrentDevice.DeviceToken, "") << "the device isn't reported any more";
        EXPECT_EQ(sdk::AppProperty::Get(secretKey, ""), secret);
        Report(Format("level_end_success_{0}", start + 1)); // goes to attribution, too
        EXPECT_EQ(attributed[reports.back()], 1);
    }

    const std::string log = Files::Read(ThisDevice().dataFolder + "/logs/analytics.log").value_or("");
    for (const std::string& event : reports)
    {
        EXPECT_EQ(CountReports(log, event), 1) << event;
        EXPECT_LE(logged[event], 1) << event;
    }
}

} // namespace
} // namespace game
