#pragma once

namespace engine
{

void SavePreferencesIfDue(); // at the end of a frame, if Preferences::SaveAfterFrame was called

} // namespace engine
