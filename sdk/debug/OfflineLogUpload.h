#pragma once

#include "engine/core/Later.h"

// Both debug panels have a button for it.
namespace sdk::OfflineLogUpload
{

// Packs all log files into one ZIP, named after the app and the player, and sends it to the maker's chat. It
// works beside the frames. False when there are no logs, no address is set, or it fails; the log says which.
engine::Later<bool> SendLogToTqm();

} // namespace sdk::OfflineLogUpload
