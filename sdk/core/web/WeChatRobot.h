#pragma once

#include "engine/tasks/Future.h"
#include <string>

// Sends a file, such as a log, to a chat through its webhook. Works only in debug mode, which is checked
// before the upload and again before the message.
namespace sdk::WeChatRobot
{

inline constexpr size_t MinFileSize = 5, MaxFileSize = 20'971'520; // bytes

// Returns false on failure, which is logged. `webhookUrl` has a secret key in its query, so it isn't logged.
engine::Future<bool> SendFile(std::string filePath, std::string webhookUrl);

} // namespace sdk::WeChatRobot
