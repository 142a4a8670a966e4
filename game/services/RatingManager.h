#pragma once

#include "engine/core/Later.h"
#include "framework/core/Singleton.h"

namespace game
{

// Asks players what they think of the game, in RatingView: when they know it, and not too often. Whoever
// gives five stars is never asked again, except by the store.
class RatingManager : public Singleton<RatingManager>
{
public:
    bool ShowRating();  // when it is time; false: it isn't
    bool ForceRating(); // for developers; false: the store has asked already

    void ProcessResult(int stars, const std::string& message); // what the player says

private:
    bool CheckCanShowRating() const;
    bool IsFinished() const;
    void Open();
    Task ShowInAppRating(float delay);

    Task _inAppRating;
};

} // namespace game
