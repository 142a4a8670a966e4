/*
 * Drives the scene like a user: it finds nodes by name, presses, drags, and advances time in
 * frames of 1/60 s. Each Player starts from a fresh scene and fixed device values, and turns
 * logged errors that the test hasn't fetched into failures when it is destroyed.
 */
#include "kit/Player.h"
#include "assets/Lookup.h"
#include "engine/host/Device.h"
#include "engine/host/Log.h"
#include "engine/host/Preferences.h"
#include "engine/values/Random.h"
#include "tree/Tree.h"
#include <cmath>
#include <gtest/gtest.h>

namespace engine
{

Player::Player()
{
    Scene::End();
    RemoveAssetFolders();
    Preferences::Load(); // without a data folder, this clears the values of the previous test
    // A fixed seed makes random values repeat from run to run.
    Random::Seed(1);
    Device& device = ThisDevice();
    device.pixels = device.design = {1080, 2340};
    device.safeArea = {};
    device.dpi = 440;
    device.focused.Set(true);
    _logListener = Log::AddListener([this](Log::Kind kind, std::string_view text) {
        if (kind < Log::Kind::Error)
            return;
        std::lock_guard lock(_mutex);
        _errors.emplace_back(text);
    });
}

Player::~Player()
{
    // Ending the scene first means that errors logged while it is torn down are still reported
    // below.
    Scene::End();
    for (const std::string& error : Errors())
        ADD_FAILURE() << "logged: " << error;
}

std::vector<std::string> Player::Errors()
{
    std::lock_guard lock(_mutex);
    // Emptying the list lets a test accept expected errors: those it has fetched no longer fail it
    // in the destructor.
    return std::exchange(_errors, {});
}

void Player::Wait(float seconds)
{
    // Rounds to whole frames: 0.1 s is 6 frames, and 0.02 s is 1.
    for (int frame = 0; frame < std::lround(seconds * 60); ++frame)
        Scene::Frame(1 / 60.f);
}

static Ref<Node> VisibleNode(const std::string& name)
{
    Ref<Node> node = Scene::Root().FindChild(name);
    return node && node->Visible() ? node : nullptr;
}

void Player::Tap(const std::string& name)
{
    Ref<Node> node = VisibleNode(name);
    ASSERT_TRUE(node) << "there is no visible node " << name;
    Vec2 at = node->ToWorld(node->Area().Center());
    Ref<Node> hit = Scene::HitTest(at);
    // A hit on a descendant counts as well, but a node lying on top makes the tap fail, as it
    // would for a user.
    ASSERT_TRUE(hit && IsInBranch(*hit, *node))
        << name << " is covered by " << (hit ? hit->name : "nothing that listens");
    Scene::Press(at);
    Scene::Release(at);
}

void Player::Drag(const std::string& name, Vec2 by)
{
    Ref<Node> node = VisibleNode(name);
    ASSERT_TRUE(node) << "there is no visible node " << name;
    Vec2 at = node->ToWorld(node->Area().Center());
    Scene::Press(at);
    // Ten moves with a frame after each, so that code running per frame sees the drag in progress.
    for (int step = 1; step <= 10; ++step)
    {
        Scene::Drag(at + by * (step / 10.f));
        Scene::Frame(1 / 60.f);
    }
    Scene::Release(at + by);
}

bool Player::Sees(const std::string& name) const
{
    return bool(VisibleNode(name));
}

std::string Player::Read(const std::string& name) const
{
    Ref<Node> node = VisibleNode(name);
    return node ? node->text : "";
}

} // namespace engine
