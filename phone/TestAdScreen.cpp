#include "phone/TestAdScreen.h"

#include "engine/host/Device.h"
#include "engine/tasks/Clock.h"
#include "engine/tasks/Finally.h"
#include "engine/tree/Scene.h"
#include "engine/values/Format.h"
#include "sdk/core/ads/AdTypes.h"
#include <algorithm>
#include <cmath>

namespace phone
{

using namespace engine;

// ---------------------------------------------------------------- full-screen ads

namespace
{
// A full-screen ad: a countdown, then a close button. Keeps the game paused until it is closed, even if the
// window was minimized and restored meanwhile.
class FullScreenAdView : public Component
{
public:
    FullScreenAdView();

    void Start(float seconds); // the countdown
    Signal<> watched, closed;

private:
    void OnFrame(float) override;
    void ShowRemaining(float seconds);
    void ShowRing(float part);
    Task End();

    const Ref<Node> _ring = Child("obj_ring"), _cross = Child("btn_ad_close"), _reward = Child("txt_reward");
    const std::string _rewardFormat = _reward->text; // "Reward in {0} s"
    const double _startTime = Clock::Real();
    float _duration = 0; // seconds
    bool _isWatched = false;
};

FullScreenAdView::FullScreenAdView()
{
    const Edges safeArea = ThisDevice().safeArea;
    Ref<Node> page = Child("obj_page");
    Edges margins = page->Margins();
    margins.top = safeArea.top * ThisDevice().UnitsPerPixel();
    margins.bottom = safeArea.bottom * ThisDevice().UnitsPerPixel();
    page->SetMargins(margins);
    _cross->clicked.Connect(this, [this] { closed(); });
    node.backKey.Connect(this, [this] {
        if (_isWatched)
            closed();
    });
}

void FullScreenAdView::Start(float seconds)
{
    _duration = seconds;
    ShowRemaining(seconds);
}

// Measures real time, as game time is paused.
void FullScreenAdView::OnFrame(float)
{
    ThisDevice().paused.SetIfDifferent(true);
    if (_isWatched)
        return;
    const float left = _duration - float(Clock::Real() - _startTime);
    if (left > 0)
        ShowRemaining(left);
    else
        End();
}

void FullScreenAdView::ShowRemaining(float seconds)
{
    const std::string rounded = ToText(int(std::ceil(seconds)));
    _ring->text = rounded;
    _reward->text = Format(_rewardFormat, rounded);
    ShowRing(seconds / _duration);
}

// Draws the remaining part (0 to 1) of the countdown ring, clockwise from the top. Each half of the ring is
// an arc that rotates behind its own clip rectangle.
void FullScreenAdView::ShowRing(float part)
{
    Child("obj_right/img_arc")->rotation = std::max(0.5f - part, 0.f) * 360;
    Child("obj_left/img_arc")->rotation = 180 + std::min(1 - part, 0.5f) * 360;
}

// Raises `watched` first, so the reward is granted before the player sees that it was earned.
Task FullScreenAdView::End()
{
    _isWatched = true;
    watched();
    co_await RealSeconds(0.1f);
    _ring->Hide();
    _cross->Show();
    _reward->text = Child("txt_earned")->text;
}
} // namespace

Task TestAdScreen::Play(TestAds::Ad ad, std::function<void()> reward, std::function<void()> click)
{
    const bool isRewarded = ad.format == "Rewarded";
    Ref<Node> node = Scene::Root().AddTemplate("Resources/ads/full_screen_ad");
    Finally cleanUp([node] {
        if (node)
            node->Destroy();
        ThisDevice().paused.Set(false);
    });
    node->Child("txt_name")->text = ad.format + " · " + ad.placement;
    node->Child("txt_reward")->Show(isRewarded);
    node->Child("img_play")->clicked.Connect(node, click);
    Ref<FullScreenAdView> view = node->Add<FullScreenAdView>();
    view->Start(isRewarded ? 30 : 5);
    co_await view->watched;
    if (isRewarded)
        reward();
    co_await view->closed;
}

// ---------------------------------------------------------------- banner

void TestAdScreen::ShowBanner(bool isShown, std::function<void()> click)
{
    if (_banner)
        _banner->Destroy();
    if (!isShown)
        return;
    _banner = Scene::Root().AddTemplate("Resources/ads/banner");
    Ref<Node> size = _banner->Child("txt_size");
    size->text = Format(size->text, Format("{0} × {1}", sdk::BannerWidth, sdk::BannerHeight));
    _banner->Child("obj_plate")->clicked.Connect(_banner, click);
    ThisDevice().resized.Connect(_banner, [this] { FitBanner(); });
    FitBanner();
}

// Scales the banner to its height in dp, above the system's navigation bar.
void TestAdScreen::FitBanner()
{
    const Device& device = ThisDevice();
    const float height = sdk::BannerHeight * device.dpi / 160 * device.UnitsPerPixel();
    Ref<Node> plate = _banner->Child("obj_plate");
    plate->scale = height / plate->size.y;
    _banner->size.y = height + device.safeArea.bottom * device.UnitsPerPixel();
}

} // namespace phone
