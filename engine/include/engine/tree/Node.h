#pragma once

#include "engine/tasks/Signal.h"
#include "engine/tree/Font.h"
#include "engine/tree/Layout.h"
#include "engine/tree/Pointer.h"
#include <optional>

namespace engine
{

class Component;

// A node of the scene graph, the tree of everything on the screen. Nodes are plain data: a changed member
// shows in the next frame. Templates use the same member names. Components add behavior.
class Node final : public Object
{
public:
    std::string name;

    // ---- Transform
    Vec2 position; // of the pivot, relative to the anchor
    Vec2 size;     // added to the size of the anchor area; the full size if the anchor is a point
    Anchor anchor;
    Vec2 pivot{0.5f, 0.5f};
    float rotation = 0; // degrees, counter-clockwise
    float scale = 1;
    bool mirrored = false; // flipped horizontally; texts stay readable

    // ---- Appearance; the text is drawn over the sprite
    std::string sprite; // asset path of the image; "white" is a plain white rectangle
    Color color;        // tints the sprite
    Edges slices;       // 9-slice borders, which keep their width when the sprite is stretched
    Vec2 fill{1, 1};    // visible part, from the lower left (progress bar); keeps the 9-slice borders
    bool keepsAspectRatio = false; // of the sprite, instead of stretching it
    std::string text;              // may contain <color=#RRGGBB>..</color> and line breaks
    Font font;
    float alpha = 1; // opacity, multiplied with that of the parent; transparent nodes still take presses
    std::string idleAnimation; // name of the animation that loops while no other is playing

    // Clips the descendants to the node's area minus these insets, except those that set `order` or `layer`.
    std::optional<Edges> clip;

    // ---- Draw order (z-order): by layer, then by order, then by position in the tree
    std::string layer; // a name from Scene::SetLayers; empty: the parent's layer
    int order = 0;     // relative to the parent's order, or to 0 if the node sets a layer

    // ---- Layout of the children, and of the node itself in its parent's layout
    Layout layout;
    bool fitsWidth = false; // to the text, or to the children if there is a layout
    bool fitsHeight = false;
    Vec2 maxSize;         // limit for fitsWidth and fitsHeight; 0: unlimited
    bool inLayout = true; // false: the parent's layout ignores this node
    float grow = 0;       // weight for the spare room of the parent's row or column, like CSS flex-grow

    // ---- Pointer events. The hit test finds the topmost node that sets `blocksPointer` or ever had
    // listeners. From there, the event bubbles up to the nearest node with listeners for it; presses and
    // drags do so separately. That node captures the pointer until it is released.
    bool blocksPointer = false; // hides the nodes behind it from the hit test, even without listeners
    bool clickable = true;      // false: still takes presses, but `clicked` is not raised
    Signal<Pointer> pressed, released;
    Signal<Pointer> dragged; // on every move while pressed
    Signal<Pointer> left;    // moved off the node while pressed
    Signal<Pointer> clicked; // pressed and released on the node, unless another node was dragged meanwhile

    // Escape, or the phone's back key. Only the topmost visible node that ever had listeners gets it, so that
    // a popup takes it from everything below. Nodes that are covered are skipped; a small window covers none.
    Signal<> backKey;

    // ---- Animations (tweens) of members. Starting one stops the running one of the same member, and the
    // component tasks that wait for it. They run on hidden nodes, too.
    Task MoveTo(Vec2 to, float seconds, Ease ease = OutQuad);
    Task ScaleTo(float to, float seconds, Ease ease = OutQuad);
    Task RotateTo(float degrees, float seconds, Ease ease = OutQuad);
    Task FadeTo(float to, float seconds, Ease ease = OutQuad);
    template <class Value>
    Task AnimateMember(Value Node::* member, std::type_identity_t<Value> to, float seconds,
                       Ease ease = OutQuad);

    // Moves along a smooth curve through all points, starting at the first.
    Task MoveAlong(std::vector<Vec2> world, float seconds, Ease ease = OutQuad);

    // Plays an animation that the node's template defines; stops the one that is playing.
    Task Play(const std::string& animation, float speed = 1);
    float LengthOf(const std::string& animation) const; // duration in seconds

    // Plays a particle effect; completes with the last particle. File format: engine/src/drawing/Effect.h.
    Task Emit(const std::string& effect);

    // ---- Visibility. Hidden nodes and their descendants are not drawn, and get no OnFrame and no input, but
    // one that is hidden while it is pressed still gets `dragged` and `released`.
    void Show(bool shown = true); // calls OnShow and OnHide before it returns; "shown" in templates
    void Hide() { Show(false); }
    bool Shown() const;   // the node's own flag
    bool Visible() const; // the node and all its ancestors are shown

    // ---- The tree. Paths are relative to this node. The end of a path is enough if it is unique below this
    // node: "btn_close", "panel/btn_close". Otherwise the lookup throws. Hidden nodes are found, too.
    Ref<Node> Child(const std::string& path) const; // throws if missing
    template <class T> Ref<T> Child(const std::string& path) const;
    Ref<Node> FindChild(const std::string& path) const; // null if missing
    std::vector<Ref<Node>> FindAll(const std::string& name) const;
    std::vector<Ref<Node>> Children() const;
    Ref<Node> Parent() const;

    Ref<Node> Add(const std::string& name);
    Ref<Node> AddTemplate(const std::string& path); // adds an instance; see templates/Template.h
    Ref<Node> Copy() const; // adds a copy as a sibling: same data, but newly constructed components
    Ref<Node> CopyInto(Ref<Node> parent) const;
    void Reparent(Ref<Node> parent); // changes the parent; keeps the local position, rotation and scale
    void ReparentInPlace(Ref<Node> parent); // changes the parent; keeps the place on the screen
    int Index() const;
    void SetIndex(int index); // among its siblings; 0 is drawn first; clamped to the last
    void BringToFront();
    void SendToBack() { SetIndex(0); }

    // Destroys the node and its descendants. Their tasks stop at once, and lookups and layouts skip them;
    // they are deleted at the end of the frame.
    void Destroy();
    void DestroyNow(); // the same, but Refs are invalid as soon as the call returns

    // ---- Components
    template <class T> Ref<T> Add();
    template <class T> Ref<T> Get() const;                 // null if missing
    template <class T> Ref<T> GetInAncestors() const;      // from the node or its nearest ancestor with one
    template <class T> std::vector<Ref<T>> GetAll() const; // including all descendants, even hidden ones

    // ---- Coordinates, computed on every call. World coordinates are relative to the center of the canvas.
    Vec2 WorldPosition() const;
    void SetWorldPosition(Vec2 world);
    Vec2 ToWorld(Vec2 local) const; // local coordinates are relative to the pivot
    Vec2 ToLocal(Vec2 world) const;
    Rect Area() const;          // the node's rectangle in local coordinates
    Rect WorldArea() const;     // its bounding box in world coordinates
    void SetWidth(float width); // sets the resulting width, whatever the anchor
    void SetHeight(float height);
    Edges Margins() const; // distances from the sides of the anchor area to those of the node
    void SetMargins(Edges margins);
    Vec2 TextSize(float width = 0) const; // size of the text when wrapped at that width; 0: not wrapped
    void LayOutNow();                     // lays out this subtree now instead of before drawing

private:
    friend struct Engine;
    struct Tree;

    Node();
    ~Node() override;
    void StopAnimationOf(const void* member);
    Task StartTween(const void* member, float seconds, std::function<void(float)> step, Ease ease);
    Component* Attach(std::string_view kind, Component* (*make)());
    std::vector<Component*> Components() const;
    std::vector<Component*> ComponentsBelow() const;

    std::unique_ptr<Tree> _tree;
};

template <class Value>
Task Node::AnimateMember(Value Node::* member, std::type_identity_t<Value> to, float seconds, Ease ease)
{
    StopAnimationOf(&(this->*member)); // and leaves the member at its current value
    auto step = [this, member, from = this->*member, to](float part) {
        this->*member = Lerp(from, to, part);
    };
    return StartTween(&(this->*member), seconds, step, std::move(ease));
}

} // namespace engine
