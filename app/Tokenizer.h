#pragma once

#include "app/Target.h"

namespace app
{

// Splits a line of a script into words at white space, except within quotes. \n stands for the return key,
// \b for backspace, and # starts a comment. Next and its variants throw std::invalid_argument at the end.
class Tokenizer
{
public:
    explicit Tokenizer(const std::string& line);

    bool HasNext() const { return _next < _words.size(); }
    std::string Next();
    Target NextTarget() { return Target(Next()); }
    Target NextNode();
    float NextNumber(); // throws for a negative number
    float NextNumber(float defaultValue) { return HasNext() ? NextNumber() : defaultValue; }
    std::string Rest();

private:
    std::vector<std::string> _words;
    size_t _next = 0;
};

} // namespace app
