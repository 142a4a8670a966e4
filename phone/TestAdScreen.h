#pragma once

#include "engine/tree/Component.h"
#include "phone/TestAds.h"

namespace phone
{

// Draws test ads over the game, labeled as such. A full-screen ad pauses the game, as on a phone.
class TestAdScreen : public TestAds::Screen, public engine::Service
{
public:
    engine::Task Play(TestAds::Ad ad, std::function<void()> reward, std::function<void()> click) override;
    void ShowBanner(bool isShown, std::function<void()> click) override;

private:
    void FitBanner();

    engine::Ref<engine::Node> _banner;
};

} // namespace phone
