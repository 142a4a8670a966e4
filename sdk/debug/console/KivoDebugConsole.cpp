#include "sdk/debug/console/KivoDebugConsole.h"

#include "engine/tree/Scene.h"
#include "engine/values/Texts.h"
#include "sdk/core/log/Log.h"

namespace sdk
{

using engine::Log::Kind;

KivoDebugConsole::KivoDebugConsole()
{
    for (const LogRecord& record : Log::DumpRecords())
        Add(record.level < LogLevel::Warning    ? Kind::Info
            : record.level == LogLevel::Warning ? Kind::Warning
                                                : Kind::Error,
            record.message);
    _logListener = engine::Log::AddListener([this](Kind kind, std::string_view text) { Add(kind, text); });
}

void KivoDebugConsole::Add(Kind kind, std::string_view text)
{
    std::string line = engine::Truncate(text, 400);
    if (kind != Kind::Info)
        line = (kind == Kind::Warning ? "<color=#FF991A>" : "<color=#FF6666>") + line + "</color>";
    std::lock_guard lock(_mutex);
    ++_count;
    _lines.push_back(std::move(line));
    if (_lines.size() > MaxLines)
        _lines.pop_front();
}

void KivoDebugConsole::ShowConsole()
{
    if (_window)
        return;
    _window = engine::Scene::Root().AddTemplate("Resources/ui/debugger_root")->Get<DebuggerViewRoot>();
    _window->RefreshTabs({"Log"}, "Log");
    _window->CloseClicked.Connect(this, [this] { _window->node.Destroy(); });
    RefreshLoop(_window->Rows);
}

std::deque<std::string> KivoDebugConsole::Lines()
{
    std::lock_guard lock(_mutex);
    return _lines;
}

Task KivoDebugConsole::RefreshLoop(Ref<OptionRows> rows)
{
    for (int shown = 0; !rows.IsNullOrDestroyed(); co_await engine::RealSeconds(0.25f))
        if (std::exchange(shown, _count) != _count)
            rows->ShowLines(Lines());
}

} // namespace sdk
