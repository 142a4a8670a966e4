#include "sdk/debug/console/KivoDebugConsole.h"

#include "engine/core/Scene.h"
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
    _listening = engine::Log::Listen([this](Kind kind, std::string_view text) { Add(kind, text); });
}

void KivoDebugConsole::Add(Kind kind, std::string_view text)
{
    constexpr size_t Shown = 400; // letters
    std::lock_guard lock(_mutex);
    ++_count;
    _lines.push_back({kind, std::string(text.substr(0, Shown))});
    if (_lines.size() > MostLines)
        _lines.pop_front();
}

void KivoDebugConsole::ShowConsole()
{
    if (_window)
        return;
    _window = engine::Scene::Root().AddTemplate("Resources/ui/debugger_root")->Get<DebuggerViewRoot>();
    _window->RefreshTabs({"Log"}, "Log");
    _window->CloseClicked.Calls(this, [this] { _window->node.Destroy(); });
    Follow(_window->Rows);
}

OptionRows::Models KivoDebugConsole::Rows()
{
    constexpr Color White{1, 1, 1}, Orange{1, 0.6f, 0.1f}, Red{1, 0.4f, 0.4f};
    OptionRows::Models rows;
    std::lock_guard lock(_mutex);
    for (const Line& line : _lines)
    {
        auto row = std::make_shared<OptionModel>();
        row->OptName = line.text;
        row->TitleStyle = {.FontSize = 28,
                           .Color = line.kind == Kind::Info      ? White
                                    : line.kind == Kind::Warning ? Orange
                                                                 : Red};
        rows.push_back(std::move(row));
    }
    return rows;
}

Task KivoDebugConsole::Follow(Ref<OptionRows> rows)
{
    for (int shown = 0; rows; co_await engine::RealSeconds(0.25f))
        if (std::exchange(shown, _count) != _count)
            rows->ShowLatest(Rows());
}

} // namespace sdk
