/*
 * Checks that nodes, components, listeners and tasks end together and give back their memory,
 * however and whenever they are destroyed. Small components attach themselves to the scene in many
 * ways; the tests then destroy them, end the scene or destroy nodes from within callbacks, and
 * look at live counts, the event log and the heap size. Heap sizes are compared only after a first
 * round has filled the containers that keep their capacity.
 */
#include "EngineTest.h"
#include "engine/host/Device.h"
#include "engine/tasks/Finally.h"
#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
#include "engine/values/Random.h"
#include "kit/Memory.h"

namespace engine
{

using LifetimeTest = EngineTest;

// A component with each kind of listener and task that could keep it alive.
class Page : public Component
{
public:
    static inline int alive = 0;
    Signal<> left;

    Page()
    {
        ++alive;
        Scene::PointerPressed().Connect(this, [] {});
        node.clicked.Connect(this, [] {});
        Every(0.1f, [] {});
        Glow();
        Choose();
    }
    ~Page() override { --alive; }

    Task Glow()
    {
        for (;;)
            co_await node.FadeTo(1 - node.alpha, 0.1f);
    }
    Task Choose()
    {
        // Raises left when the coroutine ends in whatever way, also when it is stopped while
        // waiting. SceneEndStopsAllTasks relies on that.
        Finally end([this] { left(); });
        co_await Any(node.clicked, ThisDevice().quitting, node.Add("row")->clicked, Seconds(100));
    }
};

static Task WaitFor(Ref<Page> page)
{
    co_await page->left;
    co_await page->left; // never raised again
}

TEST_F(LifetimeTest, DestroyedNodesAreFreed)
{
    auto openAndClose = [&](int times) {
        for (int i = 0; i < times; ++i)
        {
            Ref<Page> page = Make<Page>();
            WaitFor(page);
            player.Wait(0.05f);
            page->node.Copy();
            page->node.Destroy();
            // The copy is the root's last child and has a Page of its own, so both nodes must go
            // before alive can return to 0.
            Scene::Root().Children().back()->Destroy();
            player.Wait(0.05f);
        }
        return HeapBytesInUse();
    };
    size_t before = openAndClose(20);
    EXPECT_EQ(openAndClose(500), before);
    EXPECT_EQ(Page::alive, 0);
}

// Destroys its parent node in one of its own callbacks.
class Closer : public Component
{
public:
    static inline std::string hook;
    static inline bool atOnce = false;

private:
    void End(const std::string& here)
    {
        if (here != hook)
            return;
        eventLog += here + ",";
        // DestroyNow acts while this callback is still running, and the next line uses node again.
        // The component and its node therefore have to stay usable until the callback returns.
        atOnce ? node.Parent()->DestroyNow() : node.Parent()->Destroy();
        node.Add("late")->Add<Closer>(); // is destroyed as well
    }

    void OnShow() override { End("show"); }
    void OnStart() override { End("start"); }
    void OnFrame(float) override { End("frame"); }
    void OnResize() override { End("resize"); }
    void OnHide() override { End("hide"); }
    void OnDestroy() override { End("destroy"); }
};

TEST_F(LifetimeTest, NodesCanBeDestroyedInAnyCallback)
{
    for (bool atOnce : {false, true})
        for (std::string hook : {"show", "start", "frame", "resize", "hide", "destroy"})
        {
            Closer::atOnce = atOnce;
            Closer::hook = hook;
            Ref<Node> screen = Scene::Root().Add("screen");
            for (int i = 0; i < 3; ++i)
                if (screen)
                    screen->Add("panel")->Add<Closer>();
            player.Wait(0.1f);
            // These two callbacks don't come by themselves in a scene that just runs, so the test
            // has to trigger them.
            if (hook == "hide" || hook == "destroy")
                screen->Destroy();
            player.Wait(0.1f);
            EXPECT_FALSE(screen) << hook;
            EXPECT_TRUE(Scene::Root().Children().empty()) << hook;
        }
}

struct Office : Service
{
    Task Work(std::string name)
    {
        Finally end([name] { eventLog += name + ","; });
        co_await Seconds(1000);
        eventLog += "never";
    }
};

static Task WorkAlone()
{
    Finally end([] { eventLog += "alone,"; });
    co_await ThisDevice().quitting;
    eventLog += "never";
}

TEST_F(LifetimeTest, SceneEndStopsAllTasks)
{
    static Office office; // outlives the scene
    office.Work("office");
    WorkAlone();
    The<Office>().Work("other office");
    Ref<Page> page = Make<Page>();
    page->left.Connect(&office, [] { eventLog += "page,"; });
    // Stops the tasks in the order they were started. The page comes last: Choose raises left from
    // its Finally, and the listener still hears it because its owner, office, is alive.
    Scene::End();
    EXPECT_EQ(eventLog, "office,alone,other office,page,");
    EXPECT_EQ(Page::alive, 0);
    Scene::Frame(2000);
}

TEST_F(LifetimeTest, FramesCannotBeNested)
{
    // The callback runs inside a frame, so the inner call is refused and ends up as one error in
    // the player's list.
    Scene::After(0.1f, [] { Scene::Frame(1); });
    player.Wait(0.5f);
    EXPECT_EQ(player.Errors().size(), 1);
}

// Starts random tasks, and stops or finishes them at random, also from their own callbacks.
class Chaos : public Component
{
public:
    static inline std::vector<Task> tasks;

    void Act()
    {
        // Shared by all instances, because an action can run Act of another one, for example when
        // stopping a task runs the Finally in Flow. Four calls can be nested; the fifth returns at
        // once. The counter drops again even if an action throws.
        static int depth = 0;
        if (depth > 3)
            return;
        ++depth;
        Finally up([] { --depth; });
        OneOf<void>({[] { Pick().Stop(); }, [] { Pick().Finish(); }, [&] { _signal(); },
                     [&] { node.StopTasks(); }, [&] { FinishTasks(); }, [&] { node.Show(!node.Shown()); },
                     [&] { Random::Int(0, 4) ? node.Destroy() : node.DestroyNow(); },
                     [] { Scene::Root().Add("chaos")->Add<Chaos>(); }, [&] { tasks.push_back(Start()); },
                     [&] { tasks.push_back(Start()); }, [&] { tasks.push_back(Start()); }});
    }

private:
    template <class Result> static Result OneOf(std::vector<std::function<Result()>> actions)
    {
        return actions[Random::Int(0, int(actions.size()))]();
    }

    static Task Pick() { return tasks.empty() ? Task() : tasks[Random::Int(0, int(tasks.size()))]; }

    Task Start()
    {
        float seconds = Random::Float(0, 1);
        // The list holds functions so that only the chosen one starts a task. If the tasks
        // themselves were listed, All and Any would call Start on each pass and the recursion
        // would never end.
        return OneOf<Task>(
            {[&] { return Seconds(seconds); }, [&] { return RealSeconds(seconds); },
             [] { return NextFrame(); }, [] { return FrameEnd(); }, [&] { return Task(_signal); },
             [&] { return node.FadeTo(seconds, seconds); }, [&] { return After(seconds, [this] { Act(); }); },
             [&] { return Every(seconds, [this] { Act(); }); }, [&] { return All(Pick(), Start()); },
             [&] { return Any(Pick(), Start(), Start()); }, [] { return Pick().Over(); },
             [&] { return Flow(); }, [&] { return Flow(); }});
    }

    Task Flow()
    {
        Finally end([this] { Act(); });
        // A round begins with a chance of 3 in 4, since the upper bound of Int is excluded.
        while (Random::Int(0, 4) > 0)
        {
            co_await Start();
            Act();
            if (Random::Int(0, 30) == 0)
                throw std::runtime_error("chance");
        }
    }

    void OnFrame(float) override { Act(); }
    void OnHide() override { Act(); }
    void OnDestroy() override { Act(); }

    Signal<> _signal;
};

TEST_F(LifetimeTest, RandomTasksNeitherLeakNorCrash)
{
    auto play = [&](unsigned seed) {
        Random::Seed(seed);
        for (int i = 0; i < 5; ++i)
            Make<Chaos>();
        for (int frame = 0; frame < 60; ++frame)
        {
            Scene::Frame(0.05f);
            if (Chaos::tasks.size() > 50)
                Chaos::tasks.erase(Chaos::tasks.begin(), Chaos::tasks.end() - 50);
        }
        Chaos::tasks = {};
        Scene::End();
        player.Errors();
        return HeapBytesInUse();
    };
    auto playAll = [&] {
        for (unsigned seed = 1; seed < 200; ++seed)
            play(seed);
        // Both readings follow the same 200 seeded runs and end with seed 0, so they are
        // comparable. The tolerance of 1000 bytes is small: a leak of 6 bytes in each run would
        // add 1200.
        return play(0);
    };
    size_t before = playAll(); // static containers have reached their full capacity
    EXPECT_NEAR(playAll(), before, 1000);
}

} // namespace engine
