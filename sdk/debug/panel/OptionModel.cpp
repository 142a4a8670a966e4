#include "sdk/debug/panel/OptionModel.h"

#include "engine/host/Device.h"

namespace sdk
{

OptionModel& OptionModel::AddButton(std::string label, std::function<void()> onClicked)
{
    Items.push_back(OptionButtonData{std::move(label), std::move(onClicked)});
    return *this;
}

OptionModel& OptionModel::AddCopyButton(std::function<void()> onClicked)
{
    auto copy = [content = ContentDel, onClicked = std::move(onClicked)] {
        engine::ThisDevice().CopyText(content ? content() : "");
        if (onClicked)
            onClicked();
    };
    Items.push_back(OptionButtonData{"Copy", copy, "btn_copy"});
    return *this;
}

OptionModel& OptionModel::AddInput(std::shared_ptr<std::string> content)
{
    Items.push_back(OptionInputData{std::move(content), {}});
    return *this;
}

OptionModel& OptionModel::SetDetails(StringValueDelegate details, std::function<void()> onIconClicked)
{
    DetailsDel = std::move(details);
    DetailsIconClickHandler = std::move(onIconClicked);
    return *this;
}

} // namespace sdk
