/*
 * Reads a script into a list of steps and runs them later against a ScriptedPlayer. The
 * constructor hands each line to a Tokenizer, finds the command's row in the table Commands and
 * lets its parse function turn the remaining words into an Action, a closure that holds the parsed
 * values. Play calls these closures in order. So syntax errors surface before the first step runs,
 * as std::invalid_argument, while a step that fails during play throws std::runtime_error; both
 * get the file and line put in front.
 */
#include "app/Script.h"

#include "app/DumpTree.h"
#include "app/Host.h"
#include "app/Options.h"
#include "app/ScriptedPlayer.h"
#include "app/Tokenizer.h"
#include "engine/host/Picture.h"
#include "engine/tree/Scene.h"
#include <algorithm>
#include <fstream>
#include <iostream>
#include <stdexcept>

namespace app
{

using Action = std::function<void(ScriptedPlayer&)>;

// A row of the command table, which serves both parsing and the help. parse takes its words while
// the script is read, and the Action it returns acts only when the script is played.
struct Command
{
    std::string name, usage, description;
    Action (*parse)(Tokenizer& words);
};

static const std::vector<Command> Commands{
    {"wait", "SECONDS", "lets game time pass",
     [](Tokenizer& words) -> Action {
         return [seconds = words.NextNumber()](ScriptedPlayer& player) { player.Wait(seconds); };
     }},
    {"tap", "TARGET", "touches it briefly",
     [](Tokenizer& words) -> Action {
         return [target = words.NextTarget()](ScriptedPlayer& player) { player.Tap(target); };
     }},
    {"press", "TARGET", "puts the finger on it",
     [](Tokenizer& words) -> Action {
         return [target = words.NextTarget()](ScriptedPlayer& player) { player.Press(target); };
     }},
    {"move", "TARGET", "moves the finger there",
     [](Tokenizer& words) -> Action {
         return [target = words.NextTarget()](ScriptedPlayer& player) { player.Move(target); };
     }},
    {"release", "", "lifts the finger",
     [](Tokenizer&) -> Action { return [](ScriptedPlayer& player) { player.Release(); }; }},
    {"drag", "FROM TO [SECONDS]", "presses FROM, moves to TO and releases",
     [](Tokenizer& words) -> Action {
         // The order of these declarations is the order of the words in the script: FROM, TO, then
         // the optional SECONDS.
         Target from = words.NextTarget(), to = words.NextTarget();
         float seconds = words.NextNumber(ScriptedPlayer::MoveSeconds);
         return [=](ScriptedPlayer& player) { player.Drag(from, to, seconds); };
     }},
    {"back", "", "presses the back key",
     [](Tokenizer&) -> Action { return [](ScriptedPlayer& player) { player.PressBack(); }; }},
    {"pause", "", "sends the game to the background",
     [](Tokenizer&) -> Action { return [](ScriptedPlayer& player) { player.SendToBackground(); }; }},
    {"resume", "", "brings it back to the foreground",
     [](Tokenizer&) -> Action { return [](ScriptedPlayer& player) { player.BringToForeground(); }; }},
    {"restart", "", "kills the game and starts it again",
     [](Tokenizer&) -> Action { return [](ScriptedPlayer& player) { player.Restart(); }; }},
    {"clear", "", "plays until the stage is cleared",
     [](Tokenizer&) -> Action { return [](ScriptedPlayer& player) { player.ClearStage(); }; }},
    {"lose", "", "plays until no move is left",
     [](Tokenizer&) -> Action { return [](ScriptedPlayer& player) { player.Lose(); }; }},
    {"type", "TEXT", "types into the focused text field; \\n submits, \\b deletes",
     [](Tokenizer& words) -> Action {
         return [text = words.Rest()](ScriptedPlayer& player) { player.Type(text); };
     }},
    {"shot", "FILE.png [SCALE]", "saves a screenshot",
     [](Tokenizer& words) -> Action {
         std::string file = words.Next();
         float scale = words.NextNumber(1);
         return [=](ScriptedPlayer&) { engine::SaveImage(file, scale); };
     }},
    {"tree", "[NODE]", "prints all visible nodes: position and size, text, sprite",
     [](Tokenizer& words) -> Action {
         if (!words.HasNext())
             return [](ScriptedPlayer&) { std::cout << DumpTree(engine::Scene::Root()) << std::flush; };
         return [node = words.NextNode()](ScriptedPlayer& player) {
             // Expect waits until a match is visible or throws, so front() has an element to
             // return.
             player.Expect(node);
             std::cout << DumpTree(node.VisibleMatches().front()) << std::flush;
         };
     }},
    {"expect", "NODE [TEXT]", "fails unless the node is visible and shows this text",
     [](Tokenizer& words) -> Action {
         Target node = words.NextNode();
         // Without a text the step checks visibility only, since Expect takes nullopt to mean that
         // any text will do.
         std::optional<std::string> text = words.HasNext() ? std::optional(words.Rest()) : std::nullopt;
         return [=](ScriptedPlayer& player) { player.Expect(node, text); };
     }},
    {"absent", "NODE", "fails if the node is visible",
     [](Tokenizer& words) -> Action {
         return [node = words.NextNode()](ScriptedPlayer& player) { player.ExpectNo(node); };
     }},
    {"quit", "", "ends the program",
     [](Tokenizer&) -> Action { return [](ScriptedPlayer&) { throw Quit(); }; }},
};

static Action ParseCommand(Tokenizer& words)
{
    std::string name = words.Next();
    auto command = std::ranges::find(Commands, name, &Command::name);
    if (command == Commands.end())
        throw std::invalid_argument("there is no command " + name);
    try
    {
        Action action = command->parse(words);
        // Words that the command did not take are an error, so the surplus one in "release btn_ok"
        // is not silently ignored.
        if (words.HasNext())
            throw std::invalid_argument("unexpected '" + words.Next() + "'");
        return action;
    }
    catch (const std::invalid_argument& error)
    {
        // Reached by errors from the command's own parsing as well as by the surplus word above;
        // both get the usage added.
        throw std::invalid_argument(std::string(error.what()) + "; usage: " + name + " " + command->usage);
    }
}

Script::Script(const std::string& file)
{
    std::ifstream lines(file);
    std::string line;
    // Lines are counted from 1, including those without a command, so the number matches the one
    // in a text editor.
    for (int number = 1; std::getline(lines, line); ++number)
    {
        std::string location = file + ":" + std::to_string(number) + ": ";
        try
        {
            // A line without any words, such as a blank one, adds no step.
            if (Tokenizer words(line); words.HasNext())
                _steps.push_back({location + line, ParseCommand(words)});
        }
        catch (const std::invalid_argument& error)
        {
            throw std::invalid_argument(location + error.what());
        }
    }
    // getline stops at the end of the file or on a failure. A file that can't be opened fails
    // without reaching its end, so eof tells the two apart.
    if (!lines.eof())
        throw std::invalid_argument("can't read " + file);
}

void Script::Play(ScriptedPlayer& player) const
{
    for (const Step& step : _steps)
    {
        // Quit is no std::runtime_error and passes through to the caller, so a quit command isn't
        // reported as a failed step.
        try
        {
            step.run(player);
        }
        catch (const std::runtime_error& error)
        {
            // Gives, for example: win.script:7: tap btn_ok: it never stops moving.
            throw std::runtime_error(step.location + ": " + error.what());
        }
    }
}

std::string Script::HelpText()
{
    std::string text = "A script has one command per line; # starts a comment:\n\n";
    for (const Command& command : Commands)
        text += HelpLine(command.name + " " + command.usage, command.description);
    return text + R"(
A NODE is a name, like btn_hint, or a path, like GameSceneView/btn_hint. A TARGET is a
node or a position in pixels, like 540,1200. Each command waits up to five seconds for
what it needs. If that doesn't happen, the program prints what is there instead and
exits with code 1.
)";
}

} // namespace app
