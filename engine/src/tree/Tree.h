#pragma once

#include "assets/Json.h"
#include "engine/tree/Component.h"

namespace engine
{

struct Animations;

// How to create a component: its class and settings. Copies of a node use the same recipe.
struct Recipe
{
    std::string kind;
    Component* (*make)();
    Json settings = Json::object();
};

// A component of a node, and what its callbacks were last told.
struct Part
{
    std::shared_ptr<const Recipe> recipe;
    Component* component = nullptr; // nullptr in the prototype of a template
    bool isVisible = false;         // according to the last OnShow or OnHide
    bool isStarted = false;
    Vec2 size{-1, -1}; // at the last OnResize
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
    bool isBeingMade = false; // its components are still being created: no callbacks yet
};

Node& AddNode(Node* parent, const std::string& name);
Component& AddComponent(Node& node, std::shared_ptr<const Recipe> recipe);

// The node and all below it, parents before children. Loop over this copy where the game may change the tree
// meanwhile: all nodes in it stay in memory up to the end of the frame.
std::vector<Node*> BranchOf(Node& node);
std::vector<Part*> PartsBelow(const Node& node);
bool IsInBranch(const Node& node, const Node& top); // `node` is `top` or below it

} // namespace engine
