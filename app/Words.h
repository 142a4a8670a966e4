#pragma once

#include "app/Target.h"

namespace app
{

// The words of a line in a script, handed out one after the other. Blanks part them unless they stand in
// quotes, \n is the return key, \b deletes, and # begins a comment. A missing word throws a
// std::invalid_argument.
class Words
{
public:
    explicit Words(const std::string& line);

    bool Any() const { return _next < _words.size(); }
    std::string Next();
    Target NextTarget() { return Target(Next()); }
    Target NextNode();
    float NextNumber(); // not below 0
    float NextNumber(float otherwise) { return Any() ? NextNumber() : otherwise; }
    std::string Rest();

private:
    std::vector<std::string> _words;
    size_t _next = 0;
};

} // namespace app
