#pragma once

#include "engine/ui/List.h"
#include "framework/core/Names.h"

namespace game
{

// Pages side by side, each as wide as the list: a swipe turns one.
//
// When it has a child "dots", that shows a dot for each page. A dot is a copy of the first child there, whose
// "DotSelect" is seen on the dot of the page that shows, and its "DotNormal" on all others.
class PageList : public List
{
public:
    PageList();

    Signal<int> onSnapFinish; // the page that has come to rest

private:
    void OnFrame(float seconds) override;
    void ResetDots();
    Ref<Node> CreateOneDot(int index);

    const Ref<Node> _dotsRoot = FindChild("dots");
    const Ref<Node> _dotTemplate = _dotsRoot ? _dotsRoot->Children().at(0) : nullptr;
    const bool _isClickEvent = Setting("isClickEvent", false); // a tap on a dot turns to its page

    std::vector<Ref<Node>> _dots;
    bool _rests = true;
};

} // namespace game
