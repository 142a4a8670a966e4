#pragma once

#include "engine/tree/Scene.h"
#include <set>

namespace game
{

using namespace engine;

// Checks the layout of a screen: texts that don't fit, are aligned to the wrong side, or overlap a text,
// button or icon; buttons that are too small to touch; anything off screen or below the notch. Each fault
// fails the test once.
class LayoutChecker
{
public:
    void Look(const std::string& where); // checks the top screen; `where` names it in messages
    void Look(const std::string& where, Node& screen);

private:
    // An element that must not overlap any other.
    struct Spot
    {
        enum Kind { Text, Button, Icon } kind;
        std::string name;
        Ref<Node> node;
        Rect area;       // on the canvas
        Ref<Node> plate; // its background, which hides elements behind it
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
