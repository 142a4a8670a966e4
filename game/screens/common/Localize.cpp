/*
 * Sets its node's text on construction to the translation of the configured term.
 */
#include "game/screens/common/Localize.h"

#include "game/screens/common/LocalizationUtil.h"

namespace game
{

Localize::Localize()
{
    node.text = LocalizationUtil::Translate(Setting("term", ""));
}

} // namespace game
