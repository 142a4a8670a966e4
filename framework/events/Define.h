#pragma once

#include "framework/events/EventKit.h"

// Events that the framework dispatches through EventKit.
namespace game::Define::Event
{

inline constexpr game::Event<> EnterLauncherProcedure{"EnterLauncherProcedure"};
inline constexpr game::Event<> ExitLauncherProcedure{"ExitLauncherProcedure"};

// A screen was opened, refreshed or uncovered. The argument is its class name.
inline constexpr game::Event<std::string> OnUIViewShowAtTop{"OnUIViewShowAtTop"};

// The player has changed the language.
inline constexpr game::Event<> CHANGE_LANGUAGE_INTERNAL{"CHANGE_LANGUAGE_INTERNAL"};

// The storage server rejected the access token as invalid or expired.
inline constexpr game::Event<> GATEWAY_TOKEN_INVALID{"GATEWAY_TOKEN_INVALID"};

// LocalStorageKit::DownloadStorage has replaced local values with those from the server.
inline constexpr game::Event<> STORAGE_UPDATE_COMPLETE{"STORAGE_UPDATE_COMPLETE"};

} // namespace game::Define::Event
