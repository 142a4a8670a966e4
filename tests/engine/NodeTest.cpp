/*
 * Covers what a node does without being drawn: finding children by path, building from templates,
 * copying, moving between parents, layout, and playing animations. Many tests start from the
 * template Bar, whose nodes, Counter component and animations come from the templates folder; the
 * fixture adds that folder and registers Counter before a template is used. Time passes only
 * through player.Wait, so animations can be checked shortly before and after they should end.
 */
#include "EngineTest.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/templates/Template.h"
#include <cmath>

namespace engine
{

struct Range
{
    int from = 1, to = 2;
    // Hands each member to the visitor under its template name. A member that the template leaves
    // out keeps its default, as from does in RedBar.
    void Fields(auto& field) { field("from", from), field("to", to); }
};

class Counter : public Component
{
public:
    // The members are filled while the component is constructed: settings from the template or
    // else the default given here, nodes by their path. Child throws if nothing matches, which
    // makes a template without a label fail; FindChild leaves the Ref empty instead.
    int count = Setting("count", 1);
    Range range = Setting("range", Range());
    Ref<Node> label = Child("label");
    Ref<Node> glow = FindChild("glow"); // may be missing
};

struct NodeTest : EngineTest
{
    NodeTest()
    {
        Register<Counter>();
        Assets::AddFolder("templates");
    }

    // Returns an empty string if nothing was thrown, so comparing with a message also fails when
    // the error is missing.
    static std::string ErrorOf(const std::function<void()>& action)
    {
        try
        {
            action();
        }
        catch (const std::exception& error)
        {
            return error.what();
        }
        return "";
    }
};

TEST_F(NodeTest, ChildIsFoundByTheEndOfItsPath)
{
    Ref<Node> bar = Scene::Root().AddTemplate("Bar");
    // The end of a path is enough as long as it fits one node; icon alone fits two and is an
    // error.
    EXPECT_EQ(bar->Child("gem/icon"), bar->Child("right/gem/icon"));
    EXPECT_EQ(bar->Child("label")->text, "direct"); // an exact path wins over right/gem/label
    EXPECT_FALSE(bar->FindChild("nobody"));
    EXPECT_EQ(ErrorOf([&] { bar->Child("icon"); }),
              "Bar: 'icon' below Bar could be left/icon or right/gem/icon");
    EXPECT_EQ(ErrorOf([&] { bar->Child("btn"); }), "Bar: no 'btn' below Bar");
    EXPECT_EQ(ErrorOf([&] { bar->Child<Counter>("left"); }), "Bar: Bar/left has no Counter");
}

TEST_F(NodeTest, TemplateOverridesTheOneItUses)
{
    Ref<Node> bar = Scene::Root().AddTemplate("RedBar");
    EXPECT_EQ(bar->color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(bar->Child("label")->text, "red");
    EXPECT_EQ(bar->Child("label")->font.size, 30); // kept from the base template
    EXPECT_FALSE(bar->FindChild("left"));          // null in a template removes a node
    EXPECT_EQ(bar->Get<Counter>()->count, 5);
    EXPECT_EQ(bar->Get<Counter>()->range.to, 9);
    EXPECT_EQ(bar->Get<Counter>()->range.from, 1);
}

TEST_F(NodeTest, TemplateErrorsNameTemplateAndNode)
{
    auto error = [](std::string path) { return ErrorOf([&] { Scene::Root().AddTemplate(path); }); };
    EXPECT_EQ(error("Nowhere"), "no template Nowhere");
    // Only the start is compared, as the rest of the message describes the syntax error itself.
    EXPECT_TRUE(error("WrongText").starts_with("WrongText: line 2, column 1: ")) << error("WrongText");
    EXPECT_EQ(error("WrongValue"), "WrongValue: WrongValue can't have 5 as position");
    EXPECT_EQ(error("WrongMember"), "WrongMember: WrongMember/a has no member 'colour'");
    EXPECT_EQ(
        error("WrongComponent"),
        "WrongComponent: WrongComponent has an unknown component 'Conter': no Components.cpp registers it");
    EXPECT_EQ(error("WrongSetting"), "WrongSetting: WrongSetting: Counter has no setting 'cout'");
    EXPECT_EQ(error("WrongFont"), "WrongFont: WrongFont can't have {\"sise\":30} as font");
    EXPECT_EQ(error("WrongAnimation"),
              "WrongAnimation: WrongAnimation: animation 'hop' can't have \"b\" as sprite");
    EXPECT_EQ(error("WrongTarget"), "WrongTarget: no 'b' below WrongTarget");
    EXPECT_EQ(error("UsesItself"), "UsesItself uses itself");
    EXPECT_EQ(error("WithoutLabel"), "WithoutLabel: no 'label' below WithoutLabel");
    // A template that fails halfway must not leave the nodes it has already built in the scene.
    EXPECT_TRUE(Scene::Root().Children().empty());
}

TEST_F(NodeTest, CopyHasCurrentDataButNewComponents)
{
    Ref<Node> bar = Scene::Root().AddTemplate("Bar");
    bar->alpha = 0.6f;
    bar->Child("label")->text = "changed";
    bar->Add("later");
    bar->Get<Counter>()->count = 77;
    bar->clicked.Connect(bar, [] {});
    Ref<Node> copy = bar->Copy();
    EXPECT_EQ(copy->alpha, 0.6f);
    EXPECT_TRUE(copy->FindChild("later"));
    // Components are constructed anew, so the 77 is lost and the setting applies again. Node data
    // such as the text is copied, and label refers to the copy's own child.
    EXPECT_EQ(copy->Get<Counter>()->count, 1);
    EXPECT_EQ(copy->Get<Counter>()->label, copy->Child("label"));
    EXPECT_EQ(copy->Get<Counter>()->label->text, "changed");
    EXPECT_FALSE(copy->clicked.WasEverUsed());
}

TEST_F(NodeTest, WorldAreaIsTheBoundingBox)
{
    Ref<Node> node = Scene::Root().Add("node");
    node->size = {300, 100};
    node->rotation = 45;
    const Rect area = node->WorldArea();
    // Turned by 45 degrees, both sides add to each direction: (300 + 100) * 0.7071 is about 283.
    EXPECT_NEAR(area.Size().x, 400 * 0.7071f, 0.1f);
    EXPECT_NEAR(area.Size().y, 400 * 0.7071f, 0.1f);
}

TEST_F(NodeTest, ReparentKeepsLocalOrWorldPosition)
{
    Ref<Node> parent = Scene::Root().Add("parent"), node = Scene::Root().Add("node");
    parent->position = {100, 50};
    parent->scale = 2;
    parent->rotation = 90;
    node->position = {10, 20};
    node->ReparentInPlace(parent);
    EXPECT_NEAR(node->WorldPosition().x, 10, 0.001f);
    EXPECT_NEAR(node->WorldPosition().y, 20, 0.001f);
    // The parent's scale of 2 and rotation of 90 are cancelled by 0.5 and -90, so the node looks
    // the same in the world.
    EXPECT_EQ(node->scale, 0.5f);
    EXPECT_NEAR(node->rotation, -90, 0.001f);
    // Plain Reparent keeps these local numbers, even though the node then moves on the screen.
    node->position = {10, 20};
    node->Reparent(Scene::Root());
    EXPECT_EQ(node->position, (Vec2{10, 20}));
}

TEST_F(NodeTest, NothingMovesOrIsCopiedIntoItself)
{
    Ref<Node> bar = Scene::Root().AddTemplate("Bar"), label = bar->Child("label");
    // The node itself and one below it: either would make the tree a loop. The other direction, a
    // child copied into its parent, is allowed.
    for (const Ref<Node>& target : {bar, label})
    {
        EXPECT_THROW(bar->Reparent(target), std::runtime_error);
        EXPECT_THROW(bar->CopyInto(target), std::runtime_error);
    }
    EXPECT_EQ(label->CopyInto(bar)->Parent(), bar);
}

TEST_F(NodeTest, InvalidNumbersDontCrash)
{
    float nothing = std::nanf("");
    // Zero, negative, NaN and infinite values go through layout, pointer input and reparenting in
    // 48 combinations. The results don't matter here, only that each step returns.
    for (float scale : {0.f, nothing, INFINITY})
        for (float size : {0.f, -100.f, nothing, INFINITY})
            for (auto kind : {Layout::Free, Layout::Row, Layout::Column, Layout::Grid})
            {
                Ref<Node> box = Scene::Root().Add("box"), child = box->Add("child");
                box->blocksPointer = child->blocksPointer = true;
                box->size = {size, size};
                box->scale = scale;
                box->fitsHeight = true;
                box->layout = {.kind = kind, .spacing = size, .cell = {0, size}, .perLine = -1};
                child->grow = size;
                player.Wait(0.05f);
                Scene::Press({0, 0});
                Scene::Release({nothing, size});
                child->ReparentInPlace(Scene::Root());
                box->Destroy();
                child->Destroy();
            }
    Ref<Node> flat = Scene::Root().Add("flat"), icon = Scene::Root().Add("icon");
    // A scale of 0 can't be undone by any child scale, so ReparentInPlace falls back to scale 1
    // and position 0 instead of dividing by zero.
    flat->scale = 0;
    icon->position = {5, 7};
    icon->ReparentInPlace(flat);
    EXPECT_EQ(icon->scale, 1);
    EXPECT_EQ(icon->position, (Vec2{0, 0}));
}

TEST_F(NodeTest, SizeDependsOnTheAnchor)
{
    Ref<Node> parent = Scene::Root().Add("parent"), node = parent->Add("node");
    parent->size = {300, 200};
    // The anchor covers the full width and half the height, 300 x 100. The margins take 10 + 30
    // and 20 + 40 from it, which leaves 260 x 40.
    node->anchor = {{0, 0}, {1, 0.5f}};
    node->SetMargins({10, 20, 30, 40});
    EXPECT_EQ(node->Area().Size(), (Vec2{260, 40}));
    EXPECT_EQ(node->Margins(), (Edges{10, 20, 30, 40}));
    node->SetWidth(100);
    // size is relative to the anchored area: 100 - 300 = -200 and 40 - 100 = -60.
    EXPECT_EQ(node->size, (Vec2{-200, -60}));
}

TEST_F(NodeTest, CanvasHasTheShapeOfTheScreen)
{
    Vec2 heard;
    Ref<Node> ear = Scene::Root().Add("ear");
    player.Wait(0.1f);
    ThisDevice().resized.Connect(ear, [&] { heard = Scene::Root().size; });
    ThisDevice().pixels = {540, 960};
    player.Wait(0.1f);
    // The width stays 1080, so 540 x 960 pixels are doubled. The listener must already see the new
    // size when resized is raised.
    EXPECT_EQ(heard, (Vec2{1080, 1920}));
}

TEST_F(NodeTest, AnimationEndsAfterItsLength)
{
    Ref<Node> bar = Scene::Root().AddTemplate("Bar");
    bar->Hide();
    EXPECT_FLOAT_EQ(bar->LengthOf("appear"), 0.75f);
    EXPECT_EQ(ErrorOf([&] { bar->Play("vanish"); }), "Bar: Bar has no animation 'vanish'");
    Task playing = bar->Play("appear");
    // The waits end at 0.7 and 0.8 seconds, on either side of the length of 0.75.
    player.Wait(0.7f);
    EXPECT_TRUE(playing.Running());
    player.Wait(0.1f);
    EXPECT_TRUE(playing.Done());
    EXPECT_EQ(bar->Child("label")->alpha, 0.5f);
    EXPECT_EQ(bar->scale, 2);
}

TEST_F(NodeTest, AnimationHasASpeedAndIsReplacedByTheNext)
{
    Ref<Node> bar = Scene::Root().AddTemplate("Bar");
    Task first = bar->Play("appear"), second = bar->Play("appear", 3);
    // A replaced animation is stopped, which is neither running nor done.
    EXPECT_FALSE(first.Running() || first.Done());
    bar->ScaleTo(5, 0.1f); // replaces only the scale animation
    // At triple speed 0.75 seconds shrink to 0.25, so it still runs at 0.24 and is over at 0.26.
    player.Wait(0.24f);
    EXPECT_TRUE(second.Running());
    player.Wait(0.02f);
    EXPECT_TRUE(second.Done());
    EXPECT_EQ(bar->scale, 5);
    EXPECT_EQ(bar->Child("label")->alpha, 0.5f);
}

TEST_F(NodeTest, IdleAnimationLoopsUntilAnotherPlays)
{
    Ref<Node> bar = Scene::Root().AddTemplate("Bar");
    bar->idleAnimation = "turn";
    player.Wait(1.6f);
    EXPECT_GT(bar->rotation, 100);
    EXPECT_LT(bar->rotation, 360);
    bar->Play("appear");
    float before = bar->rotation;
    // Shorter than the 0.75 seconds of appear, so the idle animation has no chance to resume
    // before the check.
    player.Wait(0.5f);
    EXPECT_EQ(bar->rotation, before);
}

} // namespace engine
