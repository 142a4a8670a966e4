#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Mirrors its node and all nodes below for right-to-left languages: the root of a screen's template usually
// has one. Texts stay readable, and nodes with a KeepReverse component are not mirrored. A part that can also
// be used within another ReverseRoot sets "isSubRoot" there, as it would be turned back otherwise. Don't copy
// a node with a ReverseRoot, as the copy would be turned back, too: copy the nodes below it.
class ReverseRoot : public Component
{
public:
    ReverseRoot();

    void Reverse() { Mirror(true); }
    void Revert() { Mirror(false); }

private:
    void Mirror(bool reverse);

    const bool _isSubRoot = Setting("isSubRoot", false);
    bool _alreadyReverse = false;
};

// Excludes its node from mirroring by a ReverseRoot above.
class KeepReverse : public Component
{
};

// The same for nodes that are added after the ReverseRoot has mirrored its nodes.
class KeepReverseWhenAdded : public Component
{
public:
    KeepReverseWhenAdded();
};

// Sets the reading direction for everything that is created from then on, for apps that translate their texts
// themselves. nullopt: that of App::Localization's current language.
void SetRightToLeft(std::optional<bool> isRightToLeft);

// Mirrors the x coordinate if the texts are read from right to left.
Vec2 FixRTL(Vec2 to);

} // namespace game
