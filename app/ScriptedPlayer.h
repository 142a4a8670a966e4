#pragma once

#include "app/Target.h"
#include "game/rules/Board.h"

namespace app
{

class Host;

// The simulated player that runs the commands of a script: touches and types, and checks what is on the
// screen. Each command waits up to 5 s for its target, then throws a std::runtime_error that says what is
// there instead.
class ScriptedPlayer
{
public:
    static constexpr float MoveSeconds = 0.3f; // default duration of a drag

    explicit ScriptedPlayer(Host& host) : _host(host) {}

    void Wait(float seconds);

    void Tap(const Target& target);
    void Press(const Target& target);
    void Move(const Target& target, float seconds = MoveSeconds);
    void Release();
    void Drag(const Target& from, const Target& to, float seconds = MoveSeconds);

    void Type(const std::string& text);
    void PressBack();
    void SendToBackground();
    void BringToForeground();
    void Restart(); // see Host::Restart

    void ClearStage(); // plays until the board is cleared; throws if no move is left before
    void Lose();       // plays badly until no move is left, which may take several stages

    // Waits until the node is visible and, if `text` is given, it or one of its descendants shows exactly
    // that text.
    void Expect(const Target& target, const std::optional<std::string>& text = {});
    void ExpectNo(const Target& target);

private:
    template <class Condition, class Message> void WaitUntil(Condition condition, Message errorMessage);

    void PlayStage(std::vector<game::Move> (*findMoves)(const game::Board& board));
    void PlayNext(const std::vector<game::Move>& moves);
    void Play(const game::Move& move);
    void CloseAd(); // or waits a second if it has no close button yet

    Host& _host;
    std::optional<Vec2> _finger; // world position of the finger while it is down
};

} // namespace app
