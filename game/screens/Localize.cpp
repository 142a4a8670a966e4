/*
 * Fills its node's text on construction from the term in its settings.
 */
#include "game/screens/Localize.h"

#include "game/screens/LocalizationUtil.h"

namespace game
{

Localize::Localize()
{
    node.text = LocalizationUtil::Translate(Setting("term", ""));
}

} // namespace game
