#pragma once

#include <functional>

namespace engine
{

void RunPosted();                                   // runs what was posted with PostToMain
void SetPostCallback(std::function<void()> action); // called on the posting thread, to wake a sleeping host
void StopWorkers();

} // namespace engine
