#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Scales sprites to the size of the screen, keeping their aspect ratio.
class SpriteAdapter : public Component
{
public:
    enum class EUpdateType { UpdateOnAwake, UpdateOnViewportChanged };
    enum class EFillModel {
        ShowAll, // fits the whole sprite on the screen
        Full,    // covers the whole screen
        WithHeight,
        WithWidth,
        Show90Percent // 90% of the sprite's width fills the screen
    };

    struct SpriteInfo
    {
        std::string Value; // path of the node
        EFillModel Model = EFillModel::ShowAll;

        void Fields(auto& field) { field("Value", Value), field("Model", Model); }
    };

    SpriteAdapter();

    static void AdaptSpriteRender(Node& picture, EFillModel model);

private:
    void OnResize() override;
    void AdaptAll();

    const EUpdateType _tickType = Setting("TickType", EUpdateType::UpdateOnAwake);
    const std::vector<SpriteInfo> _members = Setting("Members", std::vector<SpriteInfo>());
};

} // namespace game
