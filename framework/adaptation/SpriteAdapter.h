#pragma once

#include "framework/core/Names.h"

namespace game
{

// Scales pictures to the screen, keeping their shape.
class SpriteAdapter : public Component
{
public:
    enum class EUpdateType { UpdateOnAwake, UpdateOnViewportChanged };
    enum class EFillModel {
        ShowAll, // the whole picture can be seen
        Full,    // the whole screen is covered
        WithHeight,
        WithWidth,
        Show90Percent // of its width
    };

    struct SpriteInfo
    {
        std::string Value; // the node
        EFillModel Model = EFillModel::ShowAll;

        void Fields(auto& field) { field("Value", Value), field("Model", Model); }
    };

    SpriteAdapter();

    static void AdaptSpriteRender(Node& picture, EFillModel model);

private:
    void AdaptAll();

    const EUpdateType _tickType = Setting("TickType", EUpdateType::UpdateOnAwake);
    const std::vector<SpriteInfo> _members = Setting("Members", std::vector<SpriteInfo>());
};

} // namespace game
