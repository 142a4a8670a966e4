/*
 * Plays the visual effects of the board, and the sound and vibration of hammer strikes, in
 * response to game events. The constructor connects each event to its effect, and most effects are
 * coroutines that clean up after their animation. Scores, hammers and bursts get a node of their
 * own, which is destroyed at the end, so several can overlap. The praise, the arrow and the
 * connecting line reuse one node each, which is hidden between uses.
 */
#include "game/screens/play/BoardEffects.h"

#include "engine/values/Random.h"
#include "framework/App.h"
#include "game/board/ConfigManager.h"
#include "game/board/TileEliminationHandler.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/services/AudioManager.h"
#include "game/services/VibrationManager.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace game
{

// In degrees; 0 points to the right.
static float AngleOf(Vec2 direction)
{
    // With y pointing up, {0, 1} gives 90 and {-1, 0} gives 180.
    return std::atan2(direction.y, direction.x) * 180 / std::numbers::pi_v<float>;
}

BoardEffects::BoardEffects()
{
    using namespace EventDefines;
    App::Event->AddEvent(OnScoreShow, this, &BoardEffects::ShowScore);
    App::Event->AddEvent(OnNewCongratulation, this, &BoardEffects::Praise);
    App::Event->AddEvent(OnTileConnected, this,
                         [this](Ref<Tile> one, Ref<Tile> other, float seconds, float pullbackSeconds) {
                             // The task is kept in _connecting because there is a single line to
                             // animate; the next pair replaces it.
                             _connecting = Connect(one, other, seconds, pullbackSeconds);
                         });
    App::Event->AddEvent(OnTileDestroy, this, &BoardEffects::BurstPair);
    App::Event->AddEvent(OnTileDirectionAnimation, this, &BoardEffects::ShowDirection);
    App::Event->AddEvent(OnTileHammerDestroy, this, &BoardEffects::StrikeTiles);
}

Task BoardEffects::ShowScore(int score, Vec2 position)
{
    if (score <= 0)
        co_return;
    Vec2 end = FromBoard(position) + Vec2{0, 200};
    // The limit applies to the centre of the text, hence half its height: with an upper edge of
    // 800 and a height of 60, the centre ends at 770 or lower. The start is derived from the
    // limited end, so the text rises by 50 even near the edge.
    end.y = std::min(end.y, UpperEdge() - _floatScore->size.y / 2); // don't cover the total score above it
    Ref<Node> text = _floatScore->Copy();
    text->text = "+" + LocalizationUtil::GroupDigits(score);
    text->position = end - Vec2{0, 50};
    text->Show();
    co_await All(text->MoveTo(end, 0.5f), text->ScaleTo(0.8f, 0.5f));
    co_await All(text->MoveTo(end - Vec2{0, 5}, 0.2f), text->FadeTo(0, 0.2f));
    text->Destroy();
}

float BoardEffects::UpperEdge() const
{
    // The corner goes through world coordinates because the board and this node have different
    // local ones.
    return node.ToLocal(_board->ToWorld(_board->Area().max)).y;
}

// Shows praise at the position of the move, clamped so that the longest text stays on the screen.
Task BoardEffects::Praise(int tier, Vec2 position)
{
    const std::vector<std::string>& words = ConfigManager::Instance().congratulationWords;
    if (words.empty())
        co_return LogKit::W(Format("未找到第 Level{0} 档的祝贺语词库或词库为空。", tier));
    _praise->text = LocalizationUtil::Translate(words[size_t(Random::Int(0, int(words.size())))]);
    // Half of the free space, less a margin of 36. In an area 1080 wide, a label of 600 may move
    // (1080 - 600) / 2 - 36 = 204 to either side, so a move at x = 400 is praised at 204. The
    // label must leave at least 72 free in both directions, since std::clamp needs a lower bound
    // that isn't above the upper one.
    Vec2 maxOffset = (node.Area().Size() - _praise->size) / 2 - Vec2{36, 36};
    Vec2 center = FromBoard(position);
    _praise->position = {std::clamp(center.x, -maxOffset.x, maxOffset.x),
                         std::clamp(center.y, -maxOffset.y, maxOffset.y)};
    _praise->Show();
    co_await _praise->Play("praise");
    _praise->Hide();
}

// Draws a line between two matched tiles, below them. It gets shorter as they fly together.
Task BoardEffects::Connect(Ref<Tile> one, Ref<Tile> other, float seconds, float pullbackSeconds)
{
    co_await Animate(
        seconds,
        [=, this](float part) {
            // Either tile may disappear during the animation; then the line is hidden and their
            // positions are not read.
            _connection->Show(one && other);
            if (!one || !other)
                return;
            Vec2 from = other->node.position, offset = one->node.position - from;
            // The line keeps its full length during the pullback, where this value is negative and
            // clamped to 0. With 0.5 seconds in total and 0.2 of pullback, it is 0.5 after 0.35
            // seconds, so the line has half the length of the gap. The total must be longer than
            // the pullback, or the division fails. Linear easing makes seconds * part the elapsed
            // time.
            float flown = (seconds * part - pullbackSeconds) / (seconds - pullbackSeconds);
            _connection->position = from + offset / 2;
            _connection->rotation = AngleOf(offset);
            _connection->size.x = Length(offset) * (1 - std::clamp(flown, 0.f, 1.f));
        },
        Linear);
    _connection->Hide();
}

void BoardEffects::BurstPair(Vec2 one, Vec2 other)
{
    const Vec2 middle = Lerp(one, other, 0.5f);
    Burst(Lerp(one, middle, 0.7f));
    Burst(Lerp(other, middle, 0.3f));
}

Task BoardEffects::Burst(Vec2 world)
{
    Ref<Node> spot = node.Add("burst");
    spot->SetWorldPosition(world);
    co_await spot->Emit("Assets/QNGame/Bundles/Effects/pair_leaves");
    spot->Destroy();
}

Task BoardEffects::ShowDirection(Vec2 world, TileDirection direction)
{
    Cell step = OffsetOf(direction);
    // Rows of cells count downwards while angles assume that y points up, so y is negated: a step
    // of {0, 1} gives -90 degrees, which points down.
    _arrow->rotation = AngleOf({float(step.x), float(-step.y)});
    _arrow->SetWorldPosition(world);
    _arrow->Show();
    co_await _arrow->Play("point");
    _arrow->Hide();
}

void BoardEffects::StrikeTiles(const std::vector<Ref<Tile>>& removed, const std::vector<Ref<Tile>>& reduced)
{
    for (const Ref<Tile>& tile : removed)
    {
        // Read now and captured by value, because the tile may no longer exist when the delayed
        // burst starts. Tiles that are merely reduced are struck without a burst.
        const Vec2 position = tile->node.WorldPosition();
        Strike(position);
        After(TileEliminationHandler::StrikeSeconds, [=, this] { Burst(position); });
    }
    for (const Ref<Tile>& tile : reduced)
        Strike(tile->node.WorldPosition());
}

Task BoardEffects::Strike(Vec2 world)
{
    Ref<Node> hammer = _hammerStrike->Copy();
    hammer->SetWorldPosition(world);
    // Must follow SetWorldPosition, which determines the local position that is tested here.
    hammer->mirrored = hammer->position.x > 0; // swings from the middle, not from beyond the screen's edge
    hammer->Show();
    // Started without waiting, so that sound and vibration come at the moment of impact, together
    // with the burst from StrikeTiles. The rest of the animation is awaited below, before the
    // hammer is destroyed.
    const Task strike = hammer->Play("strike");
    co_await Seconds(TileEliminationHandler::StrikeSeconds);
    AudioManager::PlaySoundByName("eliminate_tile");
    VibrationManager::PlayEliminateTileVibration();
    co_await strike;
    hammer->Destroy();
}

} // namespace game
