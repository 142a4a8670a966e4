#pragma once

#include "assets/Json.h"
#include "engine/core/Component.h"

namespace engine
{

// A component, with all that is needed to make another one like it.
struct Part
{
    Component* component;
    std::string kind;
    Component* (*make)();
    Json settings;
};

struct Node::Tree
{
    Node* parent = nullptr;
    std::vector<Node*> children;
    std::vector<Part> parts;
    Json animations = Json::object();
    std::string templatePath; // on the top node of a template
    bool shown = true;
    Task playing;
};

} // namespace engine
