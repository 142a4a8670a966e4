/*
 * Runs the rating popup from sliding in to its destruction. Taps on either row of stars go to
 * SelectStars, which leads to the feedback panel or, after a delay, straight to ShowThanks; the
 * submit button leads there too. ShowThanks publishes the rating through the signal and the
 * future, while Close only starts the slide out. Once _isClosing is set, no more ratings are
 * accepted. The height isn't set where panels change: ResizeToPanel picks it up on the next frame.
 */
#include "sdk/uikit/rating/RatingController.h"

#include "engine/host/Device.h"
#include "engine/values/Format.h"
#include "sdk/core/log/Log.h"
#include "sdk/uikit/rating/UIRatingStars.h"
#include "sdk/uikit/widgets/Contents.h"
#include <algorithm>

namespace sdk
{

// How far the popup slides. It also fades, as its upper half is still on the screen there.
static Vec2 HalfScreen()
{
    return {0, engine::ThisDevice().CanvasSize().y / 2};
}

Ref<RatingController> RatingController::Show(Ref<Node> container, const RatingSpec& spec)
{
    auto open = [&](RatingController& popup) {
        popup.Apply(spec);
        popup.SlideIn();
    };
    return KivoAssetManager::GetComponent<RatingController>("rating/kivo_rating", container, open);
}

Future<RatingResult> RatingController::ShowAsync(Ref<Node> container, RatingSpec spec)
{
    Ref<RatingController> popup = Show(container, spec);
    // Without a popup the caller gets 0 stars, the same as when the player closes it unrated.
    if (!popup)
        co_return RatingResult();
    // Only this variant connects the back key; after a plain Show it is left to the caller.
    popup->node.backKey.Connect(popup, &RatingController::Close);
    co_return co_await popup->_answer;
}

RatingController::RatingController()
{
    // Members with initializers are set before this body runs, so the panels have already been
    // looked up here.
    for (Ref<Node> panel : {_rating, _feedback})
        panel->Child<UIRatingStars>("stars")->OnValueChanged.Connect(this, &RatingController::SelectStars);
    AddButtonListener(Child("btn_submit"), this, [this] { ShowThanks(Child("input_msg")->text); });
    for (const char* button : {"btn_close", "btn_ok"})
        AddButtonListener(Child(button), this, &RatingController::Close);
}

Task RatingController::SlideIn()
{
    const Vec2 place = node.position;
    node.position -= HalfScreen();
    node.alpha = 0;
    // Not awaited, so the fade runs along with the first move. The popup overshoots its place by
    // 30 units, then settles back.
    node.FadeTo(1, 0.25f);
    co_await node.MoveTo(place + Vec2{0, 30}, 0.25f, engine::OutSine);
    co_await node.MoveTo(place, 0.25f);
}

Task RatingController::SlideOut()
{
    node.FadeTo(0, 0.3f, engine::InSine);
    co_await node.MoveTo(node.position - HalfScreen(), 0.3f, engine::InSine);
    // Raised before Destroy, so that listeners are still called while the popup exists.
    closed();
    node.Destroy();
}

void RatingController::Apply(const RatingSpec& spec)
{
    auto setText = [this](const char* label, const std::string& text) {
        // An empty text keeps the template's.
        if (!text.empty())
            ShowText(Child(label), text);
    };
    setText("node_rating/txt_title", spec.TitleText);
    setText("low_star/txt_title", spec.LowStarTitleText);
    setText("low_star/txt_info", spec.LowStarInfoText);
    setText("high_star/txt_title", spec.HighStarTitleText);
    setText("high_star/txt_info", spec.HighStarInfoText);
    setText("input_msg/hint", spec.PlaceholderText);
    setText("btn_submit/txt_action", spec.SubmitText);
    setText("node_thanks/texts/txt_title", spec.ThanksTitleText);
    setText("node_thanks/texts/txt_info", spec.ThanksInfoText);
    setText("btn_ok/txt_action", spec.OkText);
    // U+FE0E asks for an outline glyph: those of color fonts would lose their colors.
    Child("low_star/txt_title")->text += " \U0001F622\uFE0E";  // crying face
    // Has to follow setText, which would replace the face along with the title. Applying a spec
    // twice would append a second one.
    Child("high_star/txt_title")->text += " \U0001F600\uFE0E"; // grinning face

    const std::pair<const char*, std::string> sprites[]{{"on", spec.IconStarOn},
                                                        {"off", spec.IconStarOff},
                                                        {"img_thumb", spec.IconThumb},
                                                        {"img_heart", spec.IconHeart},
                                                        {"btn_close", spec.IconClose},
                                                        {"input_box", spec.ImgPanelContentBg},
                                                        {"btn_submit", spec.IconButtonSubmit},
                                                        {"btn_ok", spec.IconButtonOk}};
    for (const auto& [name, sprite] : sprites)
        for (const Ref<Node>& image : node.FindAll(name))
            SetIconToImage(sprite, image);
    SetIconToImage(spec.ImgPanelBg, node);
}

// Five stars count after half a second, so the player can still change them or close the popup.
void RatingController::SelectStars(int stars)
{
    // While closing, _stars keeps its value. Tapping the same star again is ignored, so a second
    // tap on five doesn't restart the delay.
    if (_isClosing || std::exchange(_stars, stars) == stars)
        return;
    Log::I(engine::Format("<color=#8ff00>--- get star: {0} </color>", stars));
    // Keeps the rows of both panels alike. SetValue doesn't raise OnValueChanged, so this can't
    // call back into here.
    for (const Ref<UIRatingStars>& row : node.GetAll<UIRatingStars>())
        row->SetValue(stars);
    // Drops a pending thanks: going from five stars to four within half a second opens the
    // feedback panel instead.
    _thanksDelay = {};
    if (stars == 5)
        return void(_thanksDelay = After(0.5f, [this] { ShowThanks(""); }));
    _feedback->Child("low_star")->Show(stars <= 3);
    _feedback->Child("high_star")->Show(stars > 3);
    ShowPanel(_feedback);
}

void RatingController::ShowThanks(const std::string& comment)
{
    if (_isClosing)
        return;
    // The player may submit a comment during the delay for five stars; without this, the rating
    // would be raised a second time.
    _thanksDelay = {};
    ShowPanel(_thanks);
    rated(_stars, comment);
    _answer({_stars, comment});
}

void RatingController::Close()
{
    _thanksDelay = {};
    // The button and the back key can both arrive here, but the slide out must start only once. A
    // player who closes during the delay for five stars has given no rating, and OnDestroy then
    // answers with 0 stars.
    if (!std::exchange(_isClosing, true))
        SlideOut();
}

void RatingController::ShowPanel(Ref<Node> panel)
{
    if (panel == _panel)
        return;
    _panel->Hide();
    _panel = panel;
    _panel->Show();
    // ResizeToPanel reads this height.
    _panel->LayOutNow(); // for its height
    if (panel == _thanks)
    {
        _thanks->alpha = 0;
        _thanks->FadeTo(1, 0.3f);
    }
}

// The popup's height follows the visible panel, around its center. On low screens, such as those of phones in
// landscape, it is scaled down.
void RatingController::ResizeToPanel(float seconds)
{
    constexpr float Margins = 160;
    const float height = _panel->Area().Size().y;
    // Runs on every frame, so an animation starts only when the height has changed; otherwise each
    // frame would start another.
    if (std::exchange(_height, height) != height)
        node.AnimateMember(&Node::size, {node.size.x, height}, seconds);
    // A popup 1150 units high on a canvas of 1080 gets (1080 - 160) / 1150 = 0.8. It is never
    // enlarged.
    node.scale = std::min(1.f, (engine::ThisDevice().CanvasSize().y - Margins) / node.Area().Size().y);
}

} // namespace sdk
