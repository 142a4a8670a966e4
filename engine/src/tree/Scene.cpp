#include "Engine.h"
#include "engine/host/Device.h"

namespace engine
{

using detail::Guarded;

static void CheckDevice()
{
    static Vec2 pixels;
    static Edges safeArea;
    Device& device = ThisDevice();
    Engine::root->size = device.Canvas();
    if (std::exchange(pixels, device.pixels) != device.pixels ||
        !(std::exchange(safeArea, device.safeArea) == device.safeArea))
        device.resized();
}

void Engine::Frame(float seconds)
{
    ++frameNumber;
    frameSeconds = seconds * speed;
    CheckDevice();
    StartHooks();
    Pass(game, game.now + frameSeconds);
    Pass(real, real.now + seconds);
    for (const JobRef& job : std::exchange(nextFrame, {}))
        Close(job);
    std::erase_if(changes, [](const JobRef& job) { return job->state != Job::Running; });
    for (const JobRef& job : std::vector(changes))
        if (job->state == Job::Running && !job->paused)
            job->step(float(game.now - job->start) / job->seconds);
    ForEach(*root, [](Node& node) {
        if (!node.idle.empty() && !TreeOf(node).playing.Running() && node.Visible())
            node.Play(node.idle);
    });
    FrameHooks(frameSeconds);
    for (bool more = true; more;)
    {
        more = StartHooks() || !frameEnd.empty();
        for (const JobRef& job : std::exchange(frameEnd, {}))
            Close(job);
    }
    Clean();
    LayOutAll();
    ForEachComponent(*root, [](Component& component) {
        Vec2 size = component.node.Area().Size();
        if (component._started && std::exchange(component._lastSize, size) != size)
            Guarded([&] { component.OnResize(); });
    });
    Clean();
}

Node& Scene::Root()
{
    return *Engine::root;
}

void Scene::SetLayers(std::vector<std::string> names)
{
    Engine::layers = std::move(names);
}

void Scene::Frame(float seconds)
{
    Engine::Frame(seconds);
}

void Engine::Reset()
{
    for (const auto& job : std::exchange(lasting, {}))
        if (JobRef running = job.lock(); running && running->lasting)
            Stop(running);
    if (root)
        root->DestroyNow();
    Clean();
    EndServices();
    game = {};
    real = {};
    speed = 1;
    changes.clear();
    nextFrame.clear();
    frameEnd.clear();
    touches.clear();
    layers = {"Default"};
    ThisDevice().pixels = {1080, 2340};
    ThisDevice().safeArea = {};
    root = &NewNode(nullptr, "Root");
    root->size = {1080, 2340};
}

} // namespace engine
