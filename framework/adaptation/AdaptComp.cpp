#include "framework/adaptation/AdaptComp.h"

namespace game
{

void AdaptComp::Adapt(float top, float bottom, float left, float right)
{
    Edges margins = node.Margins();
    if (_type == AdaptType::Up || _type == AdaptType::All)
    {
        margins.top = top;
        margins.right = 0;
    }
    if (_type == AdaptType::Down || _type == AdaptType::All)
    {
        margins.bottom = bottom;
        margins.left = 0;
    }
    if (_adaptPad)
    {
        margins.left = left;
        margins.right = right;
    }
    node.SetMargins(margins);
}

} // namespace game
