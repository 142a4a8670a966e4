/*
 * Plays the scale animations of "root" and keeps the latest one in _playing; without a "root" they
 * are empty tasks.
 */
#include "framework/ui/UIAnimationBase.h"

namespace game
{

void UIAnimationBase::OnStart()
{
    _started = true;
    PlayEnterAnimation();
}

void UIAnimationBase::OnShow()
{
    // Before the start this does nothing, as OnStart plays the first animation itself.
    if (_started)
        PlayEnterAnimation();
}

Task UIAnimationBase::PlayEnterAnimation()
{
    return _playing = _root ? Bounce() : Task();
}

Task UIAnimationBase::PlayExitAnimation()
{
    return _playing = _root ? Shrink() : Task();
}

Task UIAnimationBase::Bounce()
{
    _root->FinishTasks();
    // An interrupted Shrink may have left a smaller scale.
    _root->scale = 1;
    co_await _root->ScaleTo(1.01f, 0.06f);
    co_await _root->ScaleTo(0.98f, 0.08f);
    co_await _root->ScaleTo(1, 0.04f);
}

Task UIAnimationBase::Shrink()
{
    _root->FinishTasks();
    _root->scale = 1;
    co_await _root->ScaleTo(0.8f, 0.2f, InBack);
}

} // namespace game
