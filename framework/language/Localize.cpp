/*
 * Translates in the constructor, so a language must be selected before; otherwise the node shows
 * the key.
 */
#include "framework/language/Localize.h"

#include "framework/App.h"
#include "framework/language/LocalizationKit.h"

namespace game
{

Localize::Localize()
{
    node.text = App::Localization->Translate(Setting("term", ""));
}

} // namespace game
