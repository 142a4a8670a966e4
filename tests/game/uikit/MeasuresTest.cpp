/*
 * Tests how lengths from a design are converted to the actual screen. The first tests only
 * calculate: MeasuredMetrics holds the design size and the screen size, and the measures are
 * applied to it. The later ones attach DesignSpec to nodes of a running game, where its rules set
 * the sizes of other nodes, found by name. The last one covers the parsing of colours.
 */
#include "engine/host/Device.h"
#include "sdk/uikit/measures/DesignSpec.h"
#include "sdk/uikit/measures/UIUtils.h"
#include "uikit/KitPlayer.h"

namespace sdk
{

void PrintTo(const Vec2& v, std::ostream* out)
{
    *out << v.x << " x " << v.y;
}

namespace
{

// Half scales both directions by 0.5. Short keeps the width and scales the height by 1920 / 2340,
// about 0.82, so 234 becomes 192.
const MeasuredMetrics Half{{1080, 2340}, {540, 1170}}, Short{{1080, 2340}, {1080, 1920}};

TEST(MeasuresTest, LengthsScaleWithTheScreen)
{
    EXPECT_EQ(Half.MeasureWidth(100), 50);
    EXPECT_EQ(Half.MeasureFontSize(40), 20);
    EXPECT_EQ(Short.MeasureHeight(234, true), 234);
    EXPECT_FLOAT_EQ(Short.MeasureHeight(234), 192);
    EXPECT_EQ(Half.MeasureAspectHeightSize({168, 116}), (Vec2{84, 58}));
    // Measures can be combined before the metrics are known: 50 * 2 - 10 / 2 = 95.
    EXPECT_EQ((DesignWidth(100) * 2 - DesignHeight(20) / 2)(Half), 95);
    // WidthScale takes a share of the screen's width even when it is used as a height: half of 540
    // is 270.
    EXPECT_EQ((DesignSize{DesignWidth(100), WidthScale(0.5f)})(Half), (Vec2{50, 270}));
}

TEST(MeasuresTest, DesignRectStartsAtTheUpperLeft)
{
    // The factors differ, 0.5 across and 0.25 down, so that a mix-up would show: left 100 and top
    // 200 both become 50.
    const MeasuredMetrics metrics{{1080, 2340}, {540, 585}};
    const Rect rect = DesignRect::FromLTWH(DesignWidth(100), DesignHeight(200), DesignWidth(200),
                                           DesignHeight(400))(metrics);
    EXPECT_EQ(rect.min, (Vec2{50, 50}));
    EXPECT_EQ(rect.Size(), (Vec2{100, 100}));
    // Plain numbers are not scaled: 5 - 2 / 2 = 4 and 5 - 4 / 2 = 3.
    EXPECT_EQ(DesignRect::FromCenter(5, 5, 2, 4)(metrics).min, (Vec2{4, 3}));
}

TEST(MeasuresTest, AdaptiveMeasureFitsTheScreen)
{
    const Vec2 design{1080, 2340}, screen{1200, 2000};
    // The full width of 1200 is cut to the limit of 1000, and the height follows from the design's
    // proportions: 1000 * 2340 / 1080.
    const Vec2 fitted = AdaptiveMeasure(design, screen, DesignFit::FitWidth, 1, 1000).Size;
    EXPECT_FLOAT_EQ(fitted.x, 1000);
    EXPECT_FLOAT_EQ(fitted.y, 2166.6667f);
    EXPECT_FLOAT_EQ(AdaptiveMeasure(design, screen, DesignFit::FitHeight, 0.5f).Size.y, 1000);
    EXPECT_EQ(AdaptiveMeasure(design, screen, DesignFit::Fill).Size, screen);
}

TEST(MeasuresTest, NestedSpecAppliesItsLimits)
{
    using enum NestedSpec::NestedSpecType;
    // Some cases have a lower limit above the upper one, to show which wins. A width of 350 is
    // below 400 and is raised to it, although the upper limit is 300. A width of 540 is above 400,
    // so the upper limit applies and gives 300.
    struct
    {
        const char* name;
        NestedSpec spec;
        Vec2 size;
    } cases[]{
        {"scaled with the screen", {.designWidth = 540, .designHeight = 600}, {540, 300}},
        {"upper limit", {.designWidth = 540, .designHeight = 600, .widthUpperLimit = 300}, {300, 300}},
        {"raised to the lower limit",
         {.designWidth = 350, .designHeight = 600, .widthLowerLimit = 400, .widthUpperLimit = 300},
         {400, 300}},
        {"above the lower limit, the upper one holds",
         {.designWidth = 540, .designHeight = 600, .widthLowerLimit = 400, .widthUpperLimit = 300},
         {300, 300}},
        {"limited by the parent", {.designWidth = 2000, .designHeight = 600}, {1080, 300}},
        {"half the width, with an aspect ratio",
         {.nestedSpecType = AspectSpec, .aspectRatio = 2, .relativeWidthScale = 0.5f},
         {540, 270}},
        {"a height, with an aspect ratio",
         {.nestedSpecType = AspectHeightSpec, .designHeight = 400, .aspectRatio = 0.5f},
         {100, 200}},
        {"a width, with an aspect ratio",
         {.nestedSpecType = AspectWidthSpec, .designWidth = 300, .aspectRatio = 2},
         {150, 75}},
        {"by default, a height of 400", {.nestedSpecType = AspectHeightSpec}, {200, 200}},
        {"by default, a width of 300", {.nestedSpecType = AspectWidthSpec}, {150, 150}},
    };
    // Widths keep their size here and heights are halved, so 600 becomes 300. The specs with a
    // given side and an aspect ratio use 0.5 for a width too: 300 becomes 150, and the ratio of 2
    // makes the height 75.
    const MeasuredMetrics flat{{1080, 2340}, {1080, 1170}};
    for (const auto& [name, spec, size] : cases)
        EXPECT_EQ(spec.MeasureIn(flat).Size, size) << name;
}

TEST(MeasuresTest, DesignSpecFollowsSafeAreaAndScreenSize)
{
    game::KitPlayer player;
    Ref<Node> bar = player.top->Add("bar");
    engine::ThisDevice().safeArea.top = 80;
    auto design = player.top->Add<DesignSpec>();
    design->AdaptationRules = {{.target = "missing"}, // logged, and the others apply
                               {.target = "bar",
                                .rectProperty = RectProperty::Height,
                                .measureType = MeasureType::StatusBarHeight,
                                .value = 60},
                               {.target = "bar", .value = 540, .upperLimit = 700}};
    player.Wait(0.1f);
    // The status bar is 80 high, which replaces the rule's value of 60. Without a notch, as set
    // next, the 60 applies.
    EXPECT_EQ(bar->Area().Size(), (Vec2{540, 80}));
    engine::ThisDevice().safeArea.top = 0;
    player.Wait(0.1f);
    EXPECT_EQ(bar->Area().Size().y, 60);
    engine::ThisDevice().pixels = {1536, 2048};
    player.Wait(0.1f);
    // On this wider screen, 540 would grow beyond 700, so the upper limit holds.
    EXPECT_EQ(bar->Area().Size().x, 700);
    SystemAdaptation::Instance().TextScaleFactor = 2;
    // The system's text scale is divided out again: 40 * 0.5 / 2 = 10.
    EXPECT_EQ(Half.MeasureAbsoluteFontSize(40), 10);
}

TEST(MeasuresTest, DesignSpecsCanBeNestedByCode)
{
    game::KitPlayer player;
    Ref<Node> outer = player.top->Add("outer"), inner = player.top->Add("inner"), bar = inner->Add("bar");
    auto parent = outer->Add<DesignSpec>(), spec = inner->Add<DesignSpec>();
    parent->DesignResolution = {540, 1170}; // everything is twice as large
    // The two nodes are siblings, so the link has to be set here and can't come from the tree. The
    // factor of 2 then passes to the nested spec and to its rule: 100 becomes 200, and 30 becomes
    // 60.
    spec->ParentDesignSpec = parent;
    spec->Nested = NestedSpec{.designWidth = 100, .designHeight = 100};
    spec->AdaptationRules = {{.target = "bar", .value = 30}};
    // Applies the rules at once, so the sizes can be read without waiting.
    spec->ApplyDesign();
    EXPECT_EQ(spec->Measured().Size, (Vec2{200, 200}));
    EXPECT_EQ(bar->size.x, 60);
}

TEST(MeasuresTest, HexToColorParsesSixDigits)
{
    // Collects the errors that are counted at the end, one for each wrong text.
    engine::Player player;
    EXPECT_EQ(UIUtils::HexToColor("#FF8000"), (Color{1, 128 / 255.f, 0}));
    EXPECT_EQ(UIUtils::HexToColor("0080ff"), (Color{0, 128 / 255.f, 1}));
    // The text with a plus sign has the right length, and many number parsers would accept it, so
    // checking the length alone is not enough.
    for (const char* wrong : {"FFF", "#FF80001", "GG0000", "", "+10000"})
        EXPECT_EQ(UIUtils::HexToColor(wrong), Color()) << wrong;
    EXPECT_EQ(player.Errors().size(), 5u);
}

} // namespace
} // namespace sdk
