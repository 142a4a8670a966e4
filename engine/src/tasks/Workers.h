#pragma once

#include <functional>

namespace engine
{

void RunPosted();                              // the actions that other threads have posted
void WhenPosted(std::function<void()> action); // called on the thread that posts, to wake a host that rests
void EndWorkers();
bool FramesWait(); // see LetFramesWait

} // namespace engine
