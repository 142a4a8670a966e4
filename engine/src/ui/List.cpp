/*
 * Shows a long list with few nodes: copies of one template row cover the visible part, and rows
 * that scroll out of sight are filled again for other items. Show stores the count and the
 * callback, gives the content its full length and calls Refresh. After that, OnFrame lets Scroll
 * update the offset, and ShowRows derives the visible indices from it. Offsets and lengths run
 * along the scroll direction, and each line across it holds `_perLine` items.
 */
#include "engine/ui/List.h"

#include <algorithm>
#include <cmath>

namespace engine
{

void List::Show(int count, std::function<void(Ref<Node> row, int index)> fill)
{
    // The template is the first child of the content. It is looked up once and then kept hidden,
    // as it serves only for measuring and copying.
    if (!_rowTemplate)
        _rowTemplate = _content->Children().at(0);
    _rowTemplate->Hide();
    _rowSize = _rowTemplate->Area().Size();
    _fill = std::move(fill);
    _count = std::max(0, count);

    // A partly filled last line counts in full: 10 items with 4 per line take 3 lines.
    float length = Along(_rowSize) * std::ceil(float(_count) / float(_perLine));
    _sideways ? _content->SetWidth(length) : _content->SetHeight(length);
    Refresh();
}

void List::Refresh()
{
    // -1 is never a visible index, so all rows become free and ShowRows fills them anew.
    for (Row& row : _rows)
        row.index = -1;
    OnFrame(0);
}

void List::OnFrame(float seconds)
{
    Scroll::OnFrame(seconds);
    if (_rowTemplate && Along(_rowSize) > 0)
        ShowRows();
}

// ---------------------------------------------------------------- rows

int List::FirstVisible() const
{
    return int(offset / Along(_rowSize)) * _perLine;
}

int List::VisibleEnd() const
{
    // Exclusive, and rounded up to include a line that is partly in view.
    float end = offset + Along(node.Area().Size());
    return std::min(_count, int(std::ceil(end / Along(_rowSize))) * _perLine);
}

bool List::IsVisible(int index) const
{
    return index >= FirstVisible() && index < VisibleEnd();
}

void List::ShowRows()
{
    // The range is computed again in each round, as filling a row may call Show and change the
    // count.
    for (int index = FirstVisible(); index < VisibleEnd(); ++index)
        if (std::ranges::find(_rows, index, &Row::index) == _rows.end())
            FillRow(index);
    for (Row& row : _rows)
        row.node->Show(IsVisible(row.index));
}

// Shows an item in a row: one that has scrolled out of sight, or a new one.
void List::FillRow(int index)
{
    auto free = std::ranges::find_if(_rows, [this](const Row& row) { return !IsVisible(row.index); });
    Row& row = free == _rows.end() ? _rows.emplace_back(_rowTemplate->Copy()) : *free;
    row.index = index;
    float line = float(index / _perLine), column = float(index % _perLine);
    Vec2 cell = _sideways ? Vec2{line, column} : Vec2{column, line};
    row.node->position = _rowTemplate->position + Vec2{cell.x * _rowSize.x, -cell.y * _rowSize.y};
    row.node->Show();
    if (row.index != index) // a component of the row has called Show, which has filled all rows anew
        return;

    auto fill = _fill; // a copy, as the callback may call Show, which replaces it
    fill(row.node, index);
}

// ---------------------------------------------------------------- positions

float List::StartOf(int index) const
{
    int line = std::clamp(index, 0, std::max(0, _count - 1)) / _perLine;
    return std::min(float(line) * Along(_rowSize), MaxOffset());
}

void List::ScrollToIndex(int index)
{
    if (index < 0 || index >= _count)
        return;
    JumpTo(StartOf(index));
    // Fills the rows at the new place at once, not only in the next frame.
    OnFrame(0);
}

void List::SmoothScrollToIndex(int index)
{
    GlideTo(StartOf(index));
}

int List::Index() const
{
    float length = Along(_rowSize);
    int line = length > 0 ? int(std::lround(offset / length)) : 0;
    return std::clamp(line * _perLine, 0, std::max(0, _count - 1));
}

float List::SnappedOffset(float end) const
{
    const float length = Along(_rowSize);
    if (_snap == Snap::Nowhere || length <= 0)
        return end;
    float place = offset / length, line = std::round(end / length);
    if (_snap == Snap::Pages && end != offset) // a fling turns one page, however fast it is
        line = end > offset ? std::floor(place) + 1 : std::ceil(place) - 1;
    return std::clamp(line * length, 0.f, MaxOffset());
}

} // namespace engine
