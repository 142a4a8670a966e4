/*
 * Changes a node's position, scale, rotation or opacity over time, each as a Task. The member
 * doubles as a key: a change is run and stopped by node and member address.
 */
#include "engine/core/Node.h"
#include "tasks/Change.h"

namespace engine
{

Task Node::MoveTo(Vec2 to, float seconds, Ease ease)
{
    return Change(&Node::position, to, seconds, std::move(ease));
}

Task Node::ScaleTo(float to, float seconds, Ease ease)
{
    return Change(&Node::scale, to, seconds, std::move(ease));
}

Task Node::RotateTo(float degrees, float seconds, Ease ease)
{
    return Change(&Node::rotation, degrees, seconds, std::move(ease));
}

Task Node::FadeTo(float to, float seconds, Ease ease)
{
    return Change(&Node::alpha, to, seconds, std::move(ease));
}

Task Node::MoveAlong(std::vector<Vec2> world, float seconds, Ease ease)
{
    // An earlier change of position ends first, so that two don't write the same member.
    StopChangeOf(&position);
    // The step owns the points and doesn't depend on the caller's vector.
    auto step = [this, world = std::move(world)](float part) {
        SetWorldPosition(PointOnSpline(world, part));
    };
    return RunChange(&position, seconds, std::move(step), std::move(ease));
}

void Node::StopChangeOf(const void* member)
{
    engine::Change::StopOn(*this, member);
}

Task Node::RunChange(const void* member, float seconds, std::function<void(float)> step, Ease ease)
{
    return engine::Change::Run(*this, member, seconds, std::move(step), std::move(ease));
}

} // namespace engine
