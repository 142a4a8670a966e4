#pragma once

#include "engine/core/Later.h"
#include <string>

// Sends a file, like a log, to the maker's chat. Only while the debug mode is on: it looks before the
// upload and again before the message.
namespace sdk::WeChatRobot
{

inline constexpr size_t SmallestFile = 5, LargestFile = 20'971'520; // bytes

// The webhook's address has its key in the query, so no log tells it. False for whatever goes wrong, which is
// logged.
engine::Later<bool> SendFile(std::string filePath, std::string webhookUrl);

} // namespace sdk::WeChatRobot
