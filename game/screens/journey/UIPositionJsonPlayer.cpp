/*
 * Reads motion curves from JSON and moves a node by them. Move loads the file through
 * LoadMotionPath, where FindMotionPath picks the tracks and CurveOf turns them into engine curves.
 * It then animates a fraction from 0 to 1, and PositionOnAxis maps the curve values at that time
 * to the way from start to end, separately for x and y. If the file can't be used, an error is
 * logged and the node stays where it is.
 */
#include "game/screens/journey/UIPositionJsonPlayer.h"

#include "engine/assets/Assets.h"
#include "engine/values/Curve.h"
#include "framework/core/LogKit.h"
#include <algorithm>
#include <cmath>
#include <strings.h>

namespace game
{

namespace
{

// ---- The file format, as the designers' curve editor exports it

struct MotionCurveKeyframeJson
{
    float time = 0, value = 0;
    bool hasTangents = false; // false: flat tangents
    float inTangent = 0, outTangent = 0, inWeight = 0, outWeight = 0;
    int weightedMode = 0; // 1: inWeight counts, 2: outWeight, 3: both

    void Fields(auto& field)
    {
        field("time", time), field("value", value), field("hasTangents", hasTangents);
        field("inTangent", inTangent), field("outTangent", outTangent);
        field("inWeight", inWeight), field("outWeight", outWeight), field("weightedMode", weightedMode);
    }
};

struct MotionCurveTrackJson
{
    std::string property; // "moveX" or "moveY"; others are ignored
    float duration = 0;
    int preWrapMode = 8, postWrapMode = 8; // 2: repeat, 4: ping-pong, others: clamp
    std::vector<MotionCurveKeyframeJson> keyframes;

    void Fields(auto& field)
    {
        field("property", property), field("duration", duration);
        field("preWrapMode", preWrapMode), field("postWrapMode", postWrapMode);
        field("keyframes", keyframes);
    }
};

using Tracks = std::vector<MotionCurveTrackJson>;

struct MotionCurveTargetJson
{
    std::string path; // node path; empty or "motionroot": the animated node
    Tracks tracks;

    void Fields(auto& field) { field("path", path), field("tracks", tracks); }
};

// Tracks can lie in targets, which name a node, or directly in the slot. FindMotionPath reads
// both.
struct MotionCurveSlotJson
{
    float duration = 0;
    std::vector<MotionCurveTargetJson> targets;
    Tracks tracks;

    void Fields(auto& field)
    {
        field("duration", duration), field("targets", targets), field("tracks", tracks);
    }
};

struct MotionCurvePresetJson
{
    std::vector<MotionCurveSlotJson> slots;

    void Fields(auto& field) { field("slots", slots); }
};

// ---- Playback

struct MotionPath
{
    Curve x, y; // without keys: linear
    float seconds = 0;
};

} // namespace

static bool EqualsIgnoreCase(const std::string& text, const char* word)
{
    return strcasecmp(text.c_str(), word) == 0;
}

static const MotionCurveTrackJson* FindTrack(const Tracks& tracks, const char* property)
{
    const MotionCurveTrackJson* found = nullptr;
    for (const MotionCurveTrackJson& track : tracks)
        if (EqualsIgnoreCase(track.property, property))
            found = &track; // the last one counts
    return found;
}

static Curve::WrapMode WrapModeOf(int wrapMode)
{
    return wrapMode == 2   ? Curve::WrapMode::Loop
           : wrapMode == 4 ? Curve::WrapMode::PingPong
                           : Curve::WrapMode::Clamp;
}

static Curve::Key KeyOf(const MotionCurveKeyframeJson& key)
{
    if (!key.hasTangents)
        return {key.time, key.value};
    // A side whose weight doesn't count gets 0, which is unset for Curve. With weightedMode 1 and
    // both weights 0, weightIn becomes 0.0001 and weightOut stays 0.
    auto weight = [&](int mode, float value) {
        constexpr float MinWeight = 0.0001f; // Curve treats a weight of 0 as unset
        return key.weightedMode == mode || key.weightedMode == 3 ? std::max(value, MinWeight) : 0;
    };
    return {.time = key.time,
            .value = key.value,
            .slopeIn = key.inTangent,
            .slopeOut = key.outTangent,
            .weightIn = weight(1, key.inWeight),
            .weightOut = weight(2, key.outWeight)};
}

static Curve CurveOf(const MotionCurveTrackJson* track)
{
    Curve curve;
    // A missing track gives a curve without keys, which PositionOnAxis replaces by a linear
    // motion.
    if (!track)
        return curve;
    for (const MotionCurveKeyframeJson& key : track->keyframes)
        curve.keys.push_back(KeyOf(key));
    curve.before = WrapModeOf(track->preWrapMode);
    curve.after = WrapModeOf(track->postWrapMode);
    return curve;
}

static float SecondsOf(const MotionCurveTrackJson* track)
{
    if (!track)
        return 0;
    // The last key may lie after the stated duration: with a duration of 1 and a last key at 1.2
    // the result is 1.2, so no key is cut off. The keys must be in order of time.
    return track->keyframes.empty() ? track->duration
                                    : std::max(track->duration, track->keyframes.back().time);
}

// Takes the first slot that moves the animated node. Within a slot, targets for that node come
// before the slot's own tracks. Both axes are taken from the same list and never mixed from two;
// one of them may be missing.
static std::optional<MotionPath> FindMotionPath(const MotionCurvePresetJson& preset)
{
    for (const MotionCurveSlotJson& slot : preset.slots)
    {
        std::vector<const Tracks*> all;
        for (const MotionCurveTargetJson& target : slot.targets)
            if (target.path.empty() || EqualsIgnoreCase(target.path, "motionroot"))
                all.push_back(&target.tracks);
        all.push_back(&slot.tracks);
        for (const Tracks* tracks : all)
            if (auto *x = FindTrack(*tracks, "moveX"), *y = FindTrack(*tracks, "moveY"); x || y)
                return MotionPath{CurveOf(x), CurveOf(y),
                                  std::max({slot.duration, SecondsOf(x), SecondsOf(y)})};
    }
    return {};
}

static std::optional<MotionPath> LoadMotionPath(const std::string& file)
{
    auto fail = [](const std::string& error) {
        LogKit::E("UIPositionJsonPlayer " + error);
        return std::nullopt;
    };
    std::string text = file.empty() ? "" : Assets::Bytes(file);
    if (text.empty())
        return fail("缺少 JSON 文件。");
    MotionCurvePresetJson preset;
    if (JsonResult result = FromJson(text, preset); !result)
        return fail(Format("无法解析 {0}：{1}", file, result.error));
    std::optional<MotionPath> path = FindMotionPath(preset);
    if (!path)
        return fail(Format("在 {0} 的根节点中没有找到 moveX/moveY。", file));
    // One axis with keys is enough; the other then moves linearly.
    if (path->x.keys.empty() && path->y.keys.empty())
        return fail(Format("在 {0} 中没有可播放的位置关键帧。", file));
    return path;
}

static float PositionOnAxis(const Curve& axis, float seconds, float part, float start, float end)
{
    constexpr float MinLength = 1e-6f;
    if (axis.keys.empty())
        return Lerp(start, end, part);
    float first = axis.keys.front().value, length = axis.keys.back().value - first;
    float moved = axis(seconds) - first;
    // For keys from 0 to 200, a value of 50, start 100 and end 500, the result is 100 + 50 * 400 /
    // 200 = 200. If the last value equals the first, the length would be a zero divisor. The
    // curve's offset is then added to the straight line: an offset of 30 halfway gives 30 + 300 =
    // 330.
    return std::abs(length) > MinLength ? start + moved * (end - start) / length
                                        : moved + Lerp(start, end, part);
}

Task UIPositionJsonPlayer::Move()
{
    std::optional<MotionPath> path = LoadMotionPath(json);
    if (!path)
        co_return;
    // Reads start and end through `this` at every step, so that changes during the motion take
    // effect. The path is copied into the function. Easing comes from the curves alone, hence
    // Linear below.
    auto step = [this, path = *path](float part) {
        float seconds = part * path.seconds;
        node.position = {PositionOnAxis(path.x, seconds, part, start.x, end.x),
                         PositionOnAxis(path.y, seconds, part, start.y, end.y)};
    };
    co_await Animate(path->seconds, step, Linear);
    // The last step may miss the end, for example if a curve loops or the other axis runs longer.
    // This puts the node exactly there.
    node.position = end;
}

Vec2 UIPositionJsonPlayer::PositionAt(Vec2 world) const
{
    Ref<Node> parent = node.Parent();
    // Adds the distance from the node to the given point, measured in the parent's space, to the
    // current position. A constant offset between Node::position and that space cancels out: the
    // node's own world position gives node.position. The node must have a parent.
    return node.position + parent->ToLocal(world) - parent->ToLocal(node.WorldPosition());
}

} // namespace game
