#pragma once

#include "engine/tasks/Future.h"
#include "framework/core/Singleton.h"

namespace game
{

// Decides when RatingView asks for a rating, and handles the answer: 5 stars lead to the store's review
// dialog, fewer to a mail to support. After 5 stars, RatingView isn't opened again.
class RatingManager : public Singleton<RatingManager>
{
public:
    RatingManager();

    bool ShowRating();  // opens RatingView when it is time to; false: it isn't
    bool ForceRating(); // debug action; false: the store's dialog was already shown

    void ProcessResult(int stars, const std::string& message); // the player's answer

private:
    bool CheckCanShowRating() const;
    bool IsFinished() const;
    void Open();
    Task ShowInAppRating(float delay);

    Task _inAppRating;
};

} // namespace game
