#pragma once

#include "sdk/uikit/UsingEngine.h"

namespace sdk
{

// Texts (or translation keys) and sprites to use instead of those in the rating popup's template.
struct RatingSpec
{
    std::string TitleText;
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
// thanks. The player closes it. What happens with the rating is up to the caller.
class RatingController : public Component
{
public:
    // Slides the popup in. For right-to-left languages, `container` needs a ReverseRoot, as screens have.
    static Ref<RatingController> Show(Ref<Node> container, const RatingSpec& spec = {});
    RatingController();

    // The same, and returns the rating as soon as the player has given it, while the popup still says thanks.
    static Future<RatingResult> ShowAsync(Ref<Node> container, RatingSpec spec = {});

    Signal<int, std::string> rated; // stars and comment; not raised if the player only closes it
    Signal<> closed;                // the popup has slid out and is destroyed after this

private:
    void Apply(const RatingSpec& spec);
    void SelectStars(int stars);
    void ShowThanks(const std::string& comment);
    void Close();
    void ShowPanel(Ref<Node> panel);
    void ResizeToPanel(float seconds);
    Task SlideIn();
    Task SlideOut();
    void OnFrame(float) override { ResizeToPanel(_panel == _thanks ? 0.15f : 0); }
    void OnResize() override { ResizeToPanel(0); }
    void OnDestroy() override { _answer({}); }

    const Ref<Node> _rating = Child("node_rating"), _feedback = Child("node_low_star");
    const Ref<Node> _thanks = Child("node_thanks");
    Ref<Node> _panel = _rating;
    float _height = 0;
    int _stars = 0;
    Task _thanksDelay; // runs until five stars count
    bool _isClosing = false;
    const Future<RatingResult> _answer;
};

} // namespace sdk
