/*
 * Defers a node's layout with Scene::After; an empty `node` is skipped.
 */
#include "framework/utility/UI.h"

#include "engine/tree/Scene.h"

namespace game::Utility
{

void UI::RefreshLayout(Ref<Node> node)
{
    Scene::After(0, [node] {
        if (node)
            node->LayOutNow();
    });
}

} // namespace game::Utility
