#include "sdk/uikit/widgets/NavigationBar.h"

#include "framework/adaptation/ReverseRoot.h"
#include "sdk/uikit/widgets/Contents.h"

namespace sdk
{

static void ShowSelected(Ref<Node> tab, bool isSelected)
{
    tab->grow = isSelected ? 1.5f : 1;
    for (const char* part : {"img_selected", "txt_title"})
        tab->Child(part)->Show(isSelected);
}

Ref<NavigationBar> NavigationBar::Create(Ref<Node> container, const std::vector<NavigationBarItem>& items)
{
    auto bar = KivoAssetManager::GetComponent<NavigationBar>("navigation/navigation_bar", container);
    if (!bar)
        return bar;
    Ref<Node> prototype = bar->Child("item"), divider = bar->Child("divider");
    for (const NavigationBarItem& item : items)
    {
        if (&item != &items.front() && !divider->sprite.empty())
            divider->Copy()->Show();
        Ref<Node> tab = prototype->Copy();
        tab->name = engine::Format("item_{0}", item.ID);
        tab->Show();
        ShowSprite(tab->Child("icon"), item.Leading);
        tab->Child("icon")->Add<game::KeepReverseWhenAdded>();
        ShowText(tab->Child("txt_title"), item.Title);
        AddButtonListener(tab, bar, [bar, id = item.ID] { bar->Selected.Set(id); },
                          {.effectType = BtnEffectType::None});
        bar->Selected.Connect(
            tab, [tab, id = item.ID](std::optional<int> selected) { ShowSelected(tab, selected == id); });
    }
    return bar;
}

} // namespace sdk
