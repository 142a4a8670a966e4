#pragma once

#include <functional>

namespace engine
{

void RunPosted();                              // runs what was posted with PostToMain
void WhenPosted(std::function<void()> action); // called on the posting thread, to wake a sleeping host
void EndWorkers();
bool FramesWait(); // see LetFramesWait

} // namespace engine
