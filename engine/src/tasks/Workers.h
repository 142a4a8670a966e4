#pragma once

namespace engine
{

void RunPosted(); // the actions that other threads have posted
void EndWorkers();
bool FramesWait(); // see LetFramesWait

} // namespace engine
