/*
 * Cuts a script line into words on construction, then hands them out in order through Next, on
 * which the typed variants build. An unclosed quote is reported at once, a missing or unsuitable
 * word only when it is asked for. A word is used up even if its conversion fails.
 */
#include "app/Tokenizer.h"

#include "app/Numbers.h"
#include <cctype>
#include <stdexcept>

namespace app
{

static char AfterBackslash(char letter)
{
    return letter == 'n' ? '\n' : letter == 'b' ? '\b' : letter;
}

Tokenizer::Tokenizer(const std::string& line)
{
    bool isQuoted = false, isInWord = false;
    for (size_t i = 0; i < line.size(); ++i)
    {
        if (!isQuoted && std::isspace(static_cast<unsigned char>(line[i])))
        {
            isInWord = false;
            continue;
        }
        // Within a word, as in a#b, the sign is an ordinary character.
        if (!isInWord && line[i] == '#')
            return;
        // A quote starts a word too, so "" gives an empty one, and a"b c"d is the single word ab
        // cd.
        if (!std::exchange(isInWord, true))
            _words.emplace_back();
        if (line[i] == '"')
            isQuoted = !isQuoted;
        else if (line[i] == '\\' && i + 1 < line.size())
            _words.back() += AfterBackslash(line[++i]);
        else
            _words.back() += line[i];
    }
    if (isQuoted)
        throw std::invalid_argument("unclosed quote");
}

std::string Tokenizer::Next()
{
    if (!HasNext())
        throw std::invalid_argument("missing argument");
    return _words[_next++];
}

Target Tokenizer::NextNode()
{
    Target target = NextTarget();
    if (target.pixel)
        throw std::invalid_argument(target.text + " is not the name of a node");
    return target;
}

float Tokenizer::NextNumber()
{
    std::string word = Next();
    std::optional<float> number = ToNumber(word);
    if (!number || *number < 0)
        throw std::invalid_argument("'" + word + "' should be a number");
    return *number;
}

std::string Tokenizer::Rest()
{
    std::string rest = Next();
    while (HasNext())
        rest += " " + Next();
    return rest;
}

} // namespace app
