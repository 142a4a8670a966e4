#pragma once

#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace sdk::StrataAds
{

enum class StrataAdsErrorCode {
    Unknown = 3000,
    InitializationFailed,
    PluginNotReady,
    AdObjectConversionFailed,
    AdOperationFailed,
    AdHandleResultFailed,
    AdDestroyed
};

// An error of the native ads SDK, or of the calls to it. what() has the context and the inner exception:
//     [AdOperationFailed] 执行操作失败: 加载横幅广告时发生错误
//     Context: method=LoadBannerAd, nativeErrorCode=bad_argument, engineId=7
//     InnerException: [bad_argument] ..
// The context never has keys or tokens.
struct StrataAdsException : std::runtime_error
{
    using Context = std::vector<std::pair<std::string, std::string>>;

    StrataAdsException(StrataAdsErrorCode code, const std::string& message, const Context& context = {},
                       const std::string& innerException = "");

    StrataAdsErrorCode ErrorCode;
};

} // namespace sdk::StrataAds
