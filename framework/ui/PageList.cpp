/*
 * Runs once per frame: after the list has scrolled, it matches the dots to the page count and the
 * current index, then reports the end of a scroll.
 */
#include "framework/ui/PageList.h"

namespace game
{

PageList::PageList()
{
    _sideways = true;
    _snap = Snap::Pages;
    if (_dotTemplate)
        _dotTemplate->Hide();
}

void PageList::OnFrame(float seconds)
{
    List::OnFrame(seconds);
    if (_dotsRoot)
        ResetDots();
    // exchange returns the state of the previous frame, so the signal is raised just in the frame
    // where movement ends.
    if (!std::exchange(_isAtRest, IsAtRest()) && _isAtRest)
        onSnapFinish(Index());
}

void PageList::ResetDots()
{
    while (int(_dots.size()) > Count())
    {
        _dots.back()->Destroy();
        _dots.pop_back();
    }
    while (int(_dots.size()) < Count())
        _dots.push_back(CreateOneDot(int(_dots.size())));
    for (int i = 0; i < Count(); ++i)
    {
        _dots[i]->Child("DotNormal")->Show(i != Index());
        _dots[i]->Child("DotSelect")->Show(i == Index());
    }
}

Ref<Node> PageList::CreateOneDot(int index)
{
    Ref<Node> dot = _dotTemplate->Copy();
    dot->name = "dot" + std::to_string(index);
    dot->Show();
    // Dots are removed from the end, so the captured index stays right.
    if (_isClickEvent)
        dot->clicked.Connect(this, [this, index] { SmoothScrollToIndex(index); });
    return dot;
}

} // namespace game
