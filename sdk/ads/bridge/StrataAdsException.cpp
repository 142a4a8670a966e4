/*
 * Builds the text of a StrataAdsException once, in the constructor, and hands it to
 * std::runtime_error, so what() returns it complete. The context and the inner exception survive
 * only as part of that text; the code is also kept as a field.
 */
#include "sdk/ads/bridge/StrataAdsException.h"

#include "engine/values/Format.h"

namespace sdk::StrataAds
{

static const char* DescriptionOf(StrataAdsErrorCode code)
{
    switch (code)
    {
    case StrataAdsErrorCode::Unknown:
        return "未知错误";
    case StrataAdsErrorCode::InitializationFailed:
        return "初始化失败";
    case StrataAdsErrorCode::PluginNotReady:
        return "插件未就绪";
    case StrataAdsErrorCode::AdObjectConversionFailed:
        return "对象转换失败";
    case StrataAdsErrorCode::AdOperationFailed:
        return "执行操作失败";
    case StrataAdsErrorCode::AdDestroyed:
        return "广告已销毁";
    default:
        return "未定义错误";
    }
}

// engine::ToText has no names for enumerators with such high values.
static const char* NameOf(StrataAdsErrorCode code)
{
    static constexpr const char* names[] = {
        "Unknown",           "InitializationFailed", "PluginNotReady", "AdObjectConversionFailed",
        "AdOperationFailed", "AdHandleResultFailed", "AdDestroyed"};
    // The names must stay in the order of the enum, which counts up from 3000: AdOperationFailed
    // is 3004 and takes index 4. A code outside 3000 to 3006 would read outside the table.
    return names[int(code) - int(StrataAdsErrorCode::Unknown)];
}

static std::string TextOf(StrataAdsErrorCode code, const std::string& message,
                          const StrataAdsException::Context& context, const std::string& innerException)
{
    std::string text = engine::Format("[{0}] {1}", NameOf(code), DescriptionOf(code));
    if (!message.empty())
        text += ": " + message;
    // The first entry gets the "Context" heading: exchange returns it and leaves ", " for the
    // rest. Without entries, no line is added.
    std::string separator = "\nContext: ";
    for (const auto& [key, value] : context)
        text += std::exchange(separator, ", ") + key + "=" + value;
    if (!innerException.empty())
        text += "\nInnerException: " + innerException;
    return text;
}

StrataAdsException::StrataAdsException(StrataAdsErrorCode code, const std::string& message,
                                       const Context& context, const std::string& innerException)
    : std::runtime_error(TextOf(code, message, context, innerException)), ErrorCode(code)
{
}

} // namespace sdk::StrataAds
