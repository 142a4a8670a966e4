#include "sdk/uikit/dialogs/KivoUIRoot.h"

#include "engine/tree/Scene.h"
#include "sdk/uikit/KivoApp.h"

namespace sdk
{

Ref<Node> KivoUIRoot::PopUpNode()
{
    engine::Node& scene = engine::Scene::Root();
    Ref<Node> root = scene.FindChild("kivo_ui_root");
    if (!root)
        root = KivoAssetManager::CreateGameObject("dialog/kivo_ui_root", scene);
    return root->Child("popups");
}

KivoUIRoot::KivoUIRoot()
{
    node.backKey.Connect(this, [] {}); // keeps it from the screens, also if the top popup doesn't use it
}

void KivoUIRoot::OnFrame(float)
{
    const int top = int(_mask->Parent()->Children().size()) - 1;
    if (top == 0) // only the mask is left
        node.Destroy();
    else if (_mask->Index() != top - 1)
        _mask->SetIndex(top - 1);
}

} // namespace sdk
