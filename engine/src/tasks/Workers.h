#pragma once

namespace engine
{

void RunPosted(); // what other threads have sent to this one
void EndWorkers();
bool FramesWait(); // see LetFramesWait

} // namespace engine
