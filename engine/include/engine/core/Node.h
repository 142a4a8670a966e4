#pragma once

#include "engine/core/Font.h"
#include "engine/core/Layout.h"
#include "engine/core/Pointer.h"
#include "engine/core/Signal.h"
#include <optional>

namespace engine
{

class Component;

// All that is to be seen is a tree of nodes. A node is data: write it, and the next frame shows it. Templates
// name the same members. What it does is told by its components.
class Node final : public Object
{
public:
    std::string name;

    // ---- Where it is
    Vec2 position; // of its pivot, seen from its anchor
    Vec2 size;     // what it has more than its anchor spans: all of it when the anchor is a point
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
    float alpha = 1;  // of the whole branch; what can't be seen can still be touched
    std::string idle; // the animation that goes round here while no other is played

    // Cuts the branch off at its edges, less these; but not what has an order of its own.
    std::optional<Edges> clip;

    // ---- What lies on top: by layer, then by order, then by place in the tree
    std::string layer; // empty: the parent's
    int order = 0;     // comes on top of the parent's, but counts anew where a layer is named

    // ---- Its children, and itself among its siblings
    Layout layout;
    bool hugsWidth = false; // as wide, as high as its text or the children that it lays out
    bool hugsHeight = false;
    bool placed = true; // by its parent's layout
    float share = 0;    // of the room that is left over in its parent's row or column

    // ---- The pointer. A press goes to the topmost node there that blocks or was ever listened to, and
    // climbs from it to the first with listeners. Drags climb on their own. Who has them keeps them up to the
    // release, wherever that is.
    bool blocks = false;
    bool usable = true; // false: still takes presses, but is never clicked
    Signal<Pointer> pressed, released;
    Signal<Pointer> dragged; // at every move
    Signal<Pointer> left;    // still down, but no longer over it
    Signal<Pointer> clicked; // pressed and released on it; no other node was dragged by 20 units

    // ---- Changes over time. A new one stops the one that is under way on the same member, and with it the
    // flow that waits for it. They run on hidden nodes, too.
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

    // A small effect (sparks, petals) flies up here and ends with its last piece. drawing/Effect.h tells what
    // its asset holds.
    Task Emit(const std::string& effect);

    // ---- Whether it is there. A hidden branch is not drawn, not touched, and its components rest.
    void Show(bool shown = true); // OnShow and OnHide run within the call; "shown" in templates
    void Hide() { Show(false); }
    bool Shown() const;   // itself
    bool Visible() const; // and everything above it

    // ---- The tree. A node is called by as much of the end of its path as makes it the only one below this:
    // "btn_close", "panel/btn_close". The full path always does. Hidden ones are found, too.
    Ref<Node> Child(const std::string& path) const; // an error when there is none
    template <class T> Ref<T> Child(const std::string& path) const;
    Ref<Node> FindChild(const std::string& path) const; // may be missing
    std::vector<Ref<Node>> FindAll(const std::string& name) const;
    std::vector<Ref<Node>> Children() const;
    Ref<Node> Parent() const;

    Ref<Node> Add(const std::string& name);
    Ref<Node> AddTemplate(const std::string& path); // see assets/Register.h
    Ref<Node> Copy() const; // beside it, with all data as it is now; its components start afresh
    Ref<Node> CopyInto(Ref<Node> parent) const;
    void MoveInto(Ref<Node> parent); // keeps its position, rotation and scale
    void LiftInto(Ref<Node> parent); // keeps its place on the screen
    int Index() const;
    void SetIndex(int index); // 0 is drawn first; past the end is the end
    void ToFront();
    void ToBack() { SetIndex(0); }

    // From now on nothing of it runs, is found, or takes room. At the end of the frame it is gone.
    void Destroy();
    void DestroyNow(); // is gone when the call returns

    // ---- Its components
    template <class T> Ref<T> Add();
    template <class T> Ref<T> Get() const;                 // none when there is none
    template <class T> Ref<T> GetAbove() const;            // the nearest, its own first
    template <class T> std::vector<Ref<T>> GetAll() const; // in the whole branch, hidden or not

    // ---- Places, always up to date. World points are seen from the middle of the canvas.
    Vec2 WorldPosition() const;
    void SetWorldPosition(Vec2 world);
    Vec2 ToWorld(Vec2 local) const; // local points are seen from the pivot
    Vec2 ToLocal(Vec2 world) const;
    Rect Area() const;          // its real size, as a local rectangle
    void SetWidth(float width); // to that real size, whatever it hangs on
    void SetHeight(float height);
    Edges Margins() const; // between what its anchor spans and its own sides
    void SetMargins(Edges margins);
    Vec2 TextSize(float width = 0) const; // what its text takes, wrapped at that width; 0: not wrapped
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
