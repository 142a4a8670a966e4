#pragma once

#include "sdk/core/account/KivoApi.h"

namespace sdk
{

// Gives every install an account of its own, and keeps it. There is no other way to sign in: the app brings
// none.
class AccountManager : public engine::Service
{
public:
    static AccountManager& Instance() { return engine::The<AccountManager>(); }

    void Prepare(); // the device has its id

    // Signs in, and tries again until that has worked: after 8, 10, .. 30 s. From then on the account is
    // kept up.
    engine::Task Initialize();

    void ForceRefreshAuthToken() { _refreshWanted(); }

private:
    engine::Later<bool> RestoreAccount();
    engine::Later<KivoUser> RetrieveAnonymous();
    void UpdateKivoUser(const KivoUser& user);
    engine::Task KeepTokenFresh(bool isFresh);
    engine::Later<bool> RefreshAuthToken();
    engine::Later<bool> SignInAgain();

    void ListenInfoChanged();
    void ReportSoon();
    engine::Task KeepDeviceReported();
    engine::Later<bool> ReportDevice();
    DeviceInfo BuildDevice() const;

    std::shared_ptr<IKivoApi> _api;
    engine::Signal<> _refreshWanted;
    engine::Signal<> _deviceChanged;
    bool _isReportDue = false;
    bool _isNew = false;       // the account comes from this start
    bool _hasReported = false; // successfully, in this program
};

} // namespace sdk
