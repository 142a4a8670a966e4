/*
 * Plays the game through touches and keys, and waits by running frames of the Host. The touch
 * methods share _finger: Press sets it, Move changes it, Release empties it, and each throws if
 * the finger is in the wrong state. PlayStage builds on them: it waits until the board accepts
 * input, keeps a plan of moves up to date, and lets PlayNext do what the game wants next. Expect
 * and ExpectNo wait in the same way for what should appear or vanish.
 */
#include "app/ScriptedPlayer.h"

#include "app/Host.h"
#include "app/Solver.h"
#include "engine/host/Device.h"
#include "engine/tree/Scene.h"
#include "game/board/TileManager.h"
#include "game/flow/GameLogic.h"
#include "game/player/PlayerData.h"
#include <algorithm>
#include <stdexcept>

namespace app
{

using namespace engine;

void ScriptedPlayer::Wait(float seconds)
{
    for (double left = seconds; left > 0.001;) // less is a rounding error
        left -= _host.Frame();
}

// Runs frames until the condition holds, for about five seconds of game time; if it holds at once,
// no frame runs. The message is a function because it is called only on failure and then describes
// the screen at that moment.
template <class Condition, class Message>
void ScriptedPlayer::WaitUntil(Condition condition, Message errorMessage)
{
    for (float left = 5; !condition(); left -= _host.Frame())
        if (left < 0)
            throw std::runtime_error(errorMessage());
}

// ---------------------------------------------------------------- touch input

void ScriptedPlayer::Press(const Target& target)
{
    if (_finger)
        throw std::runtime_error("the finger is down already");
    constexpr float Slow = 3; // units per frame: a press waits while its target moves faster
    std::optional<Vec2> before;
    // _finger serves as memory here: each call moves the last position to before and stores the
    // new one. So the target must be touchable in two checks in a row, a frame apart, and move
    // less than 3 units between them: from 100 to 102 is accepted, from 100 to 104 waits on.
    auto canBeHit = [&] {
        before = std::exchange(_finger, target.TouchablePosition());
        return before && _finger && Length(*_finger - *before) < Slow;
    };
    WaitUntil(canBeHit, [&] {
        // Empties _finger, or the next Press would take the finger for down. A position left in it
        // means that the target could be touched but kept moving.
        return std::exchange(_finger, {}) ? "it never stops moving" : target.WhyNotTouchable();
    });
    Scene::Press(*_finger);
    _host.Frame();
}

void ScriptedPlayer::Move(const Target& target, float seconds)
{
    if (!_finger)
        throw std::runtime_error("the finger is not down");
    Vec2 from = *_finger;
    std::optional<Vec2> to;
    WaitUntil([&] { return bool(to = target.Position()); }, [&] { return target.WhyNotVisible(); });
    for (float passed = 0; *_finger != *to;)
    {
        passed += _host.Frame();
        // The last step sets the exact target instead of an interpolated value, or the loop's
        // comparison might never come true. With 0 seconds the finger jumps there after one frame.
        _finger = passed < seconds ? Lerp(from, *to, passed / seconds) : *to;
        Scene::Drag(*_finger);
    }
    _host.Frame();
}

void ScriptedPlayer::Release()
{
    if (!_finger)
        throw std::runtime_error("the finger is not down");
    Vec2 at = *std::exchange(_finger, {});
    Scene::Release(at);
    _host.Frame();
}

void ScriptedPlayer::Tap(const Target& target)
{
    Press(target);
    Wait(0.05f);
    Release();
}

void ScriptedPlayer::Drag(const Target& from, const Target& to, float seconds)
{
    Press(from);
    Move(to, seconds);
    Release();
}

// ---------------------------------------------------------------- keys, background and restart

void ScriptedPlayer::Type(const std::string& text)
{
    Scene::Type(text);
    _host.Frame();
}

void ScriptedPlayer::PressBack()
{
    Scene::PressBackKey();
    _host.Frame();
}

void ScriptedPlayer::SendToBackground()
{
    ThisDevice().paused.Set(true);
}

void ScriptedPlayer::BringToForeground()
{
    ThisDevice().paused.Set(false);
    _host.Frame();
}

void ScriptedPlayer::Restart()
{
    // The touch ended with the old scene; a finger still noted as down would make the next Press
    // throw.
    _finger = {};
    _host.Restart();
}

// ---------------------------------------------------------------- the board

using game::GameLogic;
using game::GameManager;

static Target TargetAt(game::Cell cell)
{
    const game::TileManager& tiles = GameManager::Instance->Tiles();
    Target target("tile");
    target.pixel = ThisDevice().ToPixel(tiles.node.ToWorld(tiles.GridToUIPosition(cell)));
    return target;
}

void ScriptedPlayer::Play(const game::Move& move)
{
    // A copy, since the first tap or drag may change or destroy the game's board, and the partner
    // is looked up afterwards.
    const game::Board board = GameManager::Instance->board;
    game::Cell from = board.Find(move.tile)->cell;
    // A distance of 0 is a tap on the tile; 2 drags it two cells along the direction.
    if (move.distance)
        Drag(TargetAt(from), TargetAt(from + OffsetOf(move.direction) * move.distance));
    else
        Tap(TargetAt(from));
    if (GameManager::Instance && GameManager::Instance->IsMultipleSelectMode())
        Tap(TargetAt(board.Find(move.partner)->cell));
}

// The button that closes the popup shown before a stage, such as a new obstacle's; none if no popup is open.
static std::optional<Target> ButtonOfOpenPopup()
{
    for (const char* button :
         {"JourneyItemUnlockView/btn_Continue", "NewObsUnlockView/btn_Continue", "RatingView/btn_close",
          "NotificationRequestView/btn_close", "JourneyUnlockView/btn_close"})
        if (Target target(button); !target.VisibleMatches().empty())
            return target;
    return {};
}

// Whether a full-screen ad is open, as it may be between two stages.
static bool IsFullScreenAdOpen()
{
    return !Target("full_screen_ad").VisibleMatches().empty();
}

static const Target TouchSurface("tilesTop"); // of the whole board

static bool CanPlay()
{
    // Instance must be checked before it is used. A board that can't be touched still counts as
    // playable during a prop's guide or under a popup, because PlayNext handles those.
    return GameLogic::Instance().IsGameActive && GameManager::Instance &&
           !GameManager::Instance->isTileAction &&
           (TouchSurface.TouchablePosition() || GameManager::Instance->IsPropClickGuideStage() ||
            ButtonOfOpenPopup());
}

static std::string WhyNotPlayable()
{
    const bool isCovered = !TouchSurface.VisibleMatches().empty() && !TouchSurface.TouchablePosition();
    return isCovered ? "the board can't be played: " + TouchSurface.WhyNotTouchable()
                     : "there is no board to play on";
}

// Makes sure that the first move can be played: a hammer or the tutorial may have changed the board since.
static void UpdateMoves(std::vector<game::Move>& moves, const game::Board& board,
                        std::vector<game::Move> (*findMoves)(const game::Board& board))
{
    // Also drops the move just played, once its tile has left the board. If the tile is still
    // there, the move stays first in the plan.
    while (!moves.empty() && !board.Find(moves.front().tile))
        moves.erase(moves.begin());
    // Tries the move on a copy, so the game's own board stays as it is. A move that no longer
    // works discards the whole plan.
    if (moves.empty() || !game::Board(board).Play(moves.front()))
        moves = findMoves(board);
}

// In a revive, no move is left, and the hammer can strike only some tiles.
static const game::Piece* TileToStrike(const GameManager& game, const std::vector<game::Move>& moves)
{
    if (!moves.empty())
        return game.board.Find(moves[0].tile);
    std::vector<const game::Piece*> pieces = game.board.Pieces();
    std::erase_if(pieces, [&](const game::Piece* piece) { return !game.CanHammer(*piece); });
    return pieces.at(0);
}

// Does what the game is waiting for. Usually that is the first of these moves.
void ScriptedPlayer::PlayNext(const std::vector<game::Move>& moves)
{
    const GameManager& game = *GameManager::Instance;
    // The order matters: a popup is closed before anything else is touched. Only the last branch
    // needs a move in the list.
    if (auto button = ButtonOfOpenPopup())
        Tap(*button);
    else if (game.IsPropClickGuideStage()) // a new prop has to be used
        Tap(Target("obj_" + game::PlayerData::Instance().GetProp(game.PropClickGuideType())->PropName()));
    else if (game.IsHammerSelectMode())
        Tap(TargetAt(TileToStrike(game, moves)->cell));
    else
        Play(moves[0]);
}

void ScriptedPlayer::CloseAd()
{
    const Target close("btn_ad_close");
    close.VisibleMatches().empty() ? Wait(1) : Tap(close);
}

void ScriptedPlayer::PlayStage(std::vector<game::Move> (*findMoves)(const game::Board& board))
{
    std::vector<game::Move> moves; // still to be played
    for (int count = 0; count < 1000; ++count)
    {
        WaitUntil([] { return CanPlay() || IsFullScreenAdOpen(); }, WhyNotPlayable);
        if (IsFullScreenAdOpen())
        {
            CloseAd();
            continue;
        }
        Ref<GameManager> game = GameManager::Instance;
        UpdateMoves(moves, game->board, findMoves);
        PlayNext(moves);
        Wait(0.3f);
        const bool exists = bool(game); // the tutorial destroys its board
        // A count of 0 stands for a cleared stage as well as for a dead end with tiles left;
        // ClearStage and Lose tell them apart by the tile count. While a tile is to be picked for
        // the hammer, play goes on even with no move left.
        if (exists && game->board.CheckLeftCount() == 0 && !game->IsHammerSelectMode())
            return;
    }
    throw std::runtime_error("the stage did not end within 1000 moves");
}

void ScriptedPlayer::ClearStage()
{
    PlayStage(MovesToWin);
    if (GameManager::Instance->board.GetTileCount())
        throw std::runtime_error("no move is left");
}

void ScriptedPlayer::Lose()
{
    do
        PlayStage(MovesToLose);
    while (!GameManager::Instance->board.GetTileCount()); // cleared by accident: try again
}

// ---------------------------------------------------------------- checks

static std::vector<std::string> TextsIn(Ref<Node> node)
{
    std::vector<std::string> texts;
    if (!node->text.empty())
        texts.push_back(node->text);
    for (const Ref<Node>& child : node->Children())
        if (child->Shown())
            for (const std::string& text : TextsIn(child))
                texts.push_back(text);
    return texts;
}

static bool ShowsText(Ref<Node> node, const std::string& text)
{
    std::vector<std::string> texts = TextsIn(node);
    // The text has to equal that of a single node: with "Level" and "5" below it, a node shows "5"
    // but not "Level 5". An expected empty text fits only where no text is shown at all.
    return texts.empty() ? text.empty() : std::ranges::count(texts, text) > 0;
}

static std::string DescribeTexts(const Target& target)
{
    std::string all;
    for (const Ref<Node>& node : target.VisibleMatches())
        for (const std::string& text : TextsIn(node))
            all += (all.empty() ? "'" : ", '") + text + "'";
    return target.text + " reads " + (all.empty() ? "nothing" : all);
}

void ScriptedPlayer::Expect(const Target& target, const std::optional<std::string>& text)
{
    auto fits = [&](const Ref<Node>& node) { return !text || ShowsText(node, *text); };
    WaitUntil(
        [&] { return std::ranges::any_of(target.VisibleMatches(), fits); },
        [&] { return target.VisibleMatches().empty() ? target.WhyNotVisible() : DescribeTexts(target); });
}

void ScriptedPlayer::ExpectNo(const Target& target)
{
    // Gives the node up to five seconds to vanish, so one that is just closing is no failure.
    WaitUntil([&] { return target.VisibleMatches().empty(); },
              [&] { return target.text + " is still there"; });
}

} // namespace app
