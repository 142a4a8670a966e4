#pragma once

#include "framework/core/Singleton.h"
#include "game/board/props/PropConfig.h"
#include "game/board/rules/Board.h"
#include "game/flow/InGameData.h"

namespace game
{

class GameProp;

// The running game between the menus and the board: how it starts, what it is worth, how it ends.
class GameLogic : public Singleton<GameLogic>
{
public:
    GameLogic();

    std::shared_ptr<game::InGameData>
        InGameData;            // none outside a game. Who waits compares it with what he knew
    bool IsGameActive = false; // the player may touch the board

    // ---- Starting. One start at a time; false: another is under way, or there is nothing to continue.
    bool CreateGame(ENumGameStyle style, ENumGameMode mode, EStartPath path, int stage = 1);
    bool CreateJourneyGame(); // the current level, from its saved board if there is one

    // Between the start and the moment when the game's screen is there, which accepts it once.
    bool IsGameEntryContextCurrent(const std::shared_ptr<game::InGameData>& entry) const;
    bool TryAcceptGameSceneEntry(const std::shared_ptr<game::InGameData>& entry);

    // ---- The saved game of a style
    struct SaveKeys
    {
        const char* game;
        const char* board;
    };
    static std::optional<SaveKeys> KeysOf(ENumGameStyle style); // none: it isn't saved

    std::optional<game::InGameData> TryGetSavedGameData(ENumGameStyle style) const;
    bool HasSavedGame(ENumGameStyle style) const { return TryGetSavedGameData(style).has_value(); }
    void DeleteGameData(ENumGameStyle style);
    void SaveGameData() const; // the running one

    // ---- Scoring
    int
    RecordMove(const Outcome& outcome); // adds its points, keeps it for undo; tells how much praise it earns
    void ShowRemoveTileScoreUI(int score, int praise, Vec2 place);
    int GetStageClearScore(float stageMultiplier) const;

    // ---- The end of a stage, and of a game
    void ProcessStageClear();
    void ProcessCareerOver(); // no move is left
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
    bool
    TryEnterPropClickGuide(PropConfig::PropType type); // shows where a prop is that may be tried for free

    std::string GetModeDesc(ENumGameMode mode) const;

private:
    void AddScore(int score);
    Task PlayCareerOver();
    void TryUseProp(GameProp& prop, int unlockTipsType, std::function<void()> useAction, bool isBan = false);
    void ConsumeProp(GameProp& prop);

    std::shared_ptr<game::InGameData> _pendingGameContext; // on its way to the game's screen
    Task _stageClock;
    Task _careerOver;
};

} // namespace game
