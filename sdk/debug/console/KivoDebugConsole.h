#pragma once

#include "engine/core/Log.h"
#include "engine/core/Service.h"
#include "sdk/debug/panel/DebuggerViewRoot.h"
#include <atomic>
#include <deque>
#include <mutex>

namespace sdk
{

// The log, over the game: what the SDK has kept of it, and from the first Instance() on every line.
class KivoDebugConsole : public engine::Service
{
public:
    static constexpr size_t MostLines = 500;

    static KivoDebugConsole& Instance() { return engine::The<KivoDebugConsole>(); }
    KivoDebugConsole();

    void ShowConsole();

private:
    void Add(engine::Log::Kind kind, std::string_view text);
    std::deque<std::string> Lines();
    Task Follow(Ref<OptionRows> rows); // as long as they are there

    std::mutex _mutex; // lines come from any thread
    std::deque<std::string> _lines;
    std::atomic<int> _count = 0; // of all that ever came
    Ref<DebuggerViewRoot> _window;
    std::shared_ptr<void> _listening; // ends first
};

} // namespace sdk
