/*
 * Passes each message to the listeners and, except for infos on a terminal, to stderr. Info,
 * Warning, Error and Exception all lead to Write, which holds the mutex of the one LogState while
 * it prints the line and then calls the listeners in the order they were added. So threads log one
 * after another, and a slow listener holds up the others.
 */
#include "engine/host/Log.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <mutex>
#include <string>
#include <unistd.h>
#include <vector>

namespace engine
{

using std::chrono::steady_clock;
using Listener = std::function<void(Log::Kind, std::string_view)>;

namespace
{
struct LogState
{
    std::recursive_mutex mutex; // recursive: a listener may log, too
    std::vector<std::shared_ptr<Listener>> listeners;
    // Counts from the first use of the log, not from the start of the program.
    steady_clock::time_point start = steady_clock::now();
    bool isTerminal = isatty(STDERR_FILENO);
};
} // namespace

// Never destroyed, as destructors of static objects may still log when the program exits.
static LogState& TheLog()
{
    static LogState& state = *new LogState;
    return state;
}

// Prints "   12.345 warning    text" in one write, so that output of other processes can't split the line.
static void PrintLine(const LogState& log, Log::Kind kind, std::string_view text)
{
    if (log.isTerminal && kind == Log::Kind::Info)
        return;
    static constexpr const char* Names[]{"info", "warning", "error", "exception"};
    static constexpr const char* Colors[]{"", "\033[33m", "\033[31m", "\033[31m"};
    using namespace std::chrono;
    long long passed = duration_cast<milliseconds>(steady_clock::now() - log.start).count();
    char head[64];
    std::snprintf(head, sizeof head, "%5lld.%03lld %-9s ", passed / 1000, passed % 1000, Names[int(kind)]);

    std::string line = std::string(head).append(text);
    if (log.isTerminal)
        line = Colors[int(kind)] + line + "\033[0m";
    line += '\n';
    std::fwrite(line.data(), 1, line.size(), stderr);
}

static void Write(Log::Kind kind, std::string_view text)
{
    LogState& log = TheLog();
    std::lock_guard lock(log.mutex);
    PrintLine(log, kind, text);
    // Loops over a copy, because a listener may add or remove listeners while it runs. The copy's
    // shared pointers also keep a callback alive that removes itself.
    for (const std::shared_ptr<Listener>& listener : std::vector(log.listeners))
        if (std::ranges::count(log.listeners, listener)) // another one may have removed it
            (*listener)(kind, text);
}

void Log::Info(std::string_view text)
{
    Write(Kind::Info, text);
}
void Log::Warning(std::string_view text)
{
    Write(Kind::Warning, text);
}
void Log::Error(std::string_view text)
{
    Write(Kind::Error, text);
}
void Log::Exception(std::string_view text)
{
    Write(Kind::Exception, text);
}

// The list owns the callback; the returned pointer is only a handle, whose deleter takes the
// callback off the list. A caller that drops the result therefore ends the listener at once.
std::shared_ptr<void> Log::AddListener(Listener callback)
{
    auto listener = std::make_shared<Listener>(std::move(callback));
    std::lock_guard lock(TheLog().mutex);
    TheLog().listeners.push_back(listener);
    return {listener.get(), [](void* ended) {
                std::lock_guard lock(TheLog().mutex);
                std::erase_if(TheLog().listeners, [=](const auto& each) { return each.get() == ended; });
            }};
}

} // namespace engine
