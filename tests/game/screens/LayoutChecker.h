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
    void Check(const std::string& where); // checks the top screen; `where` names it in messages
    void Check(const std::string& where, Node& screen);

private:
    // An element that must not overlap any other.
    struct Element
    {
        enum Kind { Text, Button, Icon } kind;
        std::string name;
        Ref<Node> node;
        Rect area;       // on the canvas
        Ref<Node> plate; // its background, which hides elements behind it
        bool scrolls = false;
    };

    struct Inherited
    {
        std::string path;
        Ref<Node> plate;
        float alpha = 1;
        bool scrolls = false;
    };

    void Visit(Node& node, Inherited inherited);
    void CheckText(Element element, bool isSeen);
    void CheckButton(Element element);
    void Add(const Element& element);
    Vec2 Measure(const Element& text);
    void Report(const Element& element, const std::string& fault);

    static bool Collide(const Element& lower, const Element& upper);

    std::string _where;
    std::vector<Element> _elements; // from the back to the front
    std::set<std::string> _reported;
};

} // namespace game
