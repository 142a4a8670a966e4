/*
 * Restores or creates the anonymous account of this install, then keeps coroutines running that
 * renew its auth token and report the device. Initialize picks the API client, repeats
 * RestoreAccount until a user is stored, and only then starts the loops, which rely on both. The
 * loops sleep until a signal or a timeout wakes them. The present user and device live in the
 * shared AccountDataStore; the user, the sign-in secret and the last reported device are also
 * saved in AppProperty. Prepare has to run before Initialize, because BuildDevice copies the
 * device id it puts into the store.
 */
#include "sdk/core/account/AccountManager.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "sdk/core/account/PushMessagingManager.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/consent/NotificationManager.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/device/PlatformUtils.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/AppVersion.h"
#include "sdk/core/storage/KivoSettings.h"
#include "sdk/core/values/IdUtils.h"
#include "sdk/core/values/Retry.h"
#include "sdk/core/web/HttpClient.h"
#include <algorithm>

namespace sdk
{

using engine::Format;
using engine::Future;
using engine::Task;

static constexpr auto Tag = "Account";

static PropertyKey AccountKey(const char* name)
{
    return PropertyKey::General(name, "account");
}

static AccountDataStore& Store()
{
    return AccountDataStore::Instance();
}

// TokenRefreshLoop only looks at whether this time is nonzero: if so, the token counts as new and
// its first refresh waits 55 minutes instead of 3 seconds.
static void SetAuthTokenRefreshed()
{
    Store().AuthTokenLastRefreshTime = engine::Clock::UnixMs();
    Log::D(Format("Update Firebase Token Last Refresh Time: {0}", Store().AuthTokenLastRefreshTime), Tag);
}

// ---------------------------------------------------------------- sign-in

void AccountManager::Prepare()
{
    std::string& id = Store().CurrentDevice.DeviceId;
    id = AppProperty::GetOrCreate(PropertyKey::DeviceScopeGeneral("device_id"), IdUtils::UuidV4());
    Log::D("DeviceId: " + ToSecretString(id, 2), Tag);
    KivoAnalytics::Instance().ApplyDeviceId(id);
}

Task AccountManager::Initialize()
{
    const AppSpec& app = KivoSdk::Spec();
    // Without a debug host the normal one is used even in debug mode, as an empty host would make
    // MakeKivoApi return the local stub.
    const bool isDebug = KivoSettings::Instance().DebugMode.Get() && !app.ApiDebugHost.empty();
    _api = MakeKivoApi(isDebug ? app.ApiDebugHost : app.ApiHost);
    // The cap of 30 s is reached at the twelfth failure: 2 * 11 + 8 = 30.
    for (int retries = 0; !co_await RestoreAccount(); ++retries)
    {
        Store().Status.Set(AccountDataStatus::Waiting);
        co_await engine::RealSeconds(float(std::min(2 * retries + 8, 30)));
    }
    Store().Status.Set(AccountDataStatus::Initialized);
    Log::I("Account initialized successfully!", Tag);
    // The loops are not awaited: they never end, so Initialize would never complete.
    TokenRefreshLoop();
    DeviceReportLoop();
    ScheduleDeviceReport();
    ListenInfoChanged();
}

// Returns false if it has to be retried.
Future<bool> AccountManager::RestoreAccount()
{
    // Each attempt sets Initializing again; Initialize sets Waiting for the pause after a failure.
    Store().Status.Set(AccountDataStatus::Initializing);
    try
    {
        // Must come before SignIn, since WebApi::Post describes the stored device in a header of
        // each request.
        Store().CurrentDevice = BuildDevice();
        std::optional<KivoUser> user(std::in_place);
        // With nothing stored, "{}" leaves the user at its defaults. IsValid then decides, so a
        // stored user that is not valid leads to a sign-in too.
        engine::FromJson(AppProperty::Get(AccountKey("account_saas_user"), "{}"), *user);
        const bool isNew = !user->IsValid();
        if (isNew)
            user = co_await SignIn();
        if (!user)
        {
            Log::W("Account restoration failed, retrying...", Tag);
            co_return false;
        }
        Log::D("Restore Account saasUser:" + ToText(*user), Tag);
        Store().Credentials = {AuthType::Anonymous};
        if (isNew)
            SetAuthTokenRefreshed();
        // Comes before the app's callback, so that the app finds the user in the store.
        UpdateKivoUser(*user);
        Log::I(isNew ? "anonymous account binding credential"
                     : "Restore account success! " + ToSecretString(user->Uid, 2),
               Tag);
        // `isNew` tells that SignIn ran, not that the account is new: the stored secret may have
        // led back to an existing one.
        KivoSdk::UseDelegate(
            &IKivoSdkProtocol::AccountAuthDelegate, "The app's sign-in callback failed",
            [&](IAccountAuthDelegate& app) { isNew ? app.OnAnonymousLogin(*user) : app.OnRestore(*user); });
        co_return true;
    }
    catch (const std::exception& error)
    {
        Log::W(std::string("Account initialization failed: ") + error.what(), Tag);
        co_return false;
    }
}

// Signs in to the account of this install, which the first sign-in creates. Returns nullopt on failure.
Future<std::optional<KivoUser>> AccountManager::SignIn()
{
    const PropertyKey key = AccountKey("anonymous_secret_key"); // identifies the account
    std::string secret = AppProperty::Get(key, "");
    // The secret is saved before the request. If the request fails, the next attempt sends the
    // same secret and cannot end up with a second account.
    if (secret.empty())
        AppProperty::Set(key, secret = IdUtils::UuidV4());
    try
    {
        co_return co_await _api->SignInAnonymously(secret);
    }
    catch (const std::exception& error)
    {
        Log::W("loginWith Anonymous error:", Tag, &error);
    }
    co_return std::nullopt;
}

void AccountManager::UpdateKivoUser(const KivoUser& user)
{
    // Has to be read before the store changes, or it would be false every time. Analytics gets the
    // id only when it differs, not with each renewed token.
    const bool isOther = Store().Uid() != user.Uid;
    AppProperty::Set(AccountKey("account_saas_user"), engine::ToJson(user));
    Store().User.Set(user);
    if (isOther)
        KivoAnalytics::Instance().ApplyUserId(user.Uid);
}

// ---------------------------------------------------------------- auth token refresh

// Also ends if the wall clock says so: real time stands still while the device sleeps.
static Task Pause(float seconds)
{
    // Sleeps in slices of at most 60 s and looks at the clock between them: 90 s become 60 and 30.
    // After the device wakes up, an overdue pause thus ends with the present slice.
    const long long end = engine::Clock::UnixMs() + (long long)(seconds * 1000);
    for (; seconds > 0 && engine::Clock::UnixMs() < end; seconds -= 60)
        co_await engine::RealSeconds(std::min(seconds, 60.f));
}

// Runs forever. Auth tokens expire after about an hour; one restored from storage is refreshed right away.
Task AccountManager::TokenRefreshLoop()
{
    constexpr float Lifetime = 3600, LeadTime = 300, RetryDelaySeconds = 60;
    for (float pause = Store().AuthTokenLastRefreshTime ? Lifetime - LeadTime : 3;;)
    {
        // Either a forced refresh or the end of the pause leads to the same refresh. After a
        // success the next one is 3600 - 300 = 3300 s away, after a failure 60 s.
        co_await engine::Any(Task(_refreshWanted), Pause(pause));
        pause = co_await RefreshAuthToken() ? Lifetime - LeadTime : RetryDelaySeconds;
    }
}

Future<bool> AccountManager::RefreshAuthToken()
{
    const bool isRenewed = co_await Renew(&KivoUser::AuthToken, &IKivoApi::RenewAuthToken);
    // Renew also returns true if it signed in again, which replaces the whole user, so the time is
    // set in that case as well.
    if (isRenewed)
        SetAuthTokenRefreshed();
    co_return isRenewed;
}

Future<bool> AccountManager::RenewToken()
{
    return Renew(&KivoUser::Token, &IKivoApi::RenewToken);
}

// Replaces a token of the user by a new one. If the back end rejects the present access token (401), signs in
// to the same account again.
Future<bool> AccountManager::Renew(std::string KivoUser::* token,
                                   Future<std::string> (IKivoApi::*request)(KivoUser))
{
    // Guards the dereferences below, and `_api`, which is null until Initialize has run.
    if (!Store().User.Get())
        co_return false;
    try
    {
        const std::string renewed = co_await (*_api.*request)(*Store().User.Get());
        // Reads the user again, because the store may have changed during the request. If both
        // tokens are renewed at the same time, writing back the user that was sent would undo the
        // other renewal; this way only one member is replaced.
        KivoUser user = *Store().User.Get();
        user.*token = renewed;
        // An empty answer counts as a failure and leaves the stored token as it was.
        if (renewed.empty() || !user.IsValid())
            co_return false;
        UpdateKivoUser(user);
        co_return true;
    }
    catch (const std::exception& error)
    {
        Log::W("_refreshFirebaseToken error", Tag, &error);
        auto http = dynamic_cast<const HttpException*>(&error);
        if (!http || http->StatusCode != 401)
            co_return false;
    }
    // Reached only after a 401. It stands outside the handler because co_await is not allowed
    // inside a catch block.
    const std::optional<KivoUser> user = co_await SignIn();
    if (user)
        UpdateKivoUser(*user);
    co_return user.has_value();
}

// ---------------------------------------------------------------- device report

Task AccountManager::ListenInfoChanged()
{
    co_await engine::RealSeconds(5);
    Log::D("ListenDataChanged!! Process Device Report", Tag);
    PushMessagingManager::Instance().ObservableToken().Connect(this, [this] {
        // Set before the signal is raised, so that the loop finds it when it wakes up.
        _isReportUrgent = true;
        ScheduleDeviceReport();
    });
    KivoAnalytics::Instance().ObservableUserIdentification().Connect(this,
                                                                     &AccountManager::ScheduleDeviceReport);
    Store().User.Connect(this, [this] { // also set with each new auth token
        // After the first successful report, a renewed token is no reason for another one.
        if (!_hasReported)
            ScheduleDeviceReport();
    });
    NetworkUtils::Instance().ObservableConnectivityTrack().Connect(
        this, [this](const ConnectivityTrack& track) {
            // Coming back from no network schedules a report. A change from one network to another
            // does so only until a report has succeeded, and losing the network never does.
            const bool isBack = track.LastPrimaryNetwork() == NetworkConnection::None;
            if (track.PrimaryNetwork() != NetworkConnection::None && (isBack || !_hasReported))
                ScheduleDeviceReport();
        });
}

void AccountManager::ScheduleDeviceReport()
{
    // The flag keeps the request if the loop is busy with a report and not waiting for the signal.
    _isReportDue = true;
    _deviceChanged();
}

// Runs forever. Debounces changes into one report. A failed report is retried up to 20 times while there is
// a network; the next change starts over.
Task AccountManager::DeviceReportLoop()
{
    constexpr float DebounceSeconds = 3;
    constexpr int MaxRetryCount = 20;
    for (;;)
    {
        while (!_isReportDue)
            co_await _deviceChanged;
        // Each change within the 3 s sets the flag again and so restarts the wait: changes at 0, 2
        // and 4 s give one report at 7 s. An urgent one ends the wait at once. Both flags are
        // cleared by the time the report is sent.
        while (std::exchange(_isReportDue, false) && !std::exchange(_isReportUrgent, false))
            co_await engine::Any(Task(_deviceChanged), engine::RealSeconds(DebounceSeconds));
        for (int failures = 1; !co_await ReportDevice(); ++failures)
        {
            // The first attempt is not a retry, so the loop gives up at failure 21, after retries
            // #1 to #20.
            if (failures > MaxRetryCount || !NetworkUtils::Instance().IsNetworkConnected())
            {
                Log::W("Max retry count reached (20) or no network, giving up", Tag);
                break;
            }
            const float delay = RetryDelay(failures, 5, 900);
            Log::I(Format("Scheduling retry #{0} after {1} seconds", failures, delay), Tag);
            // Index 0 means that the signal came before the delay was over. `_isReportDue` is set
            // by then, so the outer loop debounces the change and counts failures from 1 again.
            if (co_await engine::Any(Task(_deviceChanged), engine::RealSeconds(delay)) == 0)
                break;
            Log::I(Format("Executing retry #{0}", failures), Tag);
        }
    }
}

// Gathers the values anew on each call, which lets ReportDevice notice changes. The device id is
// taken over from the stored device, so it survives when the result replaces that device.
DeviceInfo AccountManager::BuildDevice() const
{
    const KivoDeviceInfo platform = PlatformUtils::GetDeviceInfo();
    const UserIdentification ids = KivoAnalytics::Instance().ObservableUserIdentification().Get();
    const std::string uid = Store().Uid();
    return {.AndroidId = PlatformUtils::AndroidId(),
            .AppIdentifier = KivoSdk::Details().AppId(),
            .AppVersion = AppVersion::Load().Version,
            .Brand = platform.Brand,
            .DeviceCountry = platform.CountryCode,
            .DeviceId = Store().CurrentDevice.DeviceId,
            .DeviceType = platform.DeviceType,
            .Language = platform.Language,
            .Locale = platform.Local,
            .Model = platform.Model,
            .PushNotificationEnable = NotificationManager::Instance().IsNotificationPermissionGranted(),
            .Timezone = platform.TimeZone,
            .Uid = uid,
            .DeviceToken = PushMessagingManager::Instance().PushToken(),
            .AppInstanceId = ids.AppInstanceId,
            .Idfa = ids.Idfa,
            .GpsAdid = ids.GpsAdId,
            .UserUuid = IdUtils::BuildKivoUserUuid(uid),
            .Idfv = ids.Idfv,
            .AttributionId = ids.AttributionId};
}

// Returns false if the report has to be retried.
Future<bool> AccountManager::ReportDevice()
{
    // Needs a stored user, which holds because DeviceReportLoop starts after RestoreAccount has
    // succeeded.
    const KivoUser user = *Store().User.Get();
    const DeviceInfo device = BuildDevice();
    DeviceInfo known;
    // The last device reported with success, possibly in an earlier run.
    engine::FromJson(AppProperty::Get(AccountKey("account_device"), "{}"), known);
    Log::D(Format("ProcessDeviceReport - DeviceValid: {0}, UserValid: {1}, DeviceChanged: {2}",
                  device.IsValid(), user.IsValid(), device != known),
           Tag);
    if (!device.IsValid()) // there is no push token yet
    {
        Log::I("Device info is invalid, cannot report", Tag);
        Log::D("REPORT DEVICE FAILED - INVALID\n" + ToText(device), Tag);
        // True ends the retries, as repeating would not bring a token. The handler in
        // ListenInfoChanged schedules a report when one arrives.
        co_return true;
    }
    // Both conditions are needed: each run sends at least one report, even if the device is the
    // same as in the last run.
    if (device == known && _hasReported)
    {
        Log::I("Device has not changed and previous report was successful, skipping", Tag);
        co_return true;
    }
    try
    {
        co_await _api->ReportDevice(user, device);
    }
    catch (const std::exception& error)
    {
        Log::W("Device report failed", Tag, &error);
        Log::D("REPORT DEVICE FAILED\n" + ToText(device), Tag);
        co_return false;
    }
    Log::I("Device report successful", Tag);
    Log::D("REPORT DEVICE SUCCESS\n" + ToText(device), Tag);
    _hasReported = true;
    Store().CurrentDevice = device;
    AppProperty::Set(AccountKey("latest_report_device_timestamp"), engine::Clock::UnixMs());
    // Saved only after a success, so a device whose report failed still differs from the saved one
    // next time.
    AppProperty::Set(AccountKey("account_device"), engine::ToJson(device));
    co_return true;
}

} // namespace sdk
