#pragma once

#include "engine/tree/Node.h"

// The scene graph and main loop. The host forwards input, calls Frame, then draws. Order within a frame:
//   1. Device::resized, if the screen has changed
//   2. OnStart of new components
//   3. timers in the order in which they are due, then animations
//   4. results from other threads, then tasks that wait for NextFrame
//   5. OnFrame of all components
//   6. until nothing is left to do: OnStart of new components, FrameEnd, deletion of destroyed objects
//   7. layout, then OnResize where a node's size has changed
//   8. Preferences::Save, if SaveAfterFrame was called
namespace engine::Scene
{

// The root node, as large as the canvas. This shows a text, which grows to double size in half a second:
//     Ref<Node> title = Scene::Root().Add("title");
//     title->text = "Hello";
//     title->ScaleTo(2, 0.5f);
Node& Root();

// Sets the names of the draw layers, from back to front. The root is on the first one.
void SetLayers(std::vector<std::string> names);

// All visible nodes in draw order, from back to front.
std::vector<Ref<Node>> VisibleNodes();

// Hit test: the topmost node at a point that takes pointer events, or null.
Ref<Node> HitTest(Vec2 world);

// Raised on every press, before the signals of the pressed node.
Signal<Pointer>& PointerPressed();
bool IsPointerDown(); // true while a finger or the mouse button is down

// Mouse wheel events. Pointer::moved is the drag distance that would scroll equally far.
Signal<Pointer>& Wheel();

// A timer in game time that no object owns. `action` must capture objects as Refs, never `this`.
Task After(float seconds, std::function<void()> action);

// ---- For the host and for tests

void Frame(float seconds);  // runs one frame of that duration
float SecondsToNextTimer(); // seconds until the next timer is due; the host may sleep that long
void Press(Vec2 world, int id = 0);
void Drag(Vec2 world, int id = 0);
void Release(Vec2 world, int id = 0);
void PressBackKey();                // Escape, or the phone's back key: raises Node::backKey of one node
void Type(const std::string& text); // keyboard input for the focused TextField; "\b" deletes, "\n" submits

// Shutdown: destroys all tasks, nodes and services and resets the clocks. A new game can start afterwards.
void End();

} // namespace engine::Scene
