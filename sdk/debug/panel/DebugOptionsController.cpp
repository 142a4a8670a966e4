#include "sdk/debug/panel/DebugOptionsController.h"

#include "engine/host/Device.h"
#include "engine/tree/Scene.h"
#include "sdk/core/log/Log.h"
#include "sdk/debug/KivoDebugView.h"
#include <algorithm>
#include <utility>

namespace sdk
{

struct Path
{
    std::string tab = "Tab", option = "Opt";

    explicit Path(const std::string& uri)
    {
        const size_t slash = uri.find('/');
        if (slash == std::string::npos)
            return;
        tab = uri.substr(0, slash);
        if (slash + 1 < uri.size())
            option = uri.substr(slash + 1);
    }
};

// ---------------------------------------------------------------- rows

DebugOptionsController::Tab* DebugOptionsController::Find(const std::string& name)
{
    auto tab = std::ranges::find(_tabs, name, &Tab::name);
    return tab == _tabs.end() ? nullptr : &*tab;
}

std::shared_ptr<OptionModel> DebugOptionsController::AddOption(const std::string& uri,
                                                               StringValueDelegate content,
                                                               std::function<void()> clickHandler)
{
    const Path path(uri);
    auto model = std::make_shared<OptionModel>();
    model->OptName = path.option;
    model->ContentDel = std::move(content);
    model->SelfClickHandler = std::move(clickHandler);
    Tab* tab = Find(path.tab);
    if (!tab)
        tab = &_tabs.emplace_back(path.tab);
    tab->exists = true;
    OptionRows::Models& rows = tab->rows;
    if (std::ranges::any_of(
            rows, [&](const auto& row) { return row->OptName == path.option && row->Items.empty(); }))
        Log::E("[DEBUG] --- Option [" + path.option + "] already exists -> " + path.option + "---");
    else
        rows.push_back(model);
    return model;
}

std::shared_ptr<OptionModel> DebugOptionsController::AddOption(const std::string& uri,
                                                               const std::string& content,
                                                               std::function<void()> clickHandler)
{
    return AddOption(uri, [content] { return content; }, std::move(clickHandler));
}

bool DebugOptionsController::DeleteOption(const std::string& uri)
{
    const Path path(uri);
    Tab* tab = Find(path.tab);
    if (!tab)
        return false;
    auto row = std::ranges::find(tab->rows, path.option, &OptionModel::OptName);
    if (row == tab->rows.end())
        return false;
    tab->rows.erase(row);
    return true;
}

bool DebugOptionsController::DeleteTable(const std::string& tabName)
{
    Tab* tab = Find(tabName);
    if (!tab || !tab->exists)
        return false;
    *tab = {tabName};
    return true;
}

// ---------------------------------------------------------------- panel and monitor

void DebugOptionsController::ShowOptions(std::string tabName)
{
    engine::The<KivoDebugView>(); // adds the SDK's tabs when the panel first opens
    if (auto first = std::ranges::find(_tabs, true, &Tab::exists); tabName.empty() && first != _tabs.end())
        tabName = first->name;
    BeforeTabPageRender(tabName);
    if (!_root)
    {
        _root = engine::Scene::Root().AddTemplate("Resources/ui/debugger_root")->Get<DebuggerViewRoot>();
        _root->TabClicked.Connect(this, &DebugOptionsController::SelectTab);
        _root->CloseClicked.Connect(this, &DebugOptionsController::ShowMonitor);
    }
    IsVisible.SetIfDifferent(true);
    HideMonitor();
    std::vector<std::string> names;
    for (const Tab& tab : _tabs)
        if (tab.exists)
            names.push_back(tab.name);
    _root->RefreshTabs(names, tabName);
    const Tab* tab = Find(tabName);
    if (!tab || !tab->exists)
        Log::E("Tab [" + tabName + "] not found!");
    _root->Rows->Show(tab ? tab->rows : OptionRows::Models());
    _curTabName = tabName;
}

void DebugOptionsController::SelectTab(const std::string& name)
{
    if (name == _curTabName)
        return;
    OnTabClosed(_curTabName);
    ShowOptions(name);
}

void DebugOptionsController::RefreshCurrentPage()
{
    if (const Tab* tab = Find(_curTabName); tab && _root)
        _root->Rows->Refresh(tab->rows);
}

void DebugOptionsController::HideOptions()
{
    if (_root)
        _root->node.Destroy();
    _root = {};
    _curTabName.clear();
    OnClosed();
    IsVisible.SetIfDifferent(bool(_monitor));
}

void DebugOptionsController::ShowMonitor()
{
    if (!_monitor)
    {
        _monitor = engine::Scene::Root().AddTemplate("Resources/ui/ads_status")->Get<AdStatusMonitorView>();
        _monitor->OnClick.Connect(this, [this] { ShowOptions(); });
        const Vec2 screen = engine::ThisDevice().pixels;
        if (std::exchange(_monitorScreen, screen) == screen) // on another one it could be out of reach
            _monitor->node.position = _monitorPosition;
    }
    HideOptions();
}

void DebugOptionsController::HideMonitor()
{
    if (_monitor)
    {
        _monitorPosition = _monitor->node.position;
        _monitor->node.Destroy();
    }
    _monitor = {};
    IsVisible.SetIfDifferent(bool(_root));
}

void DebugOptionsController::CloseAll()
{
    HideMonitor();
    HideOptions();
}

Ref<VDialog> DebugOptionsController::Dialog() const
{
    return _root ? _root->Dialog : Ref<VDialog>();
}

} // namespace sdk
