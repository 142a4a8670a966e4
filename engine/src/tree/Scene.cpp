#include "engine/core/Scene.h"
#include "Engine.h"
#include "audio/Mixer.h"
#include "engine/core/Finally.h"
#include "engine/host/Device.h"
#include "engine/host/Preferences.h"
#include "layout/LayOut.h"
#include "pointer/Touches.h"
#include "tasks/Failure.h"
#include "tasks/ThreadPool.h"
#include "tasks/Time.h"
#include "templates/Animation.h"
#include "templates/Pattern.h"
#include "tree/ComponentCallbacks.h"
#include "tree/Destruction.h"
#include "tree/Services.h"
#include <algorithm>

namespace engine
{

static Node* root;
static bool isPaused, wasPaused; // now, and at any time since the last frame

static void ObservePauses()
{
    isPaused = wasPaused = false;
    ThisDevice().paused.Connect(root, [](bool paused) {
        isPaused = paused;
        wasPaused |= paused;
    });
}

Node& Scene::Root()
{
    if (!root)
    {
        root = &AddNode(nullptr, "Root");
        root->size = ThisDevice().Canvas();
        ObservePauses();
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
        Scene::Root().size = device.Canvas();
        std::tuple now{device.pixels, device.safeArea, device.dpi, device.design, device.matchesHeight};
        return std::exchange(known, now) != now;
    };
    while (isNew())
        ThisDevice().resized();
}

// Starts new components and deletes destroyed objects until none are left, then updates the layout.
static void Settle()
{
    while (StartComponents() || TheTime().EndWaitsForEnd() || DeleteDestroyed())
    {
    }
    Guarded("the layout", [] { LayOut(Scene::Root()); });
}

void Scene::Frame(float seconds)
{
    Time& time = TheTime();
    if (std::exchange(time.isPassing, true))
        throw std::logic_error("a frame can't pass within a frame");
    Finally passed([&] { time.isPassing = false; });
    time.BeginFrame();
    NotifyDeviceChanges();
    StartComponents();

    time.standsStill = std::exchange(wasPaused, isPaused);
    time.Pass(std::max(0.f, seconds));
    TheMixer().Pass(std::max(0.f, seconds), isPaused);
    RunPosted();
    time.EndWaitsForFrame();
    PlayIdle(Root());
    CallComponents(time.frameSeconds);

    Settle();
    if (NotifyResized())
        Settle();
    Failure::LogUnseen();
    Preferences::OnFrameEnd();
}

float Scene::SecondsToNextTimer()
{
    const Time& time = TheTime();
    return float(std::max(0., std::min(time.game.UntilNext(), time.real.UntilNext())));
}

// ---------------------------------------------------------------- shutdown

static void StopLastingTasks()
{
    for (const JobRef& job : UnownedJobs())
        job->Stop();
}

static void EndRoot()
{
    if (!root)
        return;
    MarkDestroyed(*root);
    End(*root);
    root = nullptr;
    DeleteDestroyed();
}

void Scene::End()
{
    if (TheTime().isPassing)
        throw std::logic_error("a program can't end within a frame");
    StopLastingTasks();
    EndRoot();
    StopLastingTasks(); // those that were started meanwhile, as in OnDestroy
    StopWorkers();
    Preferences::OnFrameEnd();
    EndServices();
    EndRoot(); // services may have created a new root
    Failure::LogUnseen();
    ClearTemplateCache();
    ResetTouches();
    SetLayers({"Default"});
    TheTime().End();
}

} // namespace engine
