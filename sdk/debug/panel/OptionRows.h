#pragma once

#include "engine/ui/Scroll.h"
#include "sdk/debug/panel/OptionModel.h"
#include "sdk/uikit/Names.h"
#include <deque>

namespace sdk
{

// Shows rows below each other, and scrolls when there are more than fit. Only those in sight have nodes. Its
// template is ui/debug_rows; any screen may have one.
class OptionRows : public engine::Scroll
{
public:
    using Models = std::vector<std::shared_ptr<OptionModel>>;

    void Show(const Models& rows);    // from the top
    void Refresh(const Models& rows); // without scrolling back

    // Plain text, of which more comes at the end: that stays in sight, if it was.
    void ShowLines(const std::deque<std::string>& lines);

private:
    struct Row
    {
        std::shared_ptr<OptionModel> model;
        float top = 0, height = 0;
        Ref<Node> node = {}; // while it is in sight
    };
    void OnFrame(float seconds) override;
    void OnResize() override;
    Ref<Node> MakeNode(const Row& row, bool isOdd) const;

    std::vector<Row> _rows;
    float _end = 0;                                           // of the lines, when they were shown
    const float _buttonWidth = Setting("buttonWidth", 120.f); // at least
};

} // namespace sdk
