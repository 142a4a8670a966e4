#pragma once

#include <functional>
#include <string>
#include <vector>

namespace app
{

class ScriptedPlayer;

// A parsed script of player input and checks, one command per line. HelpText lists the commands.
class Script
{
public:
    Script() = default; // without commands

    // Parses a file. Throws a std::invalid_argument that names the line with a syntax error.
    explicit Script(const std::string& file);

    // Runs the commands. Throws a std::runtime_error that names the line that failed, or Quit.
    void Play(ScriptedPlayer& player) const;

    static std::string HelpText();

private:
    struct Step
    {
        std::string location; // "win.script:7: tap btn_ok"
        std::function<void(ScriptedPlayer&)> run;
    };

    std::vector<Step> _steps;
};

} // namespace app
