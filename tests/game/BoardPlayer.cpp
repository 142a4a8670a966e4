#include "BoardPlayer.h"

#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/board/TileManager.h"
#include "game/flow/GameLogic.h"
#include "game/player/PlayerData.h"

namespace game
{

void ShowBoard(const Board& board)
{
    GameManager::Instance->board = board;
    GameManager::Instance->Tiles().ClearAllTiles();
    GameManager::Instance->Tiles().ShowBoard();
}

void BoardPlayer::Begin()
{
    Wait(0.5f);
    GameLogic& logic = GameLogic::Instance();
    if (logic.HasSavedGame(ENumGameStyle::Classic))
        logic.CreateGame(ENumGameStyle::Classic, ENumGameMode::Continue, EStartPath::Continue);
    else
        logic.CreateGame(ENumGameStyle::Classic, ENumGameMode::Easy, EStartPath::Play);
}

void BoardPlayer::Restart()
{
    GamePlayer::Restart();
    Begin();
}

void BoardPlayer::WaitForBoard()
{
    for (int i = 0; i < 200 && !GameLogic::Instance().IsGameActive; ++i)
        Scene::Frame(0.05f);
    ASSERT_TRUE(GameLogic::Instance().IsGameActive) << "no board was dealt";
}

bool BoardPlayer::FinishMove()
{
    for (int i = 0; i < 100 && GameManager::Instance->isTileAction && GameLogic::Instance().IsGameActive; ++i)
        Scene::Frame(0.05f);
    return GameLogic::Instance().IsGameActive;
}

void BoardPlayer::ClearStage()
{
    WaitForBoard();
    int stage = GameLogic::Instance().InGameData->Stage;
    for (int i = 0; i < 100 && FinishMove(); ++i)
    {
        FollowGuide();
        Play(GoodMove());
    }
    Wait(3);
    ASSERT_EQ(GameLogic::Instance().InGameData->Stage, stage + 1) << "lost stage " << stage;
    WaitForBoard();
}

bool BoardPlayer::ClosePopup()
{
    for (const char* button : {"JourneyItemUnlockView/card/btn_Continue",
                               "NewObsUnlockView/card/btn_Continue", "RatingView/card/kivo_rating/btn_close",
                               "JourneyUnlockView/card/btn_close", "NotificationRequestView/card/btn_close"})
        if (Sees(button))
            return Tap(button), true;
    return false;
}

void BoardPlayer::FollowGuide()
{
    Wait(0.3f); // until a popup takes input
    for (int i = 0; i < 3 && ClosePopup(); ++i)
        Wait(0.5f);
    if (!GameManager::Instance->IsPropClickGuideStage())
        return;
    Tap("obj_" + PlayerData::Instance().GetProp(GameManager::Instance->PropClickGuideType())->PropName());
    Wait(1);
    if (GameManager::Instance->IsHammerSelectMode())
        TapCell(TheBoard().Find(GoodMove().tile)->cell);
    ASSERT_FALSE(GameManager::Instance->IsInMask() && !GameManager::Instance->IsHintStage());
    Wait(1.5f);
}

Vec2 BoardPlayer::WorldOf(Cell cell)
{
    const TileManager& tiles = GameManager::Instance->Tiles();
    return tiles.node.ToWorld(tiles.GridToUIPosition(cell));
}

void BoardPlayer::TapCell(Cell cell)
{
    Scene::Press(WorldOf(cell));
    Scene::Frame(0.02f);
    Scene::Release(WorldOf(cell));
    Scene::Frame(0.02f);
}

void BoardPlayer::Play(const Move& move)
{
    Cell from = TheBoard().Find(move.tile)->cell, partner = TheBoard().Find(move.partner)->cell;
    Vec2 start = WorldOf(from), end = WorldOf(from + OffsetOf(move.direction) * move.distance);
    Scene::Press(start);
    for (float part : {0.3f, 0.7f, 1.0f})
    {
        if (move.distance)
            Scene::Drag(Lerp(start, end, part));
        Scene::Frame(0.02f);
    }
    Scene::Release(end);
    Scene::Frame(0.02f);
    if (GameManager::Instance->IsMultipleSelectMode())
        TapCell(partner);
}

std::vector<Move> BoardPlayer::AllMovesOf(const Board& board)
{
    std::vector<Move> moves;
    for (const Piece* piece : board.Pieces())
    {
        for (const Piece* partner : board.FindMatches(*piece))
            moves.push_back({.tile = piece->id, .partner = partner->id});
        for (int towards = 1; towards <= 4; ++towards)
        {
            Slide slide = board.FindSlide(*piece, TileDirection(towards));
            for (int distance = 1; distance <= slide.maxDistance; ++distance)
                for (const Piece* partner : board.FindMatchesAfter(slide, distance))
                    moves.push_back({piece->id, partner->id, TileDirection(towards), distance});
        }
    }
    return moves;
}

Move BoardPlayer::GoodMove() const
{
    Move best;
    int most = -1;
    for (const Move& move : AllMoves())
    {
        Board next = TheBoard();
        next.Play(move);
        int left = next.GetTileCount() ? next.CheckLeftCount() : 1000;
        if (left > most)
            most = left, best = move;
    }
    return best;
}

void BoardPlayer::ExpectConsistentBoard() const
{
    std::vector<Ref<Tile>> tiles = Scene::Root().GetAll<Tile>();
    std::erase_if(tiles, [](const Ref<Tile>& tile) {
        return GameManager::Instance->Tiles().TileOf(tile->ID()) != tile; // being removed
    });
    EXPECT_EQ(tiles.size(), TheBoard().Pieces().size());
    for (const Ref<Tile>& tile : tiles)
    {
        const Piece* piece = TheBoard().Find(tile->ID());
        ASSERT_TRUE(piece);
        EXPECT_EQ(tile->GetPiece().face, piece->face);
        EXPECT_LT(Length(tile->node.position - GameManager::Instance->Tiles().GridToUIPosition(piece->cell)),
                  0.01f);
    }

    GridSaveData saved;
    auto keys = *GameLogic::LogicOf(GameLogic::Instance().InGameData->GameStyle).Keys();
    ASSERT_TRUE(FromJson(App::LocalStorage->GetData(keys.board, ""), saved));
    GridSaveData now = TheBoard().Save();
    saved.saveTime.clear();
    EXPECT_TRUE(ToJson(saved) == ToJson(now));
}

} // namespace game
