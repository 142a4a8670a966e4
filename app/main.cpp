/*
 * Reads the options and the script, sets up the device, plays the script and, unless headless,
 * keeps running frames until an exception ends the game. The exit code is 0 after a normal end or
 * a Quit, and 1 if another standard exception leaves Play. It is 2 for an invalid argument found
 * outside Play, such as a wrong option.
 */
#include "app/DataFolder.h"
#include "app/Host.h"
#include "app/Options.h"
#include "app/Script.h"
#include "app/ScriptedPlayer.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/tasks/Clock.h"
#include "engine/tree/Scene.h"
#include "engine/values/Random.h"
#include "game/Components.h"
#include <algorithm>
#include <iostream>
#include <random>

using namespace app;
using namespace engine;

static void ConfigureDevice(const Options& options, const DataFolder& data)
{
    Device& device = ThisDevice();
    device.pixels = options.screen;
    device.safeArea = options.safeArea;
    const auto [shorter, longer] = std::minmax(options.screen.x, options.screen.y);
    // Works in either orientation: 1080 x 1920 is a phone, as 1920 exceeds 1836, and 1536 x 2048 a
    // tablet, as 2048 is below 2611.
    device.dpi = options.dpi.value_or(longer < 1.7f * shorter ? 220 : 440); // a tablet or a phone
    device.language = options.language;
    if (options.language.empty())
        device.language = options.headless ? "en" : SystemLanguage(); // the same run everywhere
    device.dataFolder = data.path;
    Random::Seed(options.seed ? *options.seed : std::random_device()());
    if (options.HasOwnClock())
        Clock::SetUnixMs(options.unixMs.value_or(Clock::UnixMs()));
    Assets::AddFolder(ASSETS_FOLDER);
}

static void Play(const Options& options, const Script& script)
{
    Host host(options);
    game::RegisterGame();
    host.Start();
    ScriptedPlayer player(host);
    script.Play(player);
    // The loop has no exit of its own: only an exception such as Quit leaves it. A headless run
    // ends with its script.
    while (!options.headless)
        host.Frame();
}

// Raises `quitting` first, so that the game can save its data.
static void End()
{
    ThisDevice().quitting();
    Scene::End();
}

static int Run(const Options& options, const Script& script)
{
    int code = 0;
    try
    {
        Play(options, script);
    }
    catch (const Quit&)
    {
    }
    catch (const std::exception& problem)
    {
        std::cerr << problem.what() << "\n";
        code = 1;
    }
    // Reached after a failure as well, so the game can still save. Play has returned by now, and
    // its Host is gone.
    End();
    return code;
}

int main(int count, char** arguments)
{
    try
    {
        const Options options = ParseOptions({arguments + 1, arguments + count});
        if (options.help)
        {
            std::cout << HelpText() << "\n" << Script::HelpText();
            return 0;
        }
        const Script script = options.script.empty() ? Script() : Script(options.script);
        // Outlives Run, and so the saving that End sets off.
        const DataFolder data(options);
        ConfigureDevice(options, data);
        return Run(options, script);
    }
    catch (const std::invalid_argument& mistake)
    {
        std::cerr << "pondlight: " << mistake.what() << "\n";
        return 2;
    }
}
