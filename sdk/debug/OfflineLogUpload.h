#pragma once

#include "engine/tasks/Future.h"

// Uploads the log files, for the "Send Log" buttons of the SDK's and the game's debug panels.
namespace sdk::OfflineLogUpload
{

// Packs all log files into a ZIP archive on a worker thread and posts it to the chat webhook of the AppSpec.
// Returns false if there are no logs, no webhook is set or the upload fails; the log says which. While an
// upload is running, further calls return its result.
// On the buttons, TQM stands for this chat.
engine::Future<bool> SendLogToTqm();

} // namespace sdk::OfflineLogUpload
