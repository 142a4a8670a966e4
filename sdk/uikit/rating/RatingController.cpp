#include "sdk/uikit/rating/RatingController.h"

#include "engine/core/Format.h"
#include "engine/host/Device.h"
#include "sdk/core/log/Log.h"
#include "sdk/uikit/rating/UIRatingStars.h"
#include "sdk/uikit/retained/Binding.h"
#include "sdk/uikit/widgets/Contents.h"

namespace sdk
{

Ref<RatingController> RatingController::Show(Ref<Node> container, const RatingSpec& look)
{
    auto popup = KivoAssetManager::GetComponent<RatingController>("rating/kivo_rating", container);
    if (popup)
        popup->Apply(look);
    return popup;
}

Future<RatingResult> RatingController::ShowAsync(Ref<Node> container, RatingSpec look)
{
    Ref<RatingController> popup = Show(container, look);
    if (!popup)
        co_return RatingResult();
    auto result = std::make_shared<RatingResult>();
    popup->rated.Connect(popup, [result](int stars, std::string comment) { *result = {stars, comment}; });
    SlideInFromBottom(popup->node, engine::ThisDevice().Canvas().y / 2, 0.3f);
    co_await popup->closed;
    if (popup)
        co_await popup->node.MoveTo({popup->node.position.x, -engine::ThisDevice().Canvas().y}, 0.3f,
                                    engine::InSine);
    if (popup)
        popup->node.Destroy();
    co_return *result;
}

RatingController::RatingController()
{
    for (Ref<Node> panel : {_rating, _feedback})
        panel->Child<UIRatingStars>("stars")->OnValueChanged.Connect(this, &RatingController::Choose);
    AddButtonListener(Child("btn_submit"), this, [this] { Thank(Child("input_msg")->text); });
    for (const char* button : {"btn_close", "btn_ok"})
        AddButtonListener(Child(button), this, &RatingController::Close);
}

void RatingController::Apply(const RatingSpec& look)
{
    auto say = [this](const char* label, const std::string& text) {
        if (!text.empty())
            ShowText(Child(label), text);
    };
    say("node_rating/txt_title", look.TitleText);
    say("low_star/txt_title", look.LowStarTitleText);
    say("low_star/txt_info", look.LowStarInfoText);
    say("high_star/txt_title", look.HighStarTitleText);
    say("high_star/txt_info", look.HighStarInfoText);
    say("input_msg/hint", look.PlaceholderText);
    say("btn_submit/label", look.SubmitText);
    say("node_thanks/texts/txt_title", look.ThanksTitleText);
    say("node_thanks/texts/txt_info", look.ThanksInfoText);
    say("btn_ok/label", look.OkText);

    const std::pair<const char*, std::string> pictures[]{{"on", look.IconStarOn},
                                                         {"off", look.IconStarOff},
                                                         {"img_thumb", look.IconThumb},
                                                         {"img_heart", look.IconHeart},
                                                         {"btn_close", look.IconClose},
                                                         {"input_box", look.ImgPanelContentBg},
                                                         {"btn_submit", look.IconButtonSubmit},
                                                         {"btn_ok", look.IconButtonOk}};
    for (const auto& [name, sprite] : pictures)
        for (const Ref<Node>& picture : node.FindAll(name))
            SetIconToImage(sprite, picture);
    SetIconToImage(look.ImgPanelBg, node);
}

// Five stars count after half a second, so the player can still change them or close the popup.
void RatingController::Choose(int stars)
{
    if (std::exchange(_stars, stars) == stars)
        return;
    Log::I(engine::Format("<color=#8ff00>--- get star: {0} </color>", stars));
    for (const Ref<UIRatingStars>& row : node.GetAll<UIRatingStars>())
        row->SetValue(stars);
    _thanking = {};
    if (stars == 5)
        return void(_thanking = After(0.5f, [this] { Thank(""); }));
    _feedback->Child("low_star")->Show(stars <= 3);
    _feedback->Child("high_star")->Show(stars > 3);
    ShowPanel(_feedback);
}

void RatingController::Thank(const std::string& comment)
{
    _thanking = {};
    ShowPanel(_thanks);
    rated(_stars, comment);
}

void RatingController::Close()
{
    _thanking = {};
    closed();
}

void RatingController::ShowPanel(Ref<Node> panel)
{
    if (panel == _panel)
        return;
    _panel->Hide();
    _panel = panel;
    _panel->Show();
    _panel->alpha = 0;
    _panel->FadeTo(1, 0.3f);
}

// The popup's height follows the visible panel, around its center.
void RatingController::ResizeToPanel(float seconds)
{
    const float height = _panel->Area().Size().y;
    if (std::exchange(_height, height) != height)
        node.Change(&Node::size, {node.size.x, height}, seconds);
}

} // namespace sdk
