#include "sdk/core/web/Url.h"

#include <curl/curl.h>
#include <memory>

namespace sdk
{

std::string Url::Escape(const std::string& text)
{
    if (text.empty())
        return ""; // for libcurl, length 0 means strlen
    return std::unique_ptr<char, void (*)(void*)>(curl_easy_escape(nullptr, text.data(), int(text.size())),
                                                  curl_free)
        .get();
}

} // namespace sdk
