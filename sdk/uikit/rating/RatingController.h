#pragma once

#include "sdk/uikit/UsingEngine.h"

namespace sdk
{

// Texts (or translation keys) and sprites to use instead of those in the rating popup's template.
struct RatingSpec
{
    std::string TitleText, TapText;                  // above and below the stars
    std::string LowStarTitleText, LowStarInfoText;   // for one to three stars
    std::string HighStarTitleText, HighStarInfoText; // for four
    std::string PlaceholderText, SubmitText;
    std::string ThanksTitleText, ThanksInfoText, OkText;

    std::string IconStarOn, IconStarOff, IconThumb, IconHeart, IconClose;
    std::string ImgPanelBg, ImgPanelContentBg; // the panel, and the field for a comment
    std::string IconButtonSubmit, IconButtonOk;
};

// The player's rating. `star` is 0 if the player closed the popup without one.
struct RatingResult
{
    int star = 0;
    std::string msg; // the player's comment; not asked for after five stars
};

// Rating popup: asks for one to five stars, then for a comment if there are fewer than five, and says
// thanks. What happens with the rating is up to the caller.
class RatingController : public Component
{
public:
    static Ref<RatingController> Show(Ref<Node> container, const RatingSpec& spec = {});
    RatingController();

    // Slides the popup in, waits until the player closes it, slides it out, and returns the rating.
    static Future<RatingResult> ShowAsync(Ref<Node> container, RatingSpec spec = {});

    Signal<int, std::string> rated; // stars and comment; not raised if the player only closes it
    Signal<> closed;                // by the player; the caller of Show must destroy the popup

private:
    static constexpr float ResizeSeconds = 0.15f;

    void Apply(const RatingSpec& spec);
    void SelectStars(int stars);
    void ShowThanks(const std::string& comment);
    void Close();
    void ShowPanel(Ref<Node> panel);
    void ResizeToPanel(float seconds);
    void OnFrame(float) override { ResizeToPanel(ResizeSeconds); }
    void OnResize() override { ResizeToPanel(0); }

    const Ref<Node> _rating = Child("node_rating"), _feedback = Child("node_low_star");
    const Ref<Node> _thanks = Child("node_thanks");
    Ref<Node> _panel = _rating;
    float _height = 0;
    int _stars = 0;
    Task _thanksDelay; // runs until five stars count
};

} // namespace sdk
