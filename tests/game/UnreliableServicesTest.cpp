/*
 * Replaces the phone's services, its network, its database and the web server by ones that fail on
 * command. UnreliablePhone draws its failures itself, while the others only read atomic values
 * that PerformRandomAction sets, as they are used on other threads. The test starts the game eight
 * times, performs random actions, and calls Recover before it checks the account. At the end it
 * counts every reported event in the log.
 */
#include "GamePlayer.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/values/Format.h"
#include "game/player/CoinLogic.h"
#include "game/player/PlayerData.h"
#include "kit/WebServer.h"
#include "phone/SqliteHandler.h"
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

// Plays with platform services and a server that fail at random. The player must keep the account and the
// coins, and each event must be reported exactly once.
namespace game
{
namespace
{

// Decides at random what fails. Doesn't use engine::Random, which the game uses.
struct RandomFailures
{
    // Takes the seed of the GoogleTest run, so the same seed gives the same draws.
    std::mt19937 generator{unsigned(testing::UnitTest::GetInstance()->random_seed())};
    float probability = 0; // of each failure

    // Both bounds are included.
    int Int(int from, int to) { return std::uniform_int_distribution(from, to)(generator); }
    // The drawn number is at least 0 and below 1, so a probability of 0 rules out every failure.
    // Recover relies on that.
    bool Happen() { return std::uniform_real_distribution<float>(0, 1)(generator) < probability; }
};

// Implements the platform services. Each call may throw, return nonsense or never be answered.
struct UnreliablePhone : Service,
                         sdk::IDeviceAgent,
                         sdk::INotificationAgent,
                         sdk::IConsentAgent,
                         sdk::IAgeSignalsAgent,
                         sdk::IRemoteConfigService,
                         sdk::IPushMessaging,
                         sdk::IAttributionSdk,
                         sdk::IAnalyticsAgent
{
    using Reports = std::map<std::string, int>; // how often each event was received

    // Belongs to the test, so a new probability also reaches a phone that is already registered.
    // The counters are the test's too and add up over all starts, although each start gets a new
    // phone.
    RandomFailures& failures;
    Reports &attributed, &logged;

    UnreliablePhone(RandomFailures& theFailures, Reports& byAttribution, Reports& byAgent)
        : failures(theFailures), attributed(byAttribution), logged(byAgent)
    {
    }

    std::string Reply(const std::string& value)
    {
        // Empty, the wrong type, cut-off JSON, an incomplete UTF-8 character, a negative number
        // and a very long text.
        static const std::string garbage[]{"", "null", "{\"a\":", "caf\xC3", "-1", std::string(5000, ':')};
        // Draws twice. With a probability of 0.2, a call throws in 20% of the cases, returns
        // garbage in 16% (0.8 × 0.2) and the right value in 64%.
        if (failures.Happen())
            throw std::runtime_error("the phone is busy");
        return failures.Happen() ? garbage[failures.Int(0, int(std::size(garbage)) - 1)] : value;
    }

    // Takes the value by copy, because the coroutine still needs it after the caller has returned.
    Future<std::string> ReplyLater(std::string value)
    {
        // Nothing ever completes this future, so whoever awaits it waits forever, as for a dialog
        // that is never answered.
        const Future<std::string> never;
        if (failures.Happen())
            co_return co_await never;
        // Normally answers after 1 second, and after a failure draw at a random time of up to 100
        // seconds. Even then, Reply can still throw or return garbage.
        co_await RealSeconds(float(failures.Happen() ? failures.Int(0, 100) : 1));
        co_return Reply(value);
    }

    sdk::KivoDeviceInfo GetDeviceInfo() override
    {
        // Each field is drawn separately: garbage spoils one field, but an exception loses them
        // all.
        return {.Brand = Reply("acme"),
                .Language = Reply("de"),
                .Model = Reply("X1"),
                .CountryCode = Reply("DE")};
    }
    std::string GetAndroidAdvertiserId() override { return Reply("38400000-8cf0-11bd-b23e-10b96e40000d"); }
    std::string GetAndroidId() override { return Reply("a1B2c3D4e5F60718"); }

    std::string Status() override { return Reply("granted"); }
    Future<std::string> Request() override { return ReplyLater("granted"); }
    // Calls without a result use Reply only for its chance to throw.
    void ConsumeReddot() override { Reply(""); }

    Future<sdk::UMPConsentStatus> RequestGdpr(int, std::string) override
    {
        co_return sdk::ParseConsentStatus(
            co_await ReplyLater(R"({"action": "gdpr", "data": {"status": 3}})"));
    }
    std::string GetPurposesValue() override { return Reply("1111111111"); }
    void ResetGdpr() override {}
    Future<sdk::AgeSignalsResult> RequestAgeSignals() override
    {
        co_return {.UserStatus = co_await ReplyLater("verified")};
    }

    Future<std::optional<std::string>> Fetch(float, float) override
    {
        co_return co_await ReplyLater(R"({"economy_config": {"hint_price": 90}})");
    }

    Future<std::string> FetchToken() override { return ReplyLater("push-token"); }

    void Init(const std::string&, const std::string&, const std::string&) override { Reply(""); }
    void Start() override { Reply(""); }
    std::string AttributionId() override { return Reply("install-1"); }
    void SendEvent(const std::string& name, const std::map<std::string, std::string>&) override
    {
        // Comes before the counting, so an event whose call throws doesn't count as received and
        // may be sent again.
        Reply("");
        ++attributed[name];
    }
    void SetConsentData(const sdk::AttributionConsent&) override { Reply(""); }
    void LogAdRevenue(sdk::MediationNetwork, const sdk::KivoMap&) override { Reply(""); }
    void UpdateServerUninstallToken(const std::string&) override { Reply(""); }

    void Init(const sdk::KivoMap&) override { Reply(""); }
    void SetUserProperty(const std::string&, const std::string&) override { Reply(""); }
    void LogEvent(const std::string& name, const std::string&, int) override
    {
        Reply("");
        ++logged[name];
    }
    int GetEventCountTotal() override { return 0; }
    int GetEventCountUploaded() override { return 0; }
    std::string GetAuditSnapshot() override { return Reply("{}"); }
};

// Called on a worker thread, so the test sets the state instead of using RandomFailures.
struct UnreliableNetwork : sdk::INetworkConnectivityMonitor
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
struct UnreliableDatabase : phone::NativeHost
{
    enum { Works, CannotWrite, Fails, IsSilent };
    // The test's own variable, so a change takes effect in the running database at once.
    const std::atomic<int>& state;

    explicit UnreliableDatabase(const std::atomic<int>& ofTheTest) : state(ofTheTest)
    {
        // Without `this`, as the last request can come while it is destroyed.
        AddHandler("sqlite.invoke", [&now = ofTheTest,
                                     sqlite = phone::MakeSqliteHandler()](const sdk::KivoValue& payload) {
            constexpr int Full = 13; // result code of SQLite
            // CannotWrite refuses only batches and lets other requests through, like a full disk
            // that can still be read.
            if (now == Fails || (now == CannotWrite && payload["method"].ToText() == "batch"))
                throw sdk::RemoteCallException({"sqlite_error", "", sdk::KivoMap{{"errorResultCode", Full}}});
            return sqlite(payload);
        });
    }

    // Drops the frame when silent, so the other side gets neither an answer nor an error.
    void PostFrame(sdk::KivoBytes frame) override
    {
        if (state != IsSilent)
            NativeHost::PostFrame(std::move(frame));
    }
};

struct UnreliableServicesTest : testing::Test
{
    // Only the first answer is a valid login, and its uid is the one expected at the end. The
    // others are errors, wrong types, a web page in place of JSON, and something that isn't even
    // HTTP.
    const std::vector<std::string> answers{
        WebServer::Page(R"({"uid": "u-1234567", "token": "access-token", "firebaseToken": "auth-token"})"),
        WebServer::Page("{}", "401 Unauthorized"),
        WebServer::Page("maintenance", "503 Service Unavailable"),
        WebServer::Page(R"({"uid": 7, "token": "two\nlines", "firebaseToken": []})"),
        WebServer::Page("<html>Please sign in to this hotspot</html>"),
        "nonsense"};
    // Declared after `answers` and before `server`, whose handler reads both: members are
    // destroyed in reverse order, so the server goes first.
    std::atomic<size_t> answer = 0;
    WebServer server{[this](const std::string&) { return answers[answer]; }};

    GamePlayer player;
    TemporaryFolder assets;
    RandomFailures failures;
    std::shared_ptr<UnreliableNetwork> network = std::make_shared<UnreliableNetwork>();
    std::atomic<int> database = UnreliableDatabase::Works;
    UnreliablePhone::Reports attributed, logged;
    std::vector<std::string> reports; // the names of all events so far
    // The balance that the game should have, updated only when the game accepts a change.
    int coins = 0;

    UnreliableServicesTest()
    {
        std::string spec = Assets::Bytes("Resources/AppSpec.json");
        // Puts the address of the test server in as the first member. The changed copy lies in a
        // folder that is added after the game's assets and so is used instead of the original.
        spec.insert(spec.find('{') + 1, "\"ApiHost\": \"" + server.url + "\",");
        Files::Write(assets.path + "/Resources/AppSpec.json", spec);
        Assets::AddFolder(assets.path);
        RegisterServices();
    }
    // Failures of the services may have been logged.
    ~UnreliableServicesTest() override { player.Errors(); }

    // Replaces the services of the desktop. The SDK starts in the next frame.
    void RegisterServices()
    {
        // One object serves eight interfaces, so they share one source of failures.
        auto phone = std::make_shared<UnreliablePhone>(failures, attributed, logged);
        using namespace sdk::PlatformServices;
        Register<sdk::IDeviceAgent>(phone);
        Register<sdk::INotificationAgent>(phone);
        Register<sdk::IConsentAgent>(phone);
        Register<sdk::IAgeSignalsAgent>(phone);
        Register<sdk::IRemoteConfigService>(phone);
        Register<sdk::IPushMessaging>(phone);
        Register<sdk::IAttributionSdk>(phone);
        Register<sdk::IAnalyticsAgent>(phone);
        Register<sdk::INetworkConnectivityMonitor>(network);
        Register<sdk::INativeBridge>(std::make_shared<UnreliableDatabase>(database));
    }

    void Restart()
    {
        ThisDevice().paused.Set(true); // the system ends apps in the background
        player.Restart();
        // Must follow the restart, which registers the desktop's services again, and must come
        // before the next frame, in which the SDK starts.
        RegisterServices();
        Wait(5);
        EXPECT_EQ(PlayerData::Instance().CoinData.Coin(), coins);
    }

    static void Wait(float seconds)
    {
        // Simulated time in ten equal frames: waiting for 150 seconds runs ten frames of 15
        // seconds each.
        constexpr int Frames = 10;
        for (int frame = 0; frame < Frames; ++frame)
            Scene::Frame(seconds / Frames);
    }

    // Ends all failures. Waits for the next attempts: the longest pause between two is 900 s.
    void Recover()
    {
        failures.probability = 0;
        answer = 0;
        database = UnreliableDatabase::Works;
        // Goes offline first, so that the return of the network is a change the SDK can notice.
        // Each state lasts 1000 seconds, longer than the longest pause.
        for (int state : {UnreliableNetwork::Down, UnreliableNetwork::Up})
        {
            network->state = state;
            Wait(1000);
        }
    }

    void Report(const std::string& event)
    {
        // Remembered before it is sent, as the final check expects every event in the log whatever
        // fails here.
        reports.push_back(event);
        sdk::KivoAnalytics::Instance().LogEvent(event);
    }

    void PerformRandomAction()
    {
        // The bounds leave out index 0, the valid answer, so a failure always picks one of the
        // others.
        answer = failures.Happen() ? size_t(failures.Int(1, int(answers.size()) - 1)) : 0;
        network->state = failures.Happen() ? failures.Int(UnreliableNetwork::Down, UnreliableNetwork::Fails)
                                           : UnreliableNetwork::Up;
        database = failures.Happen()
                       ? failures.Int(UnreliableDatabase::CannotWrite, UnreliableDatabase::IsSilent)
                       : UnreliableDatabase::Works;
        const int what = failures.Int(1, 9);
        // One to three start a request, each in one of nine cases. Four to six add coins and seven
        // to nine spend them. If adding is refused, the chain goes on to spending, and `coins`
        // follows only what the game accepted.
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
        // The number of earlier reports makes each name unique, so more than one line in the log
        // means a duplicate.
        Report(Format("test_event_{0}", reports.size()));
    }

    // Counts the lines of an event in the analytics log.
    static int CountReports(const std::string& log, const std::string& event)
    {
        int count = 0;
        // The space after the name keeps `test_event_1` from matching `test_event_10`.
        for (size_t at = 0; (at = log.find("> " + event + " ", at)) != log.npos; ++at)
            ++count;
        return count;
    }
};

TEST_F(UnreliableServicesTest, AccountCoinsAndEventsAreKept)
{
    const sdk::PropertyKey secretKey = sdk::PropertyKey::General("anonymous_secret_key");
    // Nothing fails during the first start, so the coins, the device and the secret read below are
    // sound values to compare with.
    Wait(10);
    coins = PlayerData::Instance().CoinData.Coin();
    const std::string device = sdk::AccountDataStore::Instance().CurrentDevice.DeviceId;
    const std::string secret = sdk::AppProperty::Get(secretKey, "");

    for (int start = 0; start < 8; ++start)
    {
        SCOPED_TRACE(start);
        failures.probability = 0.2f;
        // Every second start begins with a database that can't write. The other ones begin with a
        // working one, until the first random action chooses again.
        database = start % 2 ? UnreliableDatabase::CannotWrite : UnreliableDatabase::Works;
        Restart();
        for (int step = 0; step < 12; ++step)
        {
            PerformRandomAction();
            Wait(float(failures.Int(0, 150)));
        }
        Recover();
        const sdk::AccountDataStore& account = sdk::AccountDataStore::Instance();
        EXPECT_EQ(account.Uid(), "u-1234567");
        EXPECT_EQ(account.CurrentDevice.DeviceId, device);
        EXPECT_NE(account.CurrentDevice.DeviceToken, "") << "the device isn't reported any more";
        EXPECT_EQ(sdk::AppProperty::Get(secretKey, ""), secret);
        Report(Format("level_end_success_{0}", start + 1)); // goes to attribution, too
        // Checked after Recover, when the call to attribution can't throw, so the event must have
        // arrived exactly once.
        EXPECT_EQ(attributed[reports.back()], 1);
    }

    const std::string log = Files::Read(ThisDevice().dataFolder + "/logs/analytics.log").value_or("");
    for (const std::string& event : reports)
    {
        EXPECT_EQ(CountReports(log, event), 1) << event;
        // May be 0, as the agent can refuse a call by throwing, but an event must not arrive
        // twice.
        EXPECT_LE(logged[event], 1) << event;
    }
}

} // namespace
} // namespace game
