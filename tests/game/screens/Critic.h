#pragma once

#include "engine/core/Scene.h"
#include <set>

namespace game
{

using namespace engine;

// Looks at a screen for what a player would call ugly or can't reach: texts that don't fit, that begin on the wrong
// side, or that touch one another, a button or a picture; buttons that are too small for a finger; and whatever of
// these is not all on the screen, or lies below its notch. Each fault fails the test once.
class Critic
{
public:
    void Look(const std::string& where); // at the topmost screen; that name is for the faults
    void Look(const std::string& where, Node& screen);

private:
    // Something that nothing else may lie on.
    struct Spot
    {
        enum Kind { Text, Button, Icon } kind;
        std::string name;
        Ref<Node> node;
        Rect area;       // on the canvas
        Ref<Node> plate; // on which it lies, and which hides what is below
        bool scrolls = false;
    };

    struct Above
    {
        std::string path;
        Ref<Node> plate;
        float alpha = 1;
        bool scrolls = false;
    };

    void Visit(Node& node, Above above);
    void JudgeText(Spot spot, bool isSeen);
    void JudgeButton(Spot spot);
    void Add(const Spot& spot);
    Vec2 Measure(const Spot& text);
    void Blame(const Spot& spot, const std::string& fault);

    static bool Clash(const Spot& lower, const Spot& upper);

    std::string _where;
    std::vector<Spot> _spots; // from the back to the front
    std::set<std::string> _blamed;
};

} // namespace game
