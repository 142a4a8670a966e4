#pragma once

#include "engine/host/Log.h"
#include "engine/tree/Service.h"
#include "sdk/debug/panel/DebuggerViewRoot.h"
#include <atomic>
#include <deque>
#include <mutex>

namespace sdk
{

// A log console over the game: shows the lines kept by sdk::Log, and all that follow the first Instance().
class KivoDebugConsole : public engine::Service
{
public:
    static constexpr size_t MaxLines = 500;

    static KivoDebugConsole& Instance() { return engine::The<KivoDebugConsole>(); }
    KivoDebugConsole();

    void ShowConsole();

private:
    void Add(engine::Log::Kind kind, std::string_view text);
    std::deque<std::string> Lines();
    Task RefreshLoop(Ref<OptionRows> rows); // refreshes the rows until they are destroyed

    std::mutex _mutex; // guards _lines: any thread may log
    std::deque<std::string> _lines;
    std::atomic<int> _count = 0; // lines added in total, including dropped ones
    Ref<DebuggerViewRoot> _window;
    std::shared_ptr<void> _logListener; // last member: stops the log listener before the others end
};

} // namespace sdk
