/*
 * Builds the look of one tile from its piece and animates it. Show compares the new piece with the
 * stored one and rebuilds face and decoration only if something visible differs. Card, face and
 * frame nodes exist from the start, while decorations and the link outline are added under the
 * card and destroyed when they are replaced. Highlight reasons share one bit mask that decides
 * whether the frame is visible. Repeatable effects are kept as tasks, so that a new one can
 * replace or skip the old one.
 */
#include "game/board/Tile.h"

#include "engine/values/Curve.h"
#include "game/board/TileSprites.h"
#include "game/rules/LinkGroup.h"
#include <algorithm>

namespace game
{

Tile::Tile()
{
    Child("tileShadow")->sprite = TileSprites::Instance().Shadow();
    const TileStyle& style = TileSprites::Instance().Style();
    // Keeps the face in the same proportion to the card as in the style. With a tileSize of 80 and
    // a tileBackSize of 100, a card 200 wide gets a face 160 wide.
    _face->size = {_card->size.x * style.tileSize.x / style.tileBackSize.x,
                   _card->size.y * style.tileSize.y / style.tileBackSize.y};
}

// ---------------------------------------------------------------- face and decoration

void Tile::Show(const Piece& piece)
{
    // Both comparisons need the old piece, so they come before the assignment. The empty sprite
    // makes the first call draw the face even if the piece equals the default one.
    bool isOtherType = piece.type != _piece.type || piece.param != _piece.param;
    bool isOtherFace = piece.face != _piece.face || _face->sprite.empty();
    _piece = piece;
    if (!isOtherType && !isOtherFace)
        return;
    // Goes back to the plain card first, because decorations may have replaced its sprite or
    // hidden the face. It already uses the new _piece, which decides the card's position.
    RemoveDecoration();
    _face->sprite = TileSprites::Instance().Face(piece.face);
    if (TileSprites::Instance().Style().isUseIconToBackground)
    {
        _card->sprite = _face->sprite;
        _face->Hide();
    }
    AddDecoration();
}

void Tile::RemoveDecoration()
{
    for (const Ref<Node>& decoration : std::exchange(_decorations, {}))
        decoration->Destroy();
    _card->sprite = TileSprites::Instance().Body();
    _card->position = CardPosition();
    _face->Show();
}

void Tile::AddDecoration()
{
    switch (_piece.type)
    {
    case TileType::Obstacle:
        _card->sprite = TileSprites::Special("bg_obstacle");
        _face->Hide();
        break;
    case TileType::Puzzle:
        AddDecorationNode("TileCloth");
        break;
    case TileType::Lock:
        AddDecorationNode("TileIce");
        break;
    case TileType::MagicMove:
        // The check protects the array index: param 1 picks arrow_up and 4 would pick arrow_right.
        // With a param outside the range the tile keeps its normal face.
        if (_piece.param >= int(TileDirection::Up) && _piece.param <= int(TileDirection::Right))
        {
            constexpr const char* arrows[] = {"arrow_up", "arrow_down", "arrow_left", "arrow_right"};
            _card->sprite = TileSprites::Special("bg_arrow");
            _face->sprite = TileSprites::Special(arrows[_piece.param - 1]);
            _face->Show();
        }
        break;
    case TileType::Layered: {
        Ref<Node> below = node.Add("an_card_layered");
        below->sprite = _card->sprite;
        below->size = _card->size;
        // Takes the card's place among the siblings, so the lower card is drawn behind the raised
        // one.
        below->SetIndex(_card->Index());
        _decorations.push_back(below);
        AddDecorationNode("TileCount")->Child("txt_count")->text = ToText(_piece.param);
        break;
    }
    default:
        break;
    }
}

Ref<Node> Tile::AddDecorationNode(const std::string& prefab)
{
    Ref<Node> decoration = _card->AddTemplate("Assets/QNGame/Bundles/Prefab/" + prefab);
    // New children are drawn over older ones, so the frame must be moved to the front again after
    // each addition.
    _frame->BringToFront();
    _decorations.push_back(decoration);
    return decoration;
}

// The upper card of a stack is raised.
Vec2 Tile::CardPosition() const
{
    return _piece.type == TileType::Layered ? Vec2{0, 30} : Vec2{};
}

bool Tile::IsRaisedOver(Vec2 world) const
{
    return _piece.type == TileType::Layered && _card->Area().Contains(_card->ToLocal(world));
}

// ---------------------------------------------------------------- outline of link groups

// Draws a line along each side without a linked neighbor, and rounded corners between them.
void Tile::ShowLinks(const std::vector<TileDirection>& neighbors)
{
    if (_linkOutline)
        _linkOutline->Destroy();
    auto isLinked = [&](Cell step) {
        // Compares the cell offset of each listed direction with `step`, so diagonals can be asked
        // for in the same way as sides.
        return std::ranges::find(neighbors, step, OffsetOf) != neighbors.end();
    };
    constexpr Cell sides[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    // A tile with only diagonal neighbors, or none, gets no outline; the old one is already gone
    // by then.
    if (std::ranges::none_of(sides, isLinked))
        return;

    _linkOutline = _card->Add("link_outline");
    _frame->BringToFront();
    for (Cell side : sides)
        if (!isLinked(side))
            AddOutlineSide(side, isLinked);
    for (int x : {-1, 1})
        AddOutlineCorners(x, isLinked);
    AddOutlinePart("icon", {}, {176, 176});
}

Ref<Node> Tile::AddOutlinePart(const std::string& name, Vec2 position, Vec2 size)
{
    Ref<Node> part = _linkOutline->Add("LinkMask");
    part->sprite = TileSprites::LinkOutline(name, LinkGroup::Of(_piece));
    part->position = position;
    part->size = size;
    return part;
}

void Tile::AddOutlineSide(Cell side, const IsLinked& isLinked)
{
    // Distance from the center to the end of the line: an outer or inner corner, or the neighbor's line.
    auto reach = [&](Cell end) { return !isLinked(end) ? 52.f : isLinked(side + end) ? 68.f : 101.f; };
    // The line's length is the sum of both reaches, and its center is shifted by half their
    // difference. Example: on the right side, with no neighbor above (52) and one below but none
    // diagonally below right (101), the line is 153 long and centered at y = -24.5, so it runs
    // from 52 down to -101.
    if (side.x)
    {
        float up = reach({0, -1}), down = reach({0, 1});
        AddOutlinePart("line_v", {float(side.x) * 92, (up - down) / 2}, {16, up + down});
    }
    else
    {
        float left = reach({-1, 0}), right = reach({1, 0});
        // Cell rows count downwards but node positions upwards, hence the minus: the side {0, -1}
        // is drawn at y = 92.
        AddOutlinePart("line_h", {(right - left) / 2, float(-side.y) * 92}, {left + right, 16});
    }
}

// Corners on the left (x = -1) or right (x = 1) side. Lower rows are drawn over upper ones, so the tile in
// the lower row draws the inner corners.
void Tile::AddOutlineCorners(int x, const IsLinked& isLinked)
{
    const Cell side{x, 0}, up{0, -1}, down{0, 1};
    auto add = [&](bool isUp, Vec2 position, bool isMirrored) {
        Ref<Node> corner = AddOutlinePart(isUp ? "corner_up" : "corner_down", position, {52, 52});
        corner->slices = isUp ? Edges{44, 2, 2, 44} : Edges{44, 44, 2, 2};
        corner->mirrored = isMirrored;
    };
    const float right = float(x);
    // Outer corners, where two open sides meet. At 52 wide and centered on 74, they start at 48
    // and overlap the lines, which end at 52.
    if (!isLinked(side) && !isLinked(up))
        add(true, {right * 74, 74}, x > 0);
    if (!isLinked(side) && !isLinked(down))
        add(false, {right * 74, -74}, x > 0);
    // The two inner corners below lie between this tile and the row above, and both need a linked
    // diagonal neighbor.
    if (!isLinked(side + up))
        return;
    // The group bends around the open cell beside this tile, so the corner is mirrored the
    // opposite way to an outer corner on the same side.
    if (!isLinked(side) && isLinked(up))
        add(true, {right * 110, 90}, x < 0);
    if (isLinked(side) && !isLinked(up))
        add(false, {right * 90, 110}, x > 0);
}

// ---------------------------------------------------------------- frame, tint and animations

void Tile::SetSelected(bool isSelected)
{
    _isSelected = isSelected;
    ShowFrame();
}

void Tile::SetHighlight(ETileHighlightState reason, bool isSet)
{
    // Only setting is refused for such types. Clearing a reason goes through for all of them, so
    // no bit can get stuck when the piece changes its type.
    if (isSet && reason != ETileHighlightState::Hint && !FuncOf(_piece.type).canHighLight)
        return;
    bool wasLit = _highlight;
    _highlight = isSet ? _highlight | int(reason) : _highlight & ~int(reason);
    // The frame is refreshed only when the first reason comes or the last one goes. Example: with
    // 1 and 8 set the mask is 9; clearing 1 leaves 8, and the pulse continues undisturbed.
    if (wasLit != bool(_highlight))
        ShowFrame();
}

// The frame is gold on the pressed tile, and mint on highlighted ones.
void Tile::ShowFrame()
{
    // The pulse must stop before alpha is reset, or the frame could stay at the half-faded value
    // where the pulse was.
    _pulse = {};
    _frame->alpha = 1;
    _frame->Show(_isSelected || _highlight);
    _frame->sprite = TileSprites::Instance().Frame(_isSelected);
    if (!_isSelected && _highlight && _piece.type != TileType::Link)
        _pulse = Pulse();
}

Task Tile::Pulse()
{
    while (true)
    {
        co_await _frame->FadeTo(0.5f, 0.5f);
        co_await _frame->FadeTo(1, 0.5f);
    }
}

// Sets the same color on the node and everything below it, replacing any colors the children had.
// Nodes added later keep their own color until the next call.
static void Tint(Node& branch, Color color)
{
    branch.color = color;
    for (const Ref<Node>& child : branch.Children())
        Tint(*child, color);
}

void Tile::SetFrozeActive(bool isFrozen)
{
    Tint(node, isFrozen ? Color{0.55f, 0.68f, 0.72f} : Color{});
}

void Tile::SetGhost()
{
    Child("tileShadow")->Hide();
    _frame->Hide();
    node.alpha = 0.6f;
}

void Tile::PlayScaleAnimation()
{
    if (_piece.type != TileType::Link)
        _card->Play("hop");
}

float Tile::PlayHintShakeAnimation()
{
    _hintShake = _card->Play("hint_shake");
    return _card->LengthOf("hint_shake");
}

void Tile::StopHintShakeAnimation()
{
    _hintShake.Finish();
}

void Tile::PlayClickShakeAnimation()
{
    // Taps during the shake don't restart it, unlike the rejection below, which is replaced at
    // each press.
    if (!_clickShake.Running())
        _clickShake = _card->Play("click_shake");
}

void Tile::PlayRejectAnimation()
{
    _rejection = ShakeSideways();
}

Task Tile::ShakeSideways()
{
    // Each target is measured from the card's resting position, not from where it is now, so a
    // shake that replaces another doesn't add up offsets. The last step, 0, brings the card back
    // after 0.35 seconds in all, also on a raised stack.
    for (auto [x, seconds] : {std::pair{-20.f, 0.07f}, {18.f, 0.1f}, {-10.f, 0.09f}, {0.f, 0.09f}})
        co_await _card->MoveTo(CardPosition() + Vec2{x, 0}, seconds);
}

Task Tile::PlayEliminateEffect()
{
    if (_linkOutline)
        _linkOutline->Hide();
    for (const Ref<Node>& decoration : _decorations)
        if (_piece.type == TileType::Layered)
            decoration->Hide();
        else
            decoration->Play("leaves");
    // Waits for the delay of the piece's type, not for the decoration's animation, which continues
    // on its own.
    if (const float seconds = FuncOf(_piece.type).playDelayTime; seconds > 0)
        co_await Seconds(seconds);
}

void Tile::ProcessEnterEffect()
{
    if (_piece.type != TileType::Layered)
        return;
    // Starts level with the lower card and rises by 30. The caller doesn't wait for the move.
    _card->position = {};
    _card->MoveTo(CardPosition(), 0.5f);
}

// ---------------------------------------------------------------- deal-in animation

// Easing curve of a fall with one small bounce.
static const Curve Bounce{{{0, 0, 0, 0}, {0.62f, 1, 3.2f, -0.39f}, {0.8f, 0.965f, 0, 0}, {1, 1, 0.35f, 0}}};

Task Tile::PlayShowAnimation(float delay, DealInEffectType effect, float duration, float dropHeight,
                             bool fromLeft)
{
    // Needs one entry for each effect, in the order of the enum. An effect without an entry is
    // played as FromTopDrop.
    constexpr float LeadSeconds[] = {0.2f, 0.5f, 0.3f, 0.5f, 0.4f, 0.2f}; // by effect
    // The cast turns negative numbers into huge ones, so this one comparison catches both ends.
    if (size_t(effect) >= std::size(LeadSeconds)) // an unknown number in the configuration
        effect = DealInEffectType::FromTopDrop;
    // Read before the first wait, so the node must already have its final position and scale when
    // this is called. All effects end at these values.
    const Vec2 home = node.position;
    const float scale = node.scale;
    node.alpha = 0;
    // Example: a delay of 0.1 with RotateAndFade waits 0.6 seconds, all of it with alpha 0.
    co_await Seconds(delay + LeadSeconds[int(effect)]);
    switch (effect)
    {
    case DealInEffectType::FromTopDrop:
        node.alpha = 1;
        node.position = home + Vec2{0, dropHeight};
        co_await node.MoveTo(home, duration, Bounce);
        break;
    case DealInEffectType::RotateAndFade:
        node.position = home + Vec2{80, 80};
        node.rotation = 45;
        node.scale = scale * 1.3f;
        Child("tileShadow")->alpha = 0; // in the air; also avoids rotating a large, soft texture
        // The rotation ends after 80% of the time, so the tile is already straight while it lands.
        co_await All(node.MoveTo(home, duration, OutCubic), node.RotateTo(0, duration * 0.8f),
                     node.ScaleTo(scale, duration), node.FadeTo(1, duration));
        Child("tileShadow")->FadeTo(1, 0.1f);
        break;
    case DealInEffectType::ScalePop:
        node.alpha = 1;
        node.scale = 0;
        // Grows 10% too large in the first half and shrinks to the normal scale in the second.
        co_await node.ScaleTo(scale * 1.1f, duration / 2, Linear);
        co_await node.ScaleTo(scale, duration / 2, Linear);
        break;
    case DealInEffectType::Scale:
        node.alpha = 1;
        node.scale = 0;
        co_await node.ScaleTo(scale, duration, Linear);
        break;
    case DealInEffectType::ScaleAndFade:
        // Alpha is still 0 here and rises together with the shrinking, so the larger size never
        // appears suddenly.
        node.scale = scale * 1.2f;
        co_await All(node.ScaleTo(scale, duration, Linear), node.FadeTo(1, duration));
        break;
    case DealInEffectType::SlideFromSides:
        node.alpha = 1;
        node.position = home + Vec2{fromLeft ? -800.f : 800.f, 0};
        co_await node.MoveTo(home, duration, OutCubic);
        break;
    }
}

} // namespace game
