/*
 * Drives sign-in, token renewal and device reports against a local web server. A test sets its
 * fakes, calls Start, lets time pass with Wait and then takes the noted requests, so an
 * expectation covers the time since the last take. Restart ends the program but keeps its saved
 * data; the tests then call Start again to register the services and initialize the SDK anew.
 */
#include "sdk/core/account/AccountManager.h"

#include "SdkPlayer.h"
#include "engine/host/Files.h"
#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "kit/WebServer.h"
#include "sdk/core/account/PushMessagingManager.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/storage/AppProperty.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <thread>

namespace sdk
{
namespace
{

struct Messages : IPushMessaging, engine::Service
{
    // Empty while there is no push token; a test can set it before Start or raise tokenReceived
    // later.
    std::string token;
    int requests = 0;
    bool isSilent = false; // never answers

    engine::Future<std::string> FetchToken() override
    {
        // Counted before the answer, so a request that stays silent counts, too.
        ++requests;
        // Nothing completes this new future, so the caller waits until it gives up by itself.
        if (isSilent)
            co_await engine::Future<std::string>();
        co_return token;
    }
};

struct Delegate : IKivoSdkProtocol, IAccountAuthDelegate
{
    std::string heard;

    IAccountAuthDelegate* AccountAuthDelegate() override { return this; }
    void OnAnonymousLogin(const KivoUser& user) override { heard += "new " + user.Uid; }
    void OnRestore(const KivoUser& user) override { heard += "old " + user.Uid; }
};

// Tests against a local server that plays the account server.
struct AccountManagerTest : testing::Test
{
    std::mutex mutex;
    std::string requests; // last parts of the requested paths, in order
    std::atomic<bool> isDown = false, rejectsTokens = false;
    // Declared after the mutex, the text and the flags, so they outlive the server whose handler
    // uses them.
    engine::WebServer server{[this](const std::string& path) {
        // An outage alternates between a web page without an error status and a 503, so both kinds
        // of failure occur. It returns before the path is noted: failed tries show in
        // server.requests but not in TakeRequests.
        if (isDown)
            return server.requests % 2 ? engine::WebServer::Page("<html>Sign in to this hotspot</html>")
                                       : engine::WebServer::Page("maintenance", "503 Service Unavailable");
        std::lock_guard lock(mutex);
        // Keeps the path from its last slash on: /auth/api/v1/tokens/provider/secret becomes
        // "/secret ".
        requests += path.substr(path.rfind('/')) + " ";
        const bool isRenewal = path.starts_with("/auth/api/v1/renewals/");
        // Refuses renewals but not sign-ins, so the SDK can still get a new token with its secret.
        if (isRenewal && rejectsTokens)
            return engine::WebServer::Page("{}", "401 Unauthorized");
        // Renewed tokens end in -2, which lets a test tell them from those of the sign-in.
        return engine::WebServer::Page(
            isRenewal ? R"({"firebaseToken": "auth-token-2", "token": "access-token-2"})"
                      : R"({"uid": "u-1234567", "token": "access-token", "firebaseToken": "auth-token-1",
                            "newUser": true, "uid2Identity": "identity-token"})");
    }};
    SdkPlayer player;
    std::shared_ptr<Messages> messages = std::make_shared<Messages>();
    std::shared_ptr<Delegate> app = std::make_shared<Delegate>();

    // An empty host gives a local account that needs no server.
    void Start(const std::string& host)
    {
        AppEnv env{.Protocol = app};
        env.AppSpec.ApiHost = host;
        env.AppSpec.AppDetails.SaasAppId = "pondlight";
        env.AppSpec.Deployment.ApiConnectTimeout = env.AppSpec.Deployment.ApiReceiveTimeout = 1000;
        env.AppSpec.Deployment.RuntimeLogLevel = LogLevel::Verbose;
        PlatformServices::Register<IPushMessaging>(messages);
        KivoSdk::Initialize(env);
    }
    std::string TakeRequests()
    {
        std::lock_guard lock(mutex);
        return std::exchange(requests, "");
    }
    static AccountDataStore& Account() { return AccountDataStore::Instance(); }
};

TEST_F(AccountManagerTest, SignsInAnonymouslyAndRestoresTheAccount)
{
    EXPECT_EQ(AccountManager::Instance().RenewToken().Result(), false); // there is none yet
    Start(server.url);
    player.Wait(0.5f);
    EXPECT_EQ(TakeRequests(), "/secret ");
    EXPECT_EQ(Account().Uid(), "u-1234567");
    EXPECT_TRUE(Account().IsAnonymous());
    EXPECT_EQ(app->heard, "new u-1234567");
    const std::string secret = AppProperty::Get(PropertyKey::General("anonymous_secret_key"), "");
    EXPECT_TRUE(server.lastUpload.ends_with("{\"secret\":\"" + secret + "\"}")) << server.lastUpload;
    for (const char* header : {"POST /auth/api/v1/tokens/provider/secret ", "X-APP-ID: pondlight\r\n",
                               "X-ACCESS-TOKEN:", "X-DEVICE-INFO: appIdentifier%3D"})
        EXPECT_NE(server.lastUpload.find(header), std::string::npos) << header << server.lastUpload;

    player.Restart();
    app->heard.clear();
    Start(server.url);
    // Checked without a wait: the saved account is announced before Initialize returns.
    EXPECT_EQ(app->heard, "old u-1234567");
    player.Wait(4);
    EXPECT_EQ(TakeRequests(), "/firebase ");
    EXPECT_EQ(Account().User.Get()->AuthToken, "auth-token-2");
    EXPECT_NE(server.lastUpload.find("X-ACCESS-TOKEN: access-token"), std::string::npos);
    // One more renewal falls within these 55 minutes; a second one would double the text.
    player.Wait(55 * 60);
    EXPECT_EQ(TakeRequests(), "/firebase ");
}

TEST_F(AccountManagerTest, ReportsTheDeviceAfterEachChange)
{
    Start(server.url);
    player.Wait(10);
    EXPECT_EQ(TakeRequests(), "/secret "); // without a push token there is nothing to report
    messages->tokenReceived("push-token-1");
    player.Wait(0.5f);
    EXPECT_EQ(TakeRequests(), "/devices ");
    // The join makes sure that the token has arrived before time passes.
    std::thread([this] { messages->tokenReceived("push-token-2"); }).join(); // as on phones
    player.Wait(0.5f);
    EXPECT_EQ(TakeRequests(), "/devices ");
    EXPECT_NE(server.lastUpload.find(R"("uid":"u-1234567","deviceToken":"push-token-2")"), std::string::npos)
        << server.lastUpload;
    // A repeated token, an ad id and, 2 s later, an attribution id end in a single report, which
    // carries the last of them.
    messages->tokenReceived("push-token-2");
    KivoAnalytics::Instance().ApplyGpsAdId("ad-1"); // a burst of changes
    player.Wait(2);
    KivoAnalytics::Instance().ApplyAttributionId("install-1");
    player.Wait(5);
    EXPECT_EQ(TakeRequests(), "/devices ");
    EXPECT_NE(server.lastUpload.find(R"("appsflyer_id":"install-1")"), std::string::npos)
        << server.lastUpload;
}

TEST_F(AccountManagerTest, RequestsAMissingPushTokenAgainAfterAPause)
{
    // The pauses between requests are 5, 8, 13 and 21 s, from the third on the sum of the two
    // before: the request at 26 s is followed by one at 26 + 21 = 47 s.
    Start("");
    player.Wait(60);
    EXPECT_EQ(messages->requests, 5) << "after 0, 5, 13, 26 and 47 s";
    // The request at 81 s gets no answer and is given up at 141 s. The next pause is 21 + 34 = 55
    // s, so the seventh request comes at 196 s, just within the 200 s waited in total.
    messages->isSilent = true;
    player.Wait(140);
    EXPECT_EQ(messages->requests, 7) << "after 81 s and, as that isn't answered within a minute, 196 s";
}

TEST_F(AccountManagerTest, RetriesAfterAnOutage)
{
    messages->token = "push-token";
    isDown = true;
    Start(server.url);
    player.Wait(3600);
    EXPECT_EQ(Account().Status.Get(), AccountDataStatus::Waiting);
    // 3600 / 30 is 120 tries, so 105 to 135 are accepted.
    EXPECT_NEAR(server.requests, 3600 / 30, 15); // at most one retry in 30 s
    isDown = false;
    // Longer than the 30 s between tries, so one is sure to meet the working server; the device
    // report follows the sign-in.
    player.Wait(40);
    EXPECT_EQ(TakeRequests(), "/secret /devices ");

    isDown = true;
    messages->tokenReceived("another token");
    player.Wait(3600);
    isDown = false;
    TakeRequests();
    // This outage hit a signed-in account. The test leaves 15 minutes for the next try and
    // searches the text, as other requests may come in between.
    player.Wait(900);
    EXPECT_NE(TakeRequests().find("/devices "), std::string::npos);
    EXPECT_NE(server.lastUpload.find("another token"), std::string::npos);
}

TEST_F(AccountManagerTest, NewAuthTokenStartsAnotherDeviceReport)
{
    auto monitor = std::make_shared<FakeConnectivityMonitor>();
    monitor->networks = {}; // so a failed report isn't retried
    PlatformServices::Register<INetworkConnectivityMonitor>(monitor);
    Start(server.url);
    player.Wait(10);
    isDown = true;
    messages->tokenReceived("push-token");
    player.Wait(10);
    isDown = false;
    TakeRequests();
    // Without a network a failed report isn't repeated, so the second request shows that the new
    // auth token itself set off a report.
    AccountManager::Instance().ForceRefreshAuthToken();
    player.Wait(5);
    EXPECT_EQ(TakeRequests(), "/firebase /devices ");
}

TEST_F(AccountManagerTest, RetriesTheTokenRefreshAfterAMinute)
{
    Start(server.url);
    player.Wait(1);
    isDown = true;
    AccountManager::Instance().ForceRefreshAuthToken();
    player.Wait(5);
    isDown = false;
    TakeRequests();
    // The refresh failed up to 5 s ago, so a retry a minute after it falls within this wait.
    player.Wait(60);
    EXPECT_EQ(TakeRequests(), "/firebase ");
}

TEST_F(AccountManagerTest, RenewsTheAuthTokenAfterTheDeviceHasSlept)
{
    Start(server.url);
    player.Wait(1);
    TakeRequests();
    engine::Clock::SetUnixMs(engine::Clock::UnixMs() + 3'600'000); // without any real time for the program
    // A minute is short against the normal renewal, which comes once in the 55 minutes of the
    // restore test, so this request shows that the jump of the clock was noticed.
    player.Wait(60);
    EXPECT_EQ(TakeRequests(), "/firebase ");
}

TEST_F(AccountManagerTest, SignsInAgainIfTheTokenIsRejected)
{
    Start(""); // a local account, from before there was a server
    player.Restart();
    rejectsTokens = true;
    Start(server.url);
    player.Wait(4);
    // The renewal is refused with 401, so the secret is used to sign in, and the local uid gives
    // way to the server's.
    EXPECT_EQ(TakeRequests(), "/firebase /secret ");
    EXPECT_EQ(Account().Uid(), "u-1234567");

    // The JSON escape turns into a real line break, which an HTTP header can't hold. The SDK signs
    // in with the secret at once, without trying a renewal first.
    AppProperty::Set(PropertyKey::General("account_saas_user"),
                     R"({"uid": "u-1234567", "token": "two\nlines"})");
    player.Restart();
    Start(server.url);
    player.Wait(1);
    EXPECT_EQ(TakeRequests(), "/secret ");

    rejectsTokens = false;
    AccountManager::Instance().RenewToken();
    player.Wait(1);
    EXPECT_EQ(TakeRequests(), "/token ");
    EXPECT_EQ(Account().User.Get()->Token, "access-token-2");
}

TEST_F(AccountManagerTest, LocalAccountIsKeptWithoutAHost)
{
    Start("");
    const std::string uid = Account().Uid();
    // The length of a UUID as text: 32 digits and 4 hyphens.
    EXPECT_EQ(uid.size(), 36);
    player.Restart();
    Start("");
    EXPECT_EQ(Account().Uid(), uid);
}

// Logs, texts and the debug tools must not reveal secrets, as players may share them.
TEST_F(AccountManagerTest, LogsContainNoSecrets)
{
    messages->token = "push-token";
    Start(server.url);
    player.Wait(10);
    // Makes a token refresh and a device report fail, so the messages about failures are searched
    // as well.
    isDown = true;
    AccountManager::Instance().ForceRefreshAuthToken();
    messages->tokenReceived("other-token");
    player.Wait(10);
    const std::string secret = AppProperty::Get(PropertyKey::General("anonymous_secret_key"), "");
    // Collects the user's text, the log records, the saved properties, the account's debug data
    // and the log files into one text, which is then searched for each secret.
    std::string texts = ToText(*Account().User.Get());
    for (const LogRecord& record : Log::DumpRecords())
        texts += record.message + "\n";
    for (const auto& [name, value] : AppProperty::LoadAllProperties())
        texts += value + "\n";
    for (const auto& [name, value] : Account().ToKvData())
        texts += value + "\n";
    for (const auto& log : std::filesystem::directory_iterator(player.folder.path + "/logs"))
        texts += engine::Files::Read(log.path()).value();
    for (const std::string& secretText :
         {secret, std::string("access-token"), std::string("auth-token-1"), std::string("push-token"),
          std::string("other-token"), std::string("identity-token")})
        EXPECT_EQ(texts.find(secretText), texts.npos)
            << secretText << texts.substr(std::min(texts.find(secretText), texts.size()), 300);
}

} // namespace
} // namespace sdk
