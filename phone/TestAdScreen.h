#pragma once

#include "engine/core/Component.h"
#include "phone/TestAds.h"

namespace phone
{

// Draws them over the game, so that nobody takes one for a real one. While a film runs the game stands still,
// as behind any other application.
class TestAdScreen : public TestAds::Screen, public engine::Service
{
public:
    engine::Task Play(TestAds::Ad film, std::function<void()> reward, std::function<void()> click) override;
    void ShowBanner(bool isShown, std::function<void()> click) override;

private:
    void FitBanner();

    engine::Ref<engine::Node> _banner;
};

} // namespace phone
