#pragma once

#include "framework/core/Singleton.h"
#include "game/board/rules/Board.h"
#include "game/flow/GameStyleLogic.h"
#include "game/flow/InGameData.h"
#include "game/flow/player/PropConfig.h"

namespace game
{

class GameProp;

// The running game between the menus and the board: how it starts, what it is worth, how it ends. Classic,
// the Journey and the tutorial each have a logic of their own for their special rules.
class GameLogic : public Singleton<GameLogic>
{
public:
    GameLogic();

    // None outside a game. After a wait, compare this pointer with the one from before: another game may run by now.
    std::shared_ptr<game::InGameData> InGameData;
    bool IsGameActive = false; // the player may touch the board

    static GameStyleLogic& LogicOf(ENumGameStyle style);

    // ---- Starting. One start at a time; false: another is under way, or there is nothing to continue.
    // The stations up to the first tile: CreateGame makes InGameData and asks for an advertisement; GameState opens
    // GameSceneView, which accepts the game; its GameManager starts the stage (StartGameAsync), TileGenerator fills
    // the board with a level, and TileManager deals the tiles in. From then on TileDragController hears the finger.
    bool CreateGame(ENumGameStyle style, ENumGameMode mode, EStartPath path, int stage = 1);

    // The current level, from its saved board if there is one. False: no game comes of it.
    Later<bool> CreateJourneyGame();

    // Between the start and the moment when the game's screen is there, which accepts it once.
    bool IsGameEntryContextCurrent(const std::shared_ptr<game::InGameData>& entry) const;
    bool TryAcceptGameSceneEntry(const std::shared_ptr<game::InGameData>& entry);

    // ---- The saved game of a style
    std::optional<game::InGameData> TryGetSavedGameData(ENumGameStyle style) const;
    bool HasSavedGame(ENumGameStyle style) const { return TryGetSavedGameData(style).has_value(); }
    void DeleteGameData(ENumGameStyle style);
    void SaveGameData() const;     // the running one
    void SaveFinishedGame() const; // also when its board has come to its end

    // ---- Scoring
    int RecordMove(const Outcome& outcome); // adds its points, keeps it for undo; gives the praise for it
    void ShowRemoveTileScoreUI(int score, int praise, Vec2 place);
    void AddScore(int score);
    void ShowTopScore();          // the best that this game has set, or the next one that it may beat
    ModeTopData* TopData() const; // the bests that the running game may beat; none outside Classic

    // ---- The end of a stage, and of a game
    void ProcessStageClear();
    void DebugProcessStageComplete(); // at once, for developers
    void CountStageClear();
    void ProcessCareerOver(); // no move is left
    void OfferRelive();       // to go on all the same, where that is possible; else the game is lost
    bool CanShowReliveView() const;
    void OnReliveViewResult(bool relive); // true: a strike of the hammer lets the player go on
    void NextStage();
    void RetryStage(bool isRefresh);
    ENumGameStyle EndGame(EEndPath path);
    void StartStageTimer() { _stageClock.Resume(); }

    // ---- Props
    void UseHint();
    void UseUndo();
    void UseShuffle();
    void EnterHammerMode(); // leaves it when it is on
    void UseHammer(int tileId);
    bool IsFreeHintStage() const; // a beginner gets one by himself
    void UseFreeHint();
    bool TryEnterPropClickGuide(PropConfig::PropType type); // shows a prop that may be tried for free

    // ---- What screens say
    std::string GetModeDesc(ENumGameMode mode) const;
    std::string GetModeScoreTypeDesc(EModeScoreType type) const;
    bool CheckModeCanSelect(ENumGameMode mode) const;
    float GetWinPercent(ENumGameMode mode, int stage) const; // how many players did worse, from 0 to 1

private:
    GameStyleLogic& Style() const { return LogicOf(InGameData->GameStyle); }
    void CheckTopScore();
    void CheckTimesWithoutScore(const ModeTopData& top);
    bool TryBeginGameStart(ENumGameStyle style, ENumGameMode mode) const;
    Task EnterGameAfterInterstitial(std::shared_ptr<game::InGameData> entry, std::string scene);
    void EnterGame(const std::shared_ptr<game::InGameData>& entry);
    void Halt();
    void LogStageEnd(EEndPath path);
    Task PlayCareerOver(bool canRelive);
    void LoseGame();
    void BeginHammerRevive();
    void TryUseProp(GameProp& prop, std::function<void()> useAction, bool isBan = false);
    void ConsumeProp(GameProp& prop);

    std::shared_ptr<game::InGameData> _pendingGameContext; // on its way to the game's screen
    Task _stageClock;
    Task _careerOver;
    bool _isHammerRelive = false; // the next strike brings a lost game back
};

} // namespace game
