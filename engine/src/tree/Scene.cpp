#include "engine/core/Scene.h"
#include "Engine.h"
#include "audio/Mixer.h"
#include "engine/core/Finally.h"
#include "engine/host/Device.h"
#include "engine/host/Preferences.h"
#include "layout/LayOut.h"
#include "pointer/Touches.h"
#include "tasks/Failure.h"
#include "tasks/Time.h"
#include "tasks/Workers.h"
#include "templates/Animation.h"
#include "templates/Pattern.h"
#include "tree/Ending.h"
#include "tree/Hooks.h"
#include "tree/Services.h"
#include <algorithm>

namespace engine
{

static Node* root;
static bool isPaused, wasPaused; // now, and at any time since the last frame

static void HearOfPauses()
{
    isPaused = wasPaused = false;
    ThisDevice().paused.Calls(root, [](bool paused) {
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
        HearOfPauses();
    }
    return *root;
}

// ---------------------------------------------------------------- the frame

// Raises `resized` if the device has changed. Repeats that, as a listener may choose another design size.
static void TellDevice()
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
    while (StartComponents() || TheTime().EndWaitsForEnd() || EndDestroyed())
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
    TellDevice();
    StartComponents();

    time.standsStill = std::exchange(wasPaused, isPaused);
    time.Pass(std::max(0.f, seconds));
    TheMixer().Pass(std::max(0.f, seconds), isPaused);
    RunPosted();
    time.EndWaitsForFrame();
    PlayIdle(Root());
    CallComponents(time.frameSeconds);

    Settle();
    if (TellSizes())
        Settle();
    Failure::LogUnseen();
    Preferences::FrameIsOver();
}

float Scene::Calm()
{
    const Time& time = TheTime();
    return float(std::max(0., std::min(time.game.UntilNext(), time.real.UntilNext())));
}

// ---------------------------------------------------------------- shutdown

static void StopLastingTasks()
{
    for (const JobRef& job : LastingJobs())
        job->Stop();
}

static void EndRoot()
{
    if (!root)
        return;
    BringToRest(*root);
    End(*root);
    root = nullptr;
    EndDestroyed();
}

void Scene::End()
{
    if (TheTime().isPassing)
        throw std::logic_error("a program can't end within a frame");
    StopLastingTasks();
    EndRoot();
    StopLastingTasks(); // those that were started meanwhile, as in OnDestroy
    EndWorkers();
    Preferences::FrameIsOver();
    EndServices();
    EndRoot(); // services may have created a new root
    Failure::LogUnseen();
    ForgetTemplates();
    ForgetTouches();
    SetLayers({"Default"});
    TheTime().End();
}

} // namespace engine
