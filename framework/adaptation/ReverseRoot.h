#pragma once

#include "framework/core/Names.h"

namespace game
{

// Mirrors its branch when the language is written from right to left. Each screen gets one. Texts stay
// readable by themselves, and nodes with a KeepReverse stay as they were drawn.
class ReverseRoot : public Component
{
public:
    ReverseRoot();

    void Reverse() { Mirror(true); }
    void Revert() { Mirror(false); }

private:
    void Mirror(bool reverse);

    bool _alreadyReverse = false;
};

// Below a ReverseRoot: not to be mirrored.
class KeepReverse : public Component
{
};

// The same for nodes that are added to a branch that is mirrored already.
class KeepReverseWhenAdded : public Component
{
public:
    KeepReverseWhenAdded();
};

// Where a movement to `to` ends in the current language.
Vec2 FixRTL(Vec2 to);

} // namespace game
