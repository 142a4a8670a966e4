#include "app/Script.h"

#include "app/Host.h"
#include "app/Options.h"
#include "app/Person.h"
#include "app/ScreenText.h"
#include "app/Words.h"
#include "engine/core/Scene.h"
#include "engine/host/Picture.h"
#include <algorithm>
#include <fstream>
#include <iostream>
#include <stdexcept>

namespace app
{

using Action = std::function<void(Person&)>;

struct Command
{
    std::string name, usage, meaning;
    Action (*read)(Words& words);
};

static const std::vector<Command> Commands{
    {"wait", "SECONDS", "lets time pass",
     [](Words& words) -> Action {
         return [seconds = words.NextNumber()](Person& person) { person.Wait(seconds); };
     }},
    {"tap", "TARGET", "touches it",
     [](Words& words) -> Action {
         return [target = words.NextTarget()](Person& person) { person.Tap(target); };
     }},
    {"press", "TARGET", "lays the finger on it",
     [](Words& words) -> Action {
         return [target = words.NextTarget()](Person& person) { person.Press(target); };
     }},
    {"move", "TARGET", "slides the finger there",
     [](Words& words) -> Action {
         return [target = words.NextTarget()](Person& person) { person.Move(target); };
     }},
    {"release", "", "lifts the finger",
     [](Words&) -> Action { return [](Person& person) { person.Release(); }; }},
    {"drag", "FROM TO [SECONDS]", "press, move and release",
     [](Words& words) -> Action {
         Target from = words.NextTarget(), to = words.NextTarget();
         float seconds = words.NextNumber(Person::MoveSeconds);
         return [=](Person& person) { person.Drag(from, to, seconds); };
     }},
    {"back", "", "presses the back key",
     [](Words&) -> Action { return [](Person& person) { person.PressBack(); }; }},
    {"pause", "", "puts the phone into a pocket",
     [](Words&) -> Action { return [](Person& person) { person.PutAway(); }; }},
    {"resume", "", "takes it out again",
     [](Words&) -> Action { return [](Person& person) { person.TakeOut(); }; }},
    {"restart", "", "kills the game and starts it again",
     [](Words&) -> Action { return [](Person& person) { person.Restart(); }; }},
    {"clear", "", "plays the stage to its good end",
     [](Words&) -> Action { return [](Person& person) { person.ClearStage(); }; }},
    {"lose", "", "plays so badly that no move is left",
     [](Words&) -> Action { return [](Person& person) { person.Lose(); }; }},
    {"type", "TEXT", "where the cursor is; \\n submits, \\b deletes",
     [](Words& words) -> Action { return [text = words.Rest()](Person& person) { person.Type(text); }; }},
    {"shot", "FILE.png [SCALE]", "saves a picture of the screen",
     [](Words& words) -> Action {
         std::string file = words.Next();
         float scale = words.NextNumber(1);
         return [=](Person&) { engine::SavePicture(file, scale); };
     }},
    {"tree", "[NODE]", "prints what is to be seen: place and size, text, sprite",
     [](Words& words) -> Action {
         if (!words.Any())
             return [](Person&) { std::cout << ScreenText(engine::Scene::Root()) << std::flush; };
         return [node = words.NextNode()](Person& person) {
             person.Expect(node);
             std::cout << ScreenText(node.Seen().front()) << std::flush;
         };
     }},
    {"expect", "NODE [TEXT]", "is it there, and does it read so?",
     [](Words& words) -> Action {
         Target node = words.NextNode();
         std::optional<std::string> text = words.Any() ? std::optional(words.Rest()) : std::nullopt;
         return [=](Person& person) { person.Expect(node, text); };
     }},
    {"absent", "NODE", "is it gone?",
     [](Words& words) -> Action {
         return [node = words.NextNode()](Person& person) { person.ExpectNo(node); };
     }},
    {"quit", "", "ends the program", [](Words&) -> Action { return [](Person&) { throw Quit(); }; }},
};

static Action ReadCommand(Words& words)
{
    std::string name = words.Next();
    auto command = std::ranges::find(Commands, name, &Command::name);
    if (command == Commands.end())
        throw std::invalid_argument("there is no command " + name);
    try
    {
        Action action = command->read(words);
        if (words.Any())
            throw std::invalid_argument("'" + words.Next() + "' is too much");
        return action;
    }
    catch (const std::invalid_argument& wrong)
    {
        throw std::invalid_argument(std::string(wrong.what()) + "; it goes: " + name + " " + command->usage);
    }
}

Script::Script(const std::string& file)
{
    std::ifstream lines(file);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number)
    {
        std::string place = file + ":" + std::to_string(number) + ": ";
        try
        {
            if (Words words(line); words.Any())
                _steps.push_back({place + line, ReadCommand(words)});
        }
        catch (const std::invalid_argument& wrong)
        {
            throw std::invalid_argument(place + wrong.what());
        }
    }
    if (!lines.eof())
        throw std::invalid_argument("can't read " + file);
}

void Script::Play(Person& person) const
{
    for (const Step& step : _steps)
    {
        try
        {
            step.act(person);
        }
        catch (const std::runtime_error& problem)
        {
            throw std::runtime_error(step.place + ": " + problem.what());
        }
    }
}

std::string Script::HelpText()
{
    std::string text = "A script has one command a line, and # begins a comment:\n\n";
    for (const Command& command : Commands)
        text += HelpLine(command.name + " " + command.usage, command.meaning);
    return text +
           "\nA NODE has a name, like btn_hint, or a path, like GameSceneView/btn_hint. A TARGET is a node\n"
           "or a pixel, like 540,1200. Commands wait up to five seconds for what they name. If it does\n"
           "not come they say what is there instead, and the program ends with code 1.\n";
}

} // namespace app
