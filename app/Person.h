#pragma once

#include "app/Target.h"
#include "game/board/rules/Board.h"

namespace app
{

class Host;

// Plays as a person does: with one finger, and with eyes that wait up to five seconds for what they look for.
// What can't be done or seen is a std::runtime_error that says what is there instead.
class Person
{
public:
    static constexpr float MoveSeconds = 0.3f; // of a finger, where nothing else is said

    explicit Person(Host& host) : _host(host) {}

    void Wait(float seconds);

    void Tap(const Target& target);
    void Press(const Target& target);
    void Move(const Target& target, float seconds = MoveSeconds);
    void Release();
    void Drag(const Target& from, const Target& to, float seconds = MoveSeconds);

    void Type(const std::string& text);
    void PressBack();
    void PutAway(); // the phone, into a pocket
    void TakeOut();
    void Restart(); // the game, after it was killed

    void ClearStage(); // an error when no move is left before
    void Lose();       // plays so badly that no move is left, be it some stages later

    // Some text in it reads exactly so, where one is given.
    void Expect(const Target& target, const std::optional<std::string>& text = {});
    void ExpectNo(const Target& target);

private:
    template <class Condition, class Complaint> void Await(Condition condition, Complaint complaint);

    void PlayStage(std::vector<game::Move> (*plan)(const game::Board& board));
    void Play(const game::Move& move);

    Host& _host;
    std::optional<Vec2> _finger; // where it lies on the screen
};

} // namespace app
