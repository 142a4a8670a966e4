#pragma once

#include "engine/tasks/Future.h"

// Packs and uploads the log files, for the "Send Log" buttons of the SDK's and the game's debug panels.
// While one of the functions is running, further calls of it return the same result.
namespace sdk::OfflineLogUpload
{

// Packs all log files into a ZIP archive on a worker thread, for example to attach it to an e-mail. Returns
// the archive's path; empty if there are no logs or it can't be written. The next call replaces the file.
engine::Future<std::string> GetLogZip();

// Posts the archive of GetLogZip to the chat webhook of the AppSpec. Returns false if there are no logs, no
// webhook is set or the upload fails; the log says which. On the buttons, TQM stands for this chat.
engine::Future<bool> SendLogToTqm();

} // namespace sdk::OfflineLogUpload
