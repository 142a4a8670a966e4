#pragma once

#include "engine/ui/List.h"
#include "framework/core/UsingEngine.h"

namespace game
{

// A horizontal list of pages, usually as wide as the list. A swipe scrolls to the start of the next page.
//
// The optional child "dots" is the page indicator, with a dot for each page. Dots are copies of its first
// child, whose child "DotSelect" is visible for the current page, and "DotNormal" for all others.
class PageList : public List
{
public:
    PageList();

    Signal<int> onSnapFinish; // index of the page where scrolling has ended

private:
    void OnFrame(float seconds) override;
    void ResetDots();
    Ref<Node> CreateOneDot(int index);

    const Ref<Node> _dotsRoot = FindChild("dots");
    const Ref<Node> _dotTemplate = _dotsRoot ? _dotsRoot->Children().at(0) : nullptr;
    const bool _isClickEvent = Setting("isClickEvent", false); // tapping a dot scrolls to its page

    std::vector<Ref<Node>> _dots;
    bool _isAtRest = true;
};

} // namespace game
