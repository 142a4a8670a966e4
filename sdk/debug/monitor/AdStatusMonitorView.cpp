#include "sdk/debug/monitor/AdStatusMonitorView.h"

#include "sdk/debug/monitor/AdStatus.h"

namespace sdk
{

static constexpr float MonitorStartAlpha = 0.72f, MonitorStayTime = 5;

AdStatusMonitorView::AdStatusMonitorView()
{
    node.alpha = MonitorStartAlpha;
    AdStatus::Instance().MonitorInfo.Connect(
        this, [text = Child("txt_info")](const std::string& info) { text->text = info; });

    const Ref<DragManipulator> drag = node.Add<DragManipulator>();
    drag->dragStarted.Connect(this, [this] {
        _fading = {};
        node.alpha = 1;
    });
    node.released.Connect(
        this, [this] { _fading = After(MonitorStayTime, [this] { node.alpha = MonitorStartAlpha; }); });
    drag->tapped.Connect(this, [this] { OnClick(); });
}

} // namespace sdk
