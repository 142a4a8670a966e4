#include "Engine.h"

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
Task Node::TurnTo(float to, float seconds, Ease ease)
{
    return Change(&Node::rotation, to, seconds, std::move(ease));
}
Task Node::FadeTo(float to, float seconds, Ease ease)
{
    return Change(&Node::alpha, to, seconds, std::move(ease));
}
Task Node::MoveAlong(std::vector<Vec2> world, float seconds, Ease ease)
{
    return ChangeMember(
        &position, seconds, [=, this](float part) { SetWorldPosition(OnCurve(world, part)); },
        std::move(ease));
}
Task Node::ChangeMember(const void* member, float seconds, std::function<void(float)> step, Ease ease)
{
    return Engine::Animate(*this, member, seconds, std::move(step), std::move(ease));
}

} // namespace engine
