#include "engine/values/TypeNames.h"

namespace engine
{

detail::EnumeratorNames detail::ParseEnumeratorNames(std::string_view printed)
{
    EnumeratorNames names;
    printed.remove_prefix(printed.find("= <") + 3);
    for (std::string_view& name : names)
    {
        // Ends at a comma, but not at that of "Pair<int, bool>::Side::Left".
        auto end = std::ranges::find_if(printed, [depth = 0](char letter) mutable {
            depth += (letter == '<' || letter == '(') - (letter == '>' || letter == ')');
            return depth < 0 || (depth == 0 && letter == ',');
        });
        std::string_view value(printed.begin(), end);
        printed.remove_prefix(value.size() + 2);
        value.remove_prefix(value.rfind(':') + 1);
        if (value.find(')') == value.npos) // not a number, as in "(game::Side)7"
            name = value;
    }
    return names;
}

} // namespace engine
