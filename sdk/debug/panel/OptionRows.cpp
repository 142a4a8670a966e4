#include "sdk/debug/panel/OptionRows.h"

#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "engine/values/Texts.h"
#include "sdk/core/log/Log.h"
#include <algorithm>
#include <cmath>
#include <utility>

namespace sdk
{

static const std::string Folder = "Resources/ui/";

static void SetStyle(const Ref<Node>& text, const VLabelStyle& style)
{
    engine::Font& font = text->font;
    font.size = style.FontSize.value_or(font.size);
    font.bold = style.IsBold.value_or(font.bold);
    font.color = style.Color.value_or(font.color);
    font.align = style.Alignment.value_or(font.align);
}

// Truncates the node's text, which may be long, so that it fits on one line.
static void TruncateToLine(Node& node)
{
    constexpr float MinLetterWidth = 8; // width of an "i" in units
    std::ranges::replace(node.text, '\n', ' ');
    const std::string whole = node.text;
    const float room = node.Area().Size().x;
    for (float letters = room / MinLetterWidth; letters >= 1;
         letters = std::floor(letters * room / node.TextSize().x))
    {
        node.text = engine::Truncate(whole, size_t(letters));
        if (node.TextSize().x <= room)
            return;
    }
}

// ---------------------------------------------------------------- controls of a row

namespace
{
// Creates the node of a control; a visitor for OptionItemData.
struct ControlFactory
{
    const Ref<Node>& row;
    const float buttonWidth; // minimum

    Ref<Node> Add(const char* kind, const std::string& name) const
    {
        Ref<Node> node = row->AddTemplate(Folder + kind);
        node->name = name;
        return node;
    }

    Ref<Node> AddButton(const std::string& name, const std::string& label,
                        const std::function<void()>& onClicked) const
    {
        Ref<Node> button = Add("debug_button", name);
        button->text = label;
        button->SetWidth(std::max(buttonWidth, button->TextSize().x + 60));
        if (onClicked)
            AddButtonListener(button, button, onClicked);
        return button;
    }

    void operator()(const OptionButtonData& item) const
    {
        AddButton(item.Name, item.Label.empty() ? item.Name : item.Label, item.OnClicked);
    }

    void operator()(const OptionLabelData& item) const
    {
        Add("debug_label", item.Name)->text = item.Content ? item.Content() : "";
    }

    void operator()(const OptionInputData& item) const
    {
        Ref<engine::TextField> field = Add("debug_input", item.Name)->Child<engine::TextField>("text");
        if (item.Content)
        {
            field->node.text = *item.Content;
            field->typed.Connect(field, [field, content = item.Content] { *content = field->node.text; });
        }
        if (item.OnInputSubmit)
            field->submitted.Connect(field,
                                     [field, submit = item.OnInputSubmit] { submit(field->node.text); });
    }

    void operator()(const OptionToggleData& item) const
    {
        Ref<engine::Toggle> toggle = Add("debug_toggle", item.Name)->Get<engine::Toggle>();
        toggle->SetWithoutNotify(item.Getter && item.Getter());
        if (item.Setter)
            toggle->changed.Connect(toggle, item.Setter);
    }

    void operator()(const OptionIconData& item) const
    {
        Ref<Node> icon = Add("debug_icon", item.Name);
        if (!item.IconSprite.empty())
            icon->sprite = item.IconSprite;
        if (item.OnClicked)
            AddButtonListener(icon, icon, item.OnClicked);
    }
};
} // namespace

// ---------------------------------------------------------------- rows

static void Fill(const Ref<Node>& row, const OptionModel& model, float buttonWidth)
{
    const ControlFactory add{row, buttonWidth};
    const std::string content = model.ContentDel ? model.ContentDel() : "";
    if (model.SelfClickHandler)
    {
        row->Child("texts")->Hide();
        add.AddButton("btn_self_click", content, model.SelfClickHandler)->grow = 1;
        return;
    }
    const std::string details = model.DetailsDel ? model.DetailsDel() : "";
    for (const auto& [name, text, style] : {std::tuple("title", model.OptName, model.TitleStyle),
                                            std::tuple("content", content, model.ContentStyle),
                                            std::tuple("details", details, model.DetailsStyle)})
    {
        Ref<Node> node = row->Child(name);
        node->text = text;
        node->Show(!text.empty());
        SetStyle(node, style);
    }
    if (content.empty())
        row->Child("title")->grow = 1;
    for (const OptionItemData& item : model.Items)
        std::visit(add, item);
    if (model.DetailsIconClickHandler)
        add(OptionIconData{model.DetailsIconSprite, model.DetailsIconClickHandler});
    row->LayOutNow();
    TruncateToLine(*row->Child("details"));
}

static std::string StripTags(std::string text)
{
    size_t tag = 0, end = 0;
    while ((tag = text.find('<', tag)) != text.npos && (end = text.find('>', tag)) != text.npos)
        text.erase(tag, end - tag + 1);
    return text;
}

void OptionRows::Show(Models rows)
{
    offset = 0;
    Refresh(std::move(rows));
}

void OptionRows::Refresh(Models rows)
{
    _newRows = std::move(rows);
}

void OptionRows::ShowLines(const std::deque<std::string>& lines)
{
    const bool wasAtEnd = offset >= _end;
    Models rows;
    for (const std::string& line : lines)
        rows.push_back(
            std::make_shared<OptionModel>(OptionModel{.OptName = line, .TitleStyle = {.FontSize = 28}}));
    LayOut(rows);
    _end = MaxOffset();
    if (wasAtEnd)
        JumpTo(_end);
    OnFrame(0);
}

// Keeps the last line in view when the size changes, as it does once the safe area is known.
void OptionRows::OnResize()
{
    if (_end > 0 && offset >= _end)
        JumpTo(_end = MaxOffset());
}

// Calls functions of the app, which may throw, for one row.
static void Guard(const OptionModel& row, const std::function<void()>& action)
{
    Log::Guard(action, "DebugPanel", "The row \"" + row.OptName + "\" failed");
}

void OptionRows::LayOut(const Models& rows)
{
    constexpr float Line = 120, Details = 70;
    for (const Row& row : std::exchange(_rows, {}))
        if (row.node)
            row.node->Destroy();
    float top = 0;
    for (const auto& model : rows)
    {
        float height = Line;
        Guard(*model, [&] {
            if (!model->SelfClickHandler && model->DetailsDel && !model->DetailsDel().empty())
                height += Details;
        });
        _rows.push_back({model, top, height});
        top += height;
    }
    _content->SetHeight(top);
    JumpTo(offset); // clamps it if there are fewer rows now
}

void OptionRows::OnFrame(float seconds)
{
    if (const auto rows = std::exchange(_newRows, {}))
        LayOut(*rows);
    Scroll::OnFrame(seconds);
    const float end = offset + node.Area().Size().y;
    for (size_t i = 0; i < _rows.size(); ++i)
    {
        Row& row = _rows[i];
        const bool isVisible = row.top < end && row.top + row.height > offset;
        if (isVisible && !row.node)
            row.node = MakeNode(row, i % 2);
        else if (!isVisible && row.node)
            std::exchange(row.node, {})->Destroy();
    }
}

Ref<Node> OptionRows::MakeNode(const Row& row, bool isOdd) const
{
    constexpr float Odd = 0.036f;
    Ref<Node> made = _content->AddTemplate(Folder + "debug_row");
    made->name = StripTags(row.model->OptName); // so that a test can tap "Device ID/btn_copy"
    made->position.y = -row.top;
    made->SetHeight(row.height);
    if (isOdd)
        made->color.a = Odd;
    Guard(*row.model, [&] { Fill(made, *row.model, _buttonWidth); });
    return made;
}

} // namespace sdk
