#pragma once

#include "engine/core/Font.h"
#include "engine/core/Layout.h"
#include "engine/core/Pointer.h"
#include "engine/core/Signal.h"
#include <optional>

namespace engine
{

class Component;

// Everything on the screen is a tree of nodes. A node is data: change a member, and the next frame shows it.
// Templates use the same names. Its behaviour is in its components.
class Node final : public Object
{
public:
    std::string name;

    // ---- Where it is
    Vec2 position; // of the pivot, relative to the anchor
    Vec2 size;     // added to the size that the anchor spans; with a point as anchor, all of it
    Anchor anchor;
    Vec2 pivot{0.5f, 0.5f};
    float rotation = 0; // degrees, counter-clockwise
    float scale = 1;
    bool mirrored = false; // left and right; texts stay readable

    // ---- What it shows, the text over the picture
    std::string sprite;      // path of the picture; "white" is a plain one
    Color color;             // tints the sprite
    Edges slices;            // borders of the sprite that keep their width when it is stretched
    Vec2 fill{1, 1};         // the part of the sprite that shows, from the lower left; keeps its slices
    bool keepsShape = false; // the sprite is fitted into the node instead of being stretched
    std::string text;        // may hold <color=#RRGGBB>..</color> and line ends
    Font font;
    float alpha = 1;  // of the whole branch; a transparent node can still be touched
    std::string idle; // the animation that loops while no other is played

    // Clips the branch at its edges, less these. Nodes with an order or a layer of their own are not clipped.
    std::optional<Edges> clip;

    // ---- Which node is drawn on top: by layer, then by order, then by place in the tree
    std::string layer; // empty: the parent's
    int order = 0;     // added to the parent's, but starts at 0 where a layer is named

    // ---- Its children, and itself among its siblings
    Layout layout;
    bool hugsWidth = false; // as wide or high as its text, or as the children that it lays out
    bool hugsHeight = false;
    Vec2 hugsUpTo;      // the greatest width and height then; 0: as great as it takes
    bool placed = true; // by its parent's layout
    float share = 0;    // of the room that is left over in its parent's row or column

    // ---- The pointer. A press goes to the topmost node there that blocks or ever had listeners, and climbs
    // from it to the first with listeners. Drags climb on their own. The node that gets them keeps them up to
    // the release, wherever that is.
    bool blocks = false;
    bool usable = true; // false: still takes presses, but is never clicked
    Signal<Pointer> pressed, released;
    Signal<Pointer> dragged; // at every move
    Signal<Pointer> left;    // still down, but no longer over the node
    Signal<Pointer> clicked; // pressed and released on it; no other node was dragged by 20 units

    // ---- Changes over time. A new one stops the one that is under way on the same member, and with it the
    // task that waits for it. They run on hidden nodes, too.
    Task MoveTo(Vec2 to, float seconds, Ease ease = OutQuad);
    Task ScaleTo(float to, float seconds, Ease ease = OutQuad);
    Task TurnTo(float degrees, float seconds, Ease ease = OutQuad);
    Task FadeTo(float to, float seconds, Ease ease = OutQuad);
    template <class Value>
    Task Change(Value Node::* member, std::type_identity_t<Value> to, float seconds, Ease ease = OutQuad);

    // Smoothly through all points, from the first.
    Task MoveAlong(std::vector<Vec2> world, float seconds, Ease ease = OutQuad);

    // An animation that its template describes. Only one plays at a time.
    Task Play(const std::string& animation, float speed = 1);
    float LengthOf(const std::string& animation) const; // seconds, also on a hidden node

    // Plays a small effect (sparks, petals) here, up to its last piece. drawing/Effect.h describes its asset.
    Task Emit(const std::string& effect);

    // ---- Visibility. A hidden branch is not drawn, can't be touched, and its components rest.
    void Show(bool shown = true); // OnShow and OnHide run within the call; "shown" in templates
    void Hide() { Show(false); }
    bool Shown() const;   // itself
    bool Visible() const; // and everything above it

    // ---- The tree. Paths begin below this node. Their end is enough if only one node there has it:
    // "btn_close", "panel/btn_close". Hidden nodes are found, too.
    Ref<Node> Child(const std::string& path) const; // an error when there is none
    template <class T> Ref<T> Child(const std::string& path) const;
    Ref<Node> FindChild(const std::string& path) const; // may be missing
    std::vector<Ref<Node>> FindAll(const std::string& name) const;
    std::vector<Ref<Node>> Children() const;
    Ref<Node> Parent() const;

    Ref<Node> Add(const std::string& name);
    Ref<Node> AddTemplate(const std::string& path); // see assets/Register.h
    Ref<Node> Copy() const; // a sibling with all data as it is now; its components start afresh
    Ref<Node> CopyInto(Ref<Node> parent) const;
    void MoveInto(Ref<Node> parent); // keeps its position, rotation and scale
    void LiftInto(Ref<Node> parent); // keeps its place on the screen
    int Index() const;
    void SetIndex(int index); // 0 is drawn first; past the end is the end
    void ToFront();
    void ToBack() { SetIndex(0); }

    // From now on nothing in the branch runs, is found, or takes room. At the end of the frame it is deleted.
    void Destroy();
    void DestroyNow(); // deleted when the call returns

    // ---- Its components
    template <class T> Ref<T> Add();
    template <class T> Ref<T> Get() const;                 // null when there is none
    template <class T> Ref<T> GetAbove() const;            // of this node, or else of the nearest above
    template <class T> std::vector<Ref<T>> GetAll() const; // in the whole branch, hidden or not

    // ---- Positions, always up to date. World points are relative to the middle of the canvas.
    Vec2 WorldPosition() const;
    void SetWorldPosition(Vec2 world);
    Vec2 ToWorld(Vec2 local) const; // local points are relative to the pivot
    Vec2 ToLocal(Vec2 world) const;
    Rect Area() const;          // its real size, as a local rectangle
    Rect WorldArea() const;     // the same on the canvas, also where it is mirrored
    void SetWidth(float width); // sets the real size, whatever the anchor
    void SetHeight(float height);
    Edges Margins() const; // between the anchor's area and its own sides
    void SetMargins(Edges margins);
    Vec2 TextSize(float width = 0) const; // of its text, wrapped at that width; 0: not wrapped
    void LayOutNow();                     // this branch; otherwise once a frame, before drawing

private:
    friend struct Engine;
    struct Tree;

    Node();
    ~Node() override;
    void StopChangeOf(const void* member);
    Task RunChange(const void* member, float seconds, std::function<void(float)> step, Ease ease);
    Component* Attach(std::string_view kind, Component* (*make)());
    std::vector<Component*> Components() const;
    std::vector<Component*> ComponentsBelow() const;

    std::unique_ptr<Tree> _tree;
};

template <class Value>
Task Node::Change(Value Node::* member, std::type_identity_t<Value> to, float seconds, Ease ease)
{
    StopChangeOf(&(this->*member)); // which brings it up to date
    auto step = [this, member, from = this->*member, to](float part) { this->*member = Mix(from, to, part); };
    return RunChange(&(this->*member), seconds, step, std::move(ease));
}

} // namespace engine
