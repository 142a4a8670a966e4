#pragma once

#include "framework/core/Fsm.h"

namespace game
{

class AudioKit;
class ConfigKit;
class EventKit;
class HttpKit;
class LocalizationKit;
class LocalStorageKit;
class MailKit;
class PoolKit;
class ResKit;
class UIKit;

// The application: the first component of the scene. Creates all kits in the order of their declaration,
// then enters ProcedureLauncher. The kits are nullptr before that and exist until the program ends.
class App : public Component
{
public:
    App();

    static inline Ref<App> Instance;

    static inline LocalStorageKit* LocalStorage = nullptr;
    static inline Fsm<App>* Procedure = nullptr;
    static inline PoolKit* Pool = nullptr;
    static inline EventKit* Event = nullptr;
    static inline ResKit* Res = nullptr;
    static inline ConfigKit* Config = nullptr;
    static inline AudioKit* Audio = nullptr;
    static inline UIKit* UI = nullptr;
    static inline HttpKit* Http = nullptr;
    static inline LocalizationKit* Localization = nullptr;
    static inline MailKit* Mail = nullptr;

    // The app's folder in Assets/. Its Bundles/Root/Root.json is the first template, which is added when the
    // assets are ready, and Bundles/Texts/ has the translations.
    const std::string startUpAppName = Setting("startUpAppName", "");

    template <class State> static void ChangeProcedure(typename State::Args args = {})
    {
        Procedure->ChangeState<State>(std::move(args));
    }
    template <class State> static State* GetProcedure() { return Procedure->GetState<State>(); }

    // Global key-value data. GetData returns a default-constructed Value for an unknown key.
    template <class Value> static void SetData(const std::string& key, Value value)
    {
        Procedure->SetData(key, std::move(value));
    }
    template <class Value> static Value GetData(const std::string& key)
    {
        return Procedure->GetData<Value>(key);
    }

private:
    void OnFrame(float seconds) override;
    void OnDestroy() override;
};

} // namespace game
