#include "engine/tree/Scene.h"
#include "Engine.h"
#include "audio/Mixer.h"
#include "engine/host/Device.h"
#include "engine/tasks/Finally.h"
#include "host/SavePreferences.h"
#include "layout/NodeLayout.h"
#include "pointer/Touches.h"
#include "tasks/Failure.h"
#include "tasks/Scheduler.h"
#include "tasks/ThreadPool.h"
#include "templates/Animation.h"
#include "templates/Prototype.h"
#include "tree/ComponentCallbacks.h"
#include "tree/Destruction.h"
#include "tree/Services.h"
#include <algorithm>

namespace engine
{

static Node* root;
static bool wasPaused; // at any time since the last frame

Node& Scene::Root()
{
    if (!root)
    {
        root = &AddNode(nullptr, "Root");
        root->size = ThisDevice().CanvasSize();
        wasPaused = false;
        ThisDevice().paused.Connect(root, [](bool isPaused) { wasPaused |= isPaused; });
    }
    return *root;
}

// ---------------------------------------------------------------- the frame

// Raises `resized` if the device has changed. Repeats that, as a listener may choose another design size.
static void NotifyDeviceChanges()
{
    static std::tuple<Vec2, Edges, float, Vec2, bool> known;
    const Device& device = ThisDevice();
    auto isNew = [&] {
        Scene::Root().size = device.CanvasSize();
        std::tuple now{device.pixels, device.safeArea, device.dpi, device.design, device.matchesHeight};
        return std::exchange(known, now) != now;
    };
    while (isNew())
        ThisDevice().resized();
}

// Starts new components and deletes destroyed objects until none are left, then updates the layout.
static void Settle()
{
    while (StartComponents() || TheScheduler().CompleteFrameEndWaits() || DeleteDestroyed())
    {
    }
    NotifyDeviceChanges(); // a component may have chosen another design size
    RunGuarded("the layout", [] { LayOut(Scene::Root()); });
}

void Scene::Frame(float seconds)
{
    Scheduler& scheduler = TheScheduler();
    if (std::exchange(scheduler.isInFrame, true))
        throw std::logic_error("Scene::Frame was called within a frame");
    Finally end([&] { scheduler.isInFrame = false; });
    scheduler.BeginFrame();
    NotifyDeviceChanges();
    StartComponents();

    scheduler.isInBackground = std::exchange(wasPaused, ThisDevice().paused.Get());
    scheduler.Advance(std::max(0.f, seconds));
    TheMixer().Update(std::max(0.f, seconds), ThisDevice().paused.Get());
    RunPosted();
    scheduler.CompleteNextFrameWaits();
    PlayIdle(Root());
    CallComponents(scheduler.frameSeconds);

    Settle();
    if (NotifyResized())
        Settle();
    Failure::LogUnhandled();
    SavePreferencesIfDue();
}

float Scene::SecondsToNextTimer()
{
    const Scheduler& scheduler = TheScheduler();
    return float(
        std::max(0., std::min(scheduler.game.TimeUntilNextTimer(), scheduler.real.TimeUntilNextTimer())));
}

// ---------------------------------------------------------------- shutdown

static void StopUnownedTasks()
{
    for (const JobRef& job : UnownedJobs())
        job->Stop();
}

static void EndRoot()
{
    if (!root)
        return;
    MarkDestroyed(*root);
    FinishDestruction(*root);
    root = nullptr;
    DeleteDestroyed();
}

static void EndNodesAndTasks()
{
    StopUnownedTasks();
    EndRoot();
    StopUnownedTasks(); // those that were started meanwhile, as in OnDestroy
    StopWorkers();
}

void Scene::End()
{
    if (TheScheduler().isInFrame)
        throw std::logic_error("Scene::End was called within a frame");
    EndNodesAndTasks();
    SavePreferencesIfDue();
    EndServices();
    EndNodesAndTasks(); // those that services have started in their destructors
    Failure::LogUnhandled();
    ClearTemplateCache();
    ResetTouches();
    SetLayers({"Default"});
    TheScheduler().End();
    ThisDevice().paused.Set(false); // it may have been ended in the background
}

} // namespace engine
