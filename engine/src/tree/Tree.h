#pragma once

#include "assets/Json.h"
#include "engine/core/Component.h"

namespace engine
{

struct Animations;

// What it takes to make a component, and another one like it.
struct Recipe
{
    std::string kind;
    Component* (*make)();
    Json settings = Json::object();
};

// A component in its place.
struct Part
{
    std::shared_ptr<const Recipe> recipe;
    Component* component = nullptr; // none in the pattern of a template
    bool isVisible = false;         // as far as it has been told
    bool isStarted = false;
    Vec2 size{-1, -1}; // as far as it has been told
};

struct Node::Tree
{
    Node* parent = nullptr;
    std::vector<Node*> children;
    std::vector<std::unique_ptr<Part>> parts;
    std::string templatePath; // on the top node of a template
    std::shared_ptr<const Animations> animations;
    Task playing;
    bool shown = true;
    bool isBeingMade = false; // its components are not complete: nobody sees it yet
};

Node& AddNode(Node* parent, const std::string& name);
Component& AddComponent(Node& node, std::shared_ptr<const Recipe> recipe);

// With the node itself, parents before children. What the game may change meanwhile is gone through in such a
// list: all that is in it stays in memory up to the end of the frame.
std::vector<Node*> BranchOf(Node& node);
std::vector<Part*> PartsBelow(const Node& node);

} // namespace engine
