#pragma once

#include "framework/core/Names.h"

namespace game
{

// Shows in the upper left corner how many frames a second has. For development.
class FPS : public Component
{
public:
    FPS();

private:
    void OnStart() override;
    void OnFrame(float) override;
    void Write();

    Ref<Node> _label = node.Add("FPS");
    double _updateInterval = Setting("updateInterval", 0.5); // real seconds
    double _lastInterval = 0;
    int _frames = 0;
    double _fps = 0;
};

} // namespace game
