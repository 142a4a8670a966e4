#pragma once

#include "engine/ui/Scroll.h"
#include "sdk/debug/panel/OptionModel.h"
#include "sdk/uikit/UsingEngine.h"
#include <deque>

namespace sdk
{

// A scrollable list of rows, of which only the visible ones have nodes. Any screen can use its template,
// ui/debug_rows.
class OptionRows : public engine::Scroll
{
public:
    using Models = std::vector<std::shared_ptr<OptionModel>>;

    // Both take effect in the next frame, so the functions of a row may call them.
    void Show(Models rows);    // scrolls to the top
    void Refresh(Models rows); // keeps the scroll position

    // Shows log lines, one per row. If the last line was in view, scrolls to the new last line.
    void ShowLines(const std::deque<std::string>& lines);

private:
    struct Row
    {
        std::shared_ptr<OptionModel> model;
        float top = 0, height = 0;
        Ref<Node> node = {}; // null while the row is out of view
    };
    void OnFrame(float seconds) override;
    void OnResize() override;
    void LayOut(const Models& rows);
    Ref<Node> MakeNode(const Row& row, bool isOdd) const;

    std::optional<Models> _newRows; // replace `_rows` in the next frame
    std::vector<Row> _rows;
    float _end = 0; // largest scroll offset after the last ShowLines
    const float _buttonWidth = Setting("buttonWidth", 120.f); // minimum
};

} // namespace sdk
