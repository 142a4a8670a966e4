#pragma once

#include "assets/Json.h"
#include "engine/core/Component.h"

namespace engine
{

struct Animations;

// How to make a component, and a copy of it.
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
    bool isBeingMade = false; // its components are not complete: none is called yet
};

Node& AddNode(Node* parent, const std::string& name);
Component& AddComponent(Node& node, std::shared_ptr<const Recipe> recipe);

// The node and all below it, parents before children. Loop over this copy where the game may change the tree
// meanwhile: all nodes in it stay in memory up to the end of the frame.
std::vector<Node*> BranchOf(Node& node);
std::vector<Part*> PartsBelow(const Node& node);

} // namespace engine
