#pragma once

#include "framework/events/EventKit.h"

// The framework's own events.
namespace game::Define::Event
{

inline constexpr game::Event<> EnterLauncherProcedure{"EnterLauncherProcedure"};
inline constexpr game::Event<> ExitLauncherProcedure{"ExitLauncherProcedure"};

// With the class name of the screen that came to the top.
inline constexpr game::Event<std::string> OnUIViewShowAtTop{"OnUIViewShowAtTop"};

// The player has chosen a language.
inline constexpr game::Event<> CHANGE_LANGUAGE_INTERNAL{"CHANGE_LANGUAGE_INTERNAL"};

// The storage server knows the player's access token no longer.
inline constexpr game::Event<> GATEWAY_TOKEN_INVALID{"GATEWAY_TOKEN_INVALID"};

// The storage now holds what the server's copy held.
inline constexpr game::Event<> STORAGE_UPDATE_COMPLETE{"STORAGE_UPDATE_COMPLETE"};

} // namespace game::Define::Event
