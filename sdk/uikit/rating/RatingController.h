#pragma once

#include "sdk/uikit/Names.h"

namespace sdk
{

// What the popup says and shows instead of what its template has: texts or their keys, and sprites.
struct RatingSpec
{
    std::string TitleText;
    std::string LowStarTitleText, LowStarInfoText;   // for one to three stars
    std::string HighStarTitleText, HighStarInfoText; // for four
    std::string PlaceholderText, SubmitText;
    std::string ThanksTitleText, ThanksInfoText, OkText;

    std::string IconStarOn, IconStarOff, IconThumb, IconHeart, IconClose;
    std::string ImgPanelBg, ImgPanelContentBg; // the card, and the field for a comment
    std::string IconButtonSubmit, IconButtonOk;
};

// Without a star: the player has closed it.
struct RatingResult
{
    int star = 0;
    std::string msg; // what the player wrote; nobody asks for it after five stars
};

// Asks the player for stars, for a comment when they are fewer than five, and thanks. What becomes of the
// answer is up to who listens.
class RatingController : public Component
{
public:
    static Ref<RatingController> Show(Ref<Node> container, const RatingSpec& look = {});
    RatingController();

    // The same in one call, `RatingBuilder`: gives the answer once the player has closed it, and takes it
    // away.
    static Later<RatingResult> ShowAsync(Ref<Node> container, RatingSpec look = {});

    Signal<int, std::string> rated; // stars and comment; never when the player only closes it
    Signal<> closed;                // by the player; whoever has opened it takes it away

private:
    void Apply(const RatingSpec& look);
    void Choose(int stars);
    void Thank(const std::string& comment);
    void ShowPanel(Ref<Node> panel);
    void FollowPanel(float seconds);
    void OnFrame(float) override { FollowPanel(0.15f); }
    void OnResize() override { FollowPanel(0); }

    const Ref<Node> _rating = Child("node_rating"), _feedback = Child("node_low_star");
    const Ref<Node> _thanks = Child("node_thanks");
    Ref<Node> _panel = _rating;
    float _height = 0;
    int _stars = 0;
    Task _thanking;
};

} // namespace sdk
