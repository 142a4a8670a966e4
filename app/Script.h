#pragma once

#include <functional>
#include <string>
#include <vector>

namespace app
{

class Person;

// What a person shall do, one command a line.
class Script
{
public:
    Script() = default; // nothing to do

    // Throws a std::invalid_argument that names the line which can't be understood.
    explicit Script(const std::string& file);

    // Throws a std::runtime_error that names the line at which things went otherwise.
    void Play(Person& person) const;

    static std::string HelpText();

private:
    struct Step
    {
        std::string place; // "win.script:7: tap btn_ok"
        std::function<void(Person&)> act;
    };

    std::vector<Step> _steps;
};

} // namespace app
