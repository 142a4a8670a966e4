#pragma once

#include "framework/core/Singleton.h"
#include "game/flow/GameStyleLogic.h"
#include "game/player/InGameData.h"
#include "game/player/PropConfig.h"
#include "game/rules/Board.h"

namespace game
{

class GameProp;

// Controls the running game: start, save and restore, scoring, props, and the end of stages and games. Rules
// that differ between Classic, Journey and the tutorial are in their GameStyleLogic.
class GameLogic : public Singleton<GameLogic>
{
public:
    GameLogic();

    std::shared_ptr<game::InGameData>& InGameData = game::InGameData::Running(); // nullptr outside a game
    bool IsGameActive = false;                                                   // the board accepts input

    // False if that game has ended, which can happen during each co_await.
    bool IsRunning(const std::shared_ptr<const game::InGameData>& game) const
    {
        return game && game == InGameData;
    }

    static GameStyleLogic& LogicOf(ENumGameStyle style);

    // ---- Starting. CreateGame returns false if another start is pending or no saved game can be continued.
    // Start sequence: CreateGame creates InGameData and shows an interstitial ad. GameState opens
    // GameSceneView, which accepts the game. Its GameManager starts the stage (StartGameAsync):
    // TileGenerator builds the board from a level, and TileManager animates the tiles in. From then on
    // TileDragController handles touch input.
    bool CreateGame(ENumGameStyle style, ENumGameMode mode, EStartPath path, int stage = 1);

    // Starts a new game as chosen in ModeSelectView. If a lost game is still open, it ends first.
    void StartClassic(ENumGameMode mode);

    // Starts the current level, or restores its saved board. Completes with false if no game was started.
    Future<bool> CreateJourneyGame();

    // Whether `entry` is the pending start, which GameSceneView accepts once. False: it was canceled.
    bool IsGameEntryContextCurrent(const std::shared_ptr<game::InGameData>& entry) const;
    bool TryAcceptGameSceneEntry(const std::shared_ptr<game::InGameData>& entry);

    // ---- The saved game of a style. It is saved with each move: if the app is killed, at most the last move
    // is lost.
    std::optional<game::InGameData> TryGetSavedGameData(ENumGameStyle style) const;
    bool HasSavedGame(ENumGameStyle style) const { return TryGetSavedGameData(style).has_value(); }
    void DeleteGameData(ENumGameStyle style);
    void SaveGameData() const;     // the running game, unless no move is left
    void SaveFinishedGame() const; // also when no move is left

    // ---- Scoring. All that changes the running game does nothing without one.
    int RecordMove(const MoveResult& result); // adds score and undo record; returns the praise tier or 0
    void ShowRemoveTileScoreUI(int score, int praise, Vec2 position);
    void AddScore(int score);
    void ShowTopScore();          // sends OnTopScoreChange: the record just set, or the next one to beat
    ModeTopData* TopData() const; // top scores of the running game's mode; nullptr outside Classic

    // ---- End of a stage or game
    void StartStageTimer() { _isStageTimerOn = true; } // play time counts until Halt
    void Halt();                                       // blocks input on the board and stops the stage timer
    void ProcessStageClear();
    void DebugProcessStageComplete(); // debug action: clears the board
    void CountStageClear(game::InGameData& game);
    void ProcessCareerOver();                 // no move is left
    void OfferRelive(game::InGameData& game); // if a revive is possible; else the game is lost
    bool CanShowReliveView() const;
    void OnReliveViewResult(bool relive); // true: the player continues by using a hammer
    void NextStage();
    void RetryStage(bool isRefresh);      // isRefresh: counts the current attempt as failed
    ENumGameStyle EndGame(EEndPath path); // closes its screens; returns its style, Classic without a game

    // ---- Props
    static bool IsOfferedForAd(const GameProp& prop); // a daily free ad is left, and ads are available
    void UseHint();
    void UseUndo();
    void UseShuffle();
    void EnterHammerMode(); // toggles: cancels the mode if it is active
    void UseHammer(int tileId);
    bool IsFreeHintStage() const; // new players get an automatic hint when idle
    void UseFreeHint();
    bool CanEnterPropClickGuide(PropConfig::PropType type) const; // its free use is pending, and possible now
    bool TryEnterPropClickGuide(PropConfig::PropType type);       // highlights the prop

    // ---- Texts and values for screens
    std::string GetModeDesc(ENumGameMode mode) const;
    std::string GetModeScoreTypeDesc(EModeScoreType type) const;
    bool CheckModeCanSelect(ENumGameMode mode) const;
    // Share of players who did worse, 0 to 1. An estimate from the config with random jitter, not measured.
    float GetWinPercent(ENumGameMode mode, int stage) const;

private:
    GameStyleLogic& Style() const { return LogicOf(InGameData->GameStyle); }
    void CheckTopScore();
    bool TryBeginGameStart(ENumGameStyle style, ENumGameMode mode) const;
    Task EnterGameAfterInterstitial(std::shared_ptr<game::InGameData> entry, std::string scene);
    void EnterGame(const std::shared_ptr<game::InGameData>& entry);
    Task PlayCareerOver(bool canRelive);
    void FinalizeLoss(game::InGameData& game);
    void BeginHammerRevive();
    bool TryUseProp(GameProp& prop, void (GameLogic::*use)(), bool isBan = false);
    void ConsumeProp(GameProp& prop);

    std::shared_ptr<game::InGameData> _pendingGameContext; // until GameSceneView has accepted it
    Task _careerOver; // what follows a lost game, until the next one; EndGame stops it
    bool _isStageTimerOn = false;
    bool _isHammerRelive = false; // the next hammer use is the revive of a lost game
};

} // namespace game
