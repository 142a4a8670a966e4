#pragma once

#include "drawing/Canvas.h"
#include <list>
#include <optional>
#include <unordered_map>

namespace engine
{

// All that was drawn for one canvas. What has long been unused goes.
//
// A motif that is seen for the first time is drawn within its frame. In another size it is stretched until that
// is ready, which is drawn in the time that frames have to spare. So is a small picture of every sprite, so that
// none of them is ever new.
class Drawings
{
public:
    explicit Drawings(Canvas& canvas) : _canvas(canvas) {}

    // For exactly these sides. Of a large one only what is visible needs to be drawn, seen from its box.
    const Drawing& Exact(const std::shared_ptr<const Motif>& motif, const Spot& spot,
                         const SDL_Rect& visible);

    // For something that changes its size or turns: an upright one that can be stretched to that size. It is
    // not drawn in every frame, but once in its `usual` size.
    const Drawing& Rough(const std::shared_ptr<const Motif>& motif, Vec2 size, Vec2 usual);

    void Finish(); // the frame: draws what can't wait

    // One piece of what can wait, for a screen with so many pixels for a unit. False: all is there.
    bool DrawAhead(float unit);

private:
    struct Sheet
    {
        std::shared_ptr<const Motif> motif;
        std::list<Drawing> sizes;
        std::optional<Drawing> small;
    };

    // Something that is drawn ahead, some rows at a time.
    struct Work
    {
        std::shared_ptr<const Motif> motif;
        Drawing drawing;
        bool isSmall = false;
        Bitmap bitmap{drawing.part.w, drawing.part.h};
        int rows = 0; // that are ready
    };

    Sheet& SheetOf(const std::shared_ptr<const Motif>& motif);
    const Drawing& Use(Sheet& sheet, Drawing& drawing, const SDL_Rect& visible);
    void Forget();

    bool ChooseShown();
    bool ChooseSmall(float unit);
    void Keep(Work work);

    Canvas& _canvas;
    std::unordered_map<const Motif*, Sheet> _sheets;
    std::vector<std::pair<const Motif*, Drawing*>> _urgent; // to be drawn within this frame
    std::optional<Work> _work;                              // under way
    std::optional<std::vector<std::string>> _sprites;       // not drawn small yet; none: not even listed
    long _frame = 0;
};

} // namespace engine
