/*
 * Turns the insets that SafeAreaSizer measures into margins of the node. Adapt handles top and
 * bottom according to the type, then passes the sides on to AdaptSides, which can also be called
 * alone.
 */
#include "framework/adaptation/AdaptComp.h"

namespace game
{

void AdaptComp::Adapt(float top, float bottom, float left, float right)
{
    node.FinishTasks(); // an animation would end at the old position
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
    node.SetMargins(margins);
    // AdaptSides reads the margins again, so they must be stored before this call.
    AdaptSides(left, right);
}

void AdaptComp::AdaptSides(float left, float right)
{
    if (!_adaptPad)
        return;
    Edges margins = node.Margins();
    margins.left = left;
    margins.right = right;
    node.SetMargins(margins);
}

} // namespace game
