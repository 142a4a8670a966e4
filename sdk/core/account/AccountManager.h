#pragma once

#include "sdk/core/account/KivoApi.h"

namespace sdk
{

// Signs the user in anonymously, keeps the auth token fresh and reports the device to the back end. There is
// no other sign-in method, as the app brings no login provider.
class AccountManager : public engine::Service
{
public:
    static AccountManager& Instance() { return engine::The<AccountManager>(); }

    void Prepare(); // loads the device id, or creates it on the first start

    // Completes when the user is signed in; retries after 8, 10, .. 30 s. From then on the auth token is
    // refreshed and device changes are reported.
    engine::Task Initialize();

    void ForceRefreshAuthToken() { _refreshWanted(); }

    // Gets a new access token for the back end. Returns false if that failed, or before the sign-in.
    engine::Future<bool> RenewToken();

private:
    engine::Future<bool> RestoreAccount();
    engine::Future<std::optional<KivoUser>> SignIn();
    void UpdateKivoUser(const KivoUser& user);
    engine::Task TokenRefreshLoop();
    engine::Future<bool> RefreshAuthToken();
    engine::Future<bool> Renew(std::string KivoUser::* token,
                               engine::Future<std::string> (IKivoApi::*request)(KivoUser));

    engine::Task ListenInfoChanged();
    void ScheduleDeviceReport();
    engine::Task DeviceReportLoop();
    engine::Future<bool> ReportDevice();
    DeviceInfo BuildDevice() const;

    std::shared_ptr<IKivoApi> _api;
    engine::Signal<> _refreshWanted;
    engine::Signal<> _deviceChanged;
    bool _isReportDue = false;
    bool _isReportUrgent = true; // no debouncing: for the first report and for new push tokens
    bool _hasReported = false;   // a device report has succeeded in this run
};

} // namespace sdk
