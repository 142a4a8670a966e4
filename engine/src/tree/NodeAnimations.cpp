/*
 * Animates a node's position, scale, rotation and opacity as Tasks, and passes the address of the
 * animated member on to Tween, which runs and stops animations by node and member.
 */
#include "engine/tree/Node.h"
#include "tasks/Tween.h"

namespace engine
{

Task Node::MoveTo(Vec2 to, float seconds, Ease ease)
{
    return AnimateMember(&Node::position, to, seconds, std::move(ease));
}

Task Node::ScaleTo(float to, float seconds, Ease ease)
{
    return AnimateMember(&Node::scale, to, seconds, std::move(ease));
}

Task Node::RotateTo(float degrees, float seconds, Ease ease)
{
    return AnimateMember(&Node::rotation, degrees, seconds, std::move(ease));
}

Task Node::FadeTo(float to, float seconds, Ease ease)
{
    return AnimateMember(&Node::alpha, to, seconds, std::move(ease));
}

Task Node::MoveAlong(std::vector<Vec2> world, float seconds, Ease ease)
{
    // A running animation of position has to end first, or both would write to it.
    StopAnimationOf(&position);
    // Holds the points itself, as the caller's vector may be gone by the next step. Each step sets
    // a world position, so the path stays put even if a parent moves.
    auto step = [this, world = std::move(world)](float part) {
        SetWorldPosition(PointOnSpline(world, part));
    };
    return StartTween(&position, seconds, std::move(step), std::move(ease));
}

void Node::StopAnimationOf(const void* member)
{
    Tween::StopMember(*this, member);
}

Task Node::StartTween(const void* member, float seconds, std::function<void(float)> step, Ease ease)
{
    return Tween::Run(*this, member, seconds, std::move(step), std::move(ease));
}

} // namespace engine
