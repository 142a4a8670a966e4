#include "sdk/uikit/rating/RatingController.h"

#include "engine/host/Device.h"
#include "engine/values/Format.h"
#include "sdk/core/log/Log.h"
#include "sdk/uikit/Binding.h"
#include "sdk/uikit/rating/UIRatingStars.h"
#include "sdk/uikit/widgets/Contents.h"

namespace sdk
{

Ref<RatingController> RatingController::Show(Ref<Node> container, const RatingSpec& spec)
{
    return KivoAssetManager::GetComponent<RatingController>(
        "rating/kivo_rating", container, [&](RatingController& popup) { popup.Apply(spec); });
}

Future<RatingResult> RatingController::ShowAsync(Ref<Node> container, RatingSpec spec)
{
    Ref<RatingController> popup = Show(container, spec);
    if (!popup)
        co_return RatingResult();
    auto result = std::make_shared<RatingResult>();
    popup->rated.Connect(popup, [result](int stars, std::string comment) { *result = {stars, comment}; });
    SlideInFromBottom(popup->node, engine::ThisDevice().CanvasSize().y / 2, 0.3f);
    co_await popup->closed;
    if (popup)
        co_await popup->node.MoveTo({popup->node.position.x, -engine::ThisDevice().CanvasSize().y}, 0.3f,
                                    engine::InSine);
    if (popup)
        popup->node.Destroy();
    co_return *result;
}

RatingController::RatingController()
{
    for (Ref<Node> panel : {_rating, _feedback})
        panel->Child<UIRatingStars>("stars")->OnValueChanged.Connect(this, &RatingController::SelectStars);
    AddButtonListener(Child("btn_submit"), this, [this] { ShowThanks(Child("input_msg")->text); });
    for (const char* button : {"btn_close", "btn_ok"})
        AddButtonListener(Child(button), this, &RatingController::Close);
}

void RatingController::Apply(const RatingSpec& spec)
{
    auto setText = [this](const char* label, const std::string& text) {
        if (!text.empty())
            ShowText(Child(label), text);
    };
    setText("node_rating/txt_title", spec.TitleText);
    setText("node_rating/txt_tap", spec.TapText);
    setText("low_star/txt_title", spec.LowStarTitleText);
    setText("low_star/txt_info", spec.LowStarInfoText);
    setText("high_star/txt_title", spec.HighStarTitleText);
    setText("high_star/txt_info", spec.HighStarInfoText);
    setText("input_msg/hint", spec.PlaceholderText);
    setText("btn_submit/label", spec.SubmitText);
    setText("node_thanks/texts/txt_title", spec.ThanksTitleText);
    setText("node_thanks/texts/txt_info", spec.ThanksInfoText);
    setText("btn_ok/label", spec.OkText);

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
    if (std::exchange(_stars, stars) == stars)
        return;
    Log::I(engine::Format("<color=#8ff00>--- get star: {0} </color>", stars));
    for (const Ref<UIRatingStars>& row : node.GetAll<UIRatingStars>())
        row->SetValue(stars);
    _thanksDelay = {};
    if (stars == 5)
        return void(_thanksDelay = After(0.5f, [this] { ShowThanks(""); }));
    _feedback->Child("low_star")->Show(stars <= 3);
    _feedback->Child("high_star")->Show(stars > 3);
    ShowPanel(_feedback);
}

void RatingController::ShowThanks(const std::string& comment)
{
    _thanksDelay = {};
    ShowPanel(_thanks);
    rated(_stars, comment);
}

void RatingController::Close()
{
    _thanksDelay = {};
    closed();
}

void RatingController::ShowPanel(Ref<Node> panel)
{
    if (panel == _panel)
        return;
    _panel->Hide();
    _panel = panel;
    _panel->Show();
    _panel->LayOutNow(); // for its height
    _panel->alpha = 0;
    After(ResizeSeconds, [panel] { panel->FadeTo(1, 0.2f); }); // when the popup is high enough for it
}

// The popup's height follows the visible panel, around its center.
void RatingController::ResizeToPanel(float seconds)
{
    const float height = _panel->Area().Size().y;
    if (std::exchange(_height, height) != height)
        node.AnimateMember(&Node::size, {node.size.x, height}, seconds);
}

} // namespace sdk
