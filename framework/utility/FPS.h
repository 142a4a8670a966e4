#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Debug overlay that shows the frame rate in the upper left corner of the screen.
class FPS : public Component
{
public:
    FPS();

private:
    void OnStart() override;
    void OnFrame(float) override;
    void Write();

    Ref<Node> _label = node.Add("FPS");
    double _updateInterval = Setting("updateInterval", 0.5); // seconds of real time
    double _lastInterval = 0;
    int _frames = 0;
    double _fps = 0;
};

} // namespace game
