#include "game/board/Tile.h"

#include "engine/core/Curve.h"
#include "game/board/TileFaces.h"
#include "game/board/rules/LinkGroup.h"
#include <algorithm>

namespace game
{

constexpr Vec2 RaisedBy{0, 30}; // the upper card of a stack

Tile::Tile()
{
    Child("tileShadow")->sprite = TileFaces::Instance().Shadow();
    _card->sprite = TileFaces::Instance().Body();
}

// ---------------------------------------------------------------- what it shows

void Tile::Show(const Piece& piece)
{
    bool isOtherKind = piece.type != _piece.type || piece.param != _piece.param;
    bool isOtherFace = piece.face != _piece.face || _face->sprite.empty();
    _piece = piece;
    if (!isOtherKind && !isOtherFace)
        return;
    Undress();
    _face->sprite = TileFaces::Instance().Face(piece.face);
    Dress();
}

void Tile::Undress()
{
    for (const Ref<Node>& garment : std::exchange(_worn, {}))
        garment->Destroy();
    _card->sprite = TileFaces::Instance().Body();
    _card->position = {};
    _face->Show();
}

void Tile::Dress()
{
    switch (_piece.type)
    {
    case TileType::Obstacle:
        _card->sprite = TileFaces::Special("bg_obstacle");
        _face->Hide();
        break;
    case TileType::Puzzle:
        Wear("TileCloth");
        break;
    case TileType::Lock:
        Wear("TileIce");
        break;
    case TileType::MagicMove:
        if (_piece.param >= int(TileDirection::Up) && _piece.param <= int(TileDirection::Right))
        {
            constexpr const char* arrows[] = {"arrow_up", "arrow_down", "arrow_left", "arrow_right"};
            _card->sprite = TileFaces::Special("bg_arrow");
            _face->sprite = TileFaces::Special(arrows[_piece.param - 1]);
        }
        break;
    case TileType::Layered: {
        Ref<Node> below = node.Add("an_card_layered");
        below->sprite = _card->sprite;
        below->size = _card->size;
        below->SetIndex(_card->Index());
        _worn.push_back(below);
        Wear("TileCount")->Child("txt_count")->text = ToText(_piece.param);
        _card->position = RaisedBy;
        break;
    }
    default:
        break;
    }
}

Ref<Node> Tile::Wear(const std::string& garment)
{
    Ref<Node> worn = _card->AddTemplate("Assets/QNGame/Bundles/Prefab/" + garment);
    _frame->ToFront();
    _worn.push_back(worn);
    return worn;
}

// ---------------------------------------------------------------- the cord

// It is made of pieces that lie along the sides of the tile, and join those of its neighbours.
void Tile::ShowLinks(const std::vector<TileDirection>& neighbours)
{
    if (_cord)
        _cord->Destroy();
    auto has = [&](TileDirection towards) {
        return std::ranges::find(neighbours, towards) != neighbours.end();
    };
    const bool left = has(TileDirection::Left), right = has(TileDirection::Right);
    const bool up = has(TileDirection::Up), down = has(TileDirection::Down);
    if (!left && !right && !up && !down)
        return;

    _cord = _card->Add("cord");
    _frame->ToFront();
    const int group = LinkGroup::Of(_piece);
    auto add = [&](const char* piece, Vec2 position, Vec2 size, Edges slices, bool mirrored) {
        Ref<Node> part = _cord->Add("LinkMask");
        part->sprite = TileFaces::Cord(piece, group);
        part->position = position;
        part->size = size;
        part->slices = slices;
        part->mirrored = mirrored;
    };

    // Round an outer corner it runs on as far as there are neighbours; in an inner one it comes from theirs.
    struct Corner
    {
        bool beside, opposite, above, below, across;
        float x, y;
    };
    for (const Corner& at : {Corner{left, right, up, down, has(TileDirection::LeftUp), -1, 1},
                             Corner{right, left, up, down, has(TileDirection::RightUp), 1, 1},
                             Corner{left, right, down, up, has(TileDirection::LeftDown), -1, -1},
                             Corner{right, left, down, up, has(TileDirection::RightDown), 1, -1}})
    {
        const char* piece = at.y > 0 ? "corner_up" : "corner_down";
        const Edges slices = at.y > 0 ? Edges{44, 2, 2, 44} : Edges{44, 44, 2, 2};
        if (!at.beside && !at.above)
            add(piece, {at.opposite ? 0 : at.x * 50, at.below ? 0 : at.y * 50},
                {at.opposite ? 200.f : 100.f, at.below ? 200.f : 100.f}, slices, at.x > 0);
        else if (!at.beside && at.across)
            add(piece, {at.x * 174, at.y * 26}, {180, 180}, slices, at.x < 0);
    }

    const Edges slices{2, 2, 2, 2};
    if (left && right && !up)
        add("line_h", {0, 92}, {200, 16}, slices, false);
    if (left && right && !down)
        add("line_h", {0, -92}, {200, 16}, slices, false);
    if (up && down && !left)
        add("line_v", {-92, 0}, {16, 200}, slices, false);
    if (up && down && !right)
        add("line_v", {92, 0}, {16, 200}, slices, true);
    add("icon", {}, {160, 160}, {}, false);
}

// ---------------------------------------------------------------- how it feels

void Tile::SetSelected(bool isSelected)
{
    _isSelected = isSelected;
    ShowFrame();
}

void Tile::SetHighlight(ETileHighlightState reason, bool isSet)
{
    if (isSet && reason != ETileHighlightState::Hint && !FuncOf(_piece.type).canHighLight)
        return;
    bool wasLit = _highlight;
    _highlight = isSet ? _highlight | int(reason) : _highlight & ~int(reason);
    if (wasLit != bool(_highlight))
        ShowFrame();
}

// Gold is "mine", mint is "goes with it".
void Tile::ShowFrame()
{
    _pulse = {};
    _frame->alpha = 1;
    _frame->Show(_isSelected || _highlight);
    _frame->sprite = TileFaces::Instance().Frame(_isSelected);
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

void Tile::SetFrozeActive(bool isFrozen)
{
    Color color = isFrozen ? Color{0.55f, 0.68f, 0.72f} : Color{};
    _card->color = color;
    for (const Ref<Node>& part : _card->Children())
        part->color = color;
}

void Tile::SetGhost()
{
    Child("tileShadow")->Hide();
    _frame->Hide();
    node.alpha = 0.5f;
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
    if (!_clickShake.Running())
        _clickShake = _card->Play("click_shake");
}

void Tile::PlayEliminateEffect()
{
    if (_cord)
        _cord->Hide();
    for (const Ref<Node>& garment : _worn)
        if (_piece.type == TileType::Layered)
            garment->Hide();
        else
            garment->Play("leaves");
}

void Tile::ProcessEnterEffect()
{
    if (_piece.type != TileType::Layered)
        return;
    _card->position = {};
    _card->MoveTo(RaisedBy, 0.5f);
}

// ---------------------------------------------------------------- how it comes

// Falls, and springs up once a little.
static const Curve Bounce{{{0, 0, 0, 0}, {0.62f, 1, 3.2f, -0.39f}, {0.8f, 0.965f, 0, 0}, {1, 1, 0.35f, 0}}};

Task Tile::PlayShowAnimation(float delay, DealInEffectType effect, float duration, Vec2 dropsFrom,
                             bool fromLeft)
{
    const Vec2 home = node.position;
    const float scale = node.scale;
    node.alpha = 0;
    switch (effect)
    {
    case DealInEffectType::FromTopDrop:
        co_await Seconds(delay + 0.2f);
        node.position = home + dropsFrom;
        co_await All(node.MoveTo(home, duration, Bounce), node.FadeTo(1, duration / 4));
        break;
    case DealInEffectType::RotateAndFade:
        co_await Seconds(delay + 0.5f);
        node.position = home + Vec2{80, 80};
        node.rotation = 45;
        node.scale = scale * 1.3f;
        co_await All(node.MoveTo(home, duration, OutCubic), node.TurnTo(0, duration * 0.8f),
                     node.ScaleTo(scale, duration), node.FadeTo(1, duration));
        break;
    case DealInEffectType::ScalePop:
        co_await Seconds(delay + 0.3f);
        node.alpha = 1;
        node.scale = 0;
        co_await node.ScaleTo(scale * 1.1f, duration / 2, Linear);
        co_await node.ScaleTo(scale, duration / 2, Linear);
        break;
    case DealInEffectType::Scale:
        co_await Seconds(delay + 0.5f);
        node.alpha = 1;
        node.scale = 0;
        co_await node.ScaleTo(scale, duration, Linear);
        break;
    case DealInEffectType::ScaleAndFade:
        co_await Seconds(delay + 0.4f);
        node.scale = scale * 1.2f;
        co_await All(node.ScaleTo(scale, duration, Linear), node.FadeTo(1, duration));
        break;
    case DealInEffectType::SlideFromSides:
        co_await Seconds(delay + 0.2f);
        node.alpha = 1;
        node.position = home + Vec2{fromLeft ? -800.f : 800.f, 0};
        co_await node.MoveTo(home, duration, OutCubic);
        break;
    }
}

} // namespace game
