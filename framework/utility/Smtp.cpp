/*
 * Builds a plain-text mail and delivers it with libcurl. Letter::Text checks the addresses and the
 * subject and puts headers and a Base64 body into one string. MailServer::Send hands that string
 * to libcurl piece by piece through TakePart, blocking until the transfer succeeds, fails or times
 * out.
 */
#include "framework/utility/Smtp.h"

#include "framework/utility/Base64.h"
#include <algorithm>
#include <cstring>
#include <curl/curl.h>
#include <iomanip>
#include <memory>
#include <regex>
#include <sstream>
#include <stdexcept>

namespace game
{

// Limits the whole transfer, connecting included, not just one step.
static constexpr long SecondsToSend = 10;

// ---------------------------------------------------------------- the letter

static const std::string& Checked(const std::string& text)
{
    // Letters are compared as unsigned, so the bytes of UTF-8 text, all above 127, pass.
    if (std::ranges::any_of(text, [](unsigned char letter) { return letter < ' ' || letter == 127; }))
        throw std::invalid_argument("there are control characters in an address or the subject");
    return text;
}

static const std::string& CheckedAddress(const std::string& address)
{
    if (Checked(address).find('@') == std::string::npos || address.find_first_of(" <>,") != std::string::npos)
        throw std::invalid_argument("'" + address + "' is no mail address");
    return address;
}

// In pieces between whole letters, since no line of a header may be long.
static std::string Encoded(const std::string& subject)
{
    // A multiple of 3, so a full piece needs no padding. With the 12 characters around it, it has
    // 68, within the limit of 75 for an encoded word.
    constexpr size_t Most = 42; // bytes: 56 digits
    std::string lines;
    for (size_t start = 0, end = 0; start < subject.size(); start = end)
    {
        end = std::min(start + Most, subject.size());
        // Bytes of the form 10xxxxxx continue a letter, so the cut moves back to the letter's
        // first byte: if a three-byte letter starts at offset 41, the piece ends at 41 instead of
        // 42. The lower bound keeps each piece at 38 bytes or more, so the loop advances even on
        // malformed text.
        while (end < subject.size() && (subject[end] & 0xC0) == 0x80 && end > start + Most - 4)
            --end;
        lines += (start ? "\r\n " : "") +
                 ("=?UTF-8?B?" + Utility::Base64::Encode(subject.substr(start, end - start))) + "?=";
    }
    return lines;
}

static std::string InLines(const std::string& digits)
{
    std::string lines;
    // 100 digits become a line of 76 and one of 24.
    for (size_t start = 0; start < digits.size(); start += 76)
        lines += digits.substr(start, 76) + "\r\n";
    return lines;
}

static std::string Date(long long time)
{
    std::tm date = Utility::Time::GetDateTime(time);
    std::ostringstream text;
    text << std::put_time(&date, "%a, %d %b %Y %H:%M:%S +0000");
    return text.str();
}

std::string Letter::Text() const
{
    if (to.empty())
        throw std::invalid_argument("the letter goes to nobody");
    std::string receivers;
    for (const std::string& address : to)
        receivers += (receivers.empty() ? "" : ",\r\n ") + CheckedAddress(address);
    // The pattern takes "\r\n" as one break, so existing pairs aren't doubled, while a lone "\r"
    // or "\n" becomes a pair.
    const std::string lines = std::regex_replace(body, std::regex("\r\n?|\n"), "\r\n");
    return "Date: " + Date(time) + "\r\nFrom: " + CheckedAddress(from) + "\r\nTo: " + receivers +
           "\r\nSubject: " + Encoded(Checked(subject)) +
           "\r\nMIME-Version: 1.0\r\nContent-Type: text/plain; charset=utf-8\r\n"
           "Content-Transfer-Encoding: base64\r\n\r\n" +
           InLines(Utility::Base64::Encode(lines));
}

// ---------------------------------------------------------------- the server

static size_t TakePart(char* to, size_t size, size_t count, void* rest)
{
    // libcurl calls this repeatedly. The view shrinks by what was copied, and once it is empty the
    // returned 0 ends the upload.
    auto& text = *static_cast<std::string_view*>(rest);
    size_t length = std::min(size * count, text.size());
    std::memcpy(to, text.data(), length);
    text.remove_prefix(length);
    return length;
}

void MailServer::Send(const Letter& letter, const std::string& password) const
{
    // Built before connecting, so a bad address throws before anything is sent. `rest` points into
    // `text`, which must stay unchanged until the transfer ends.
    const std::string text = letter.Text();
    std::string_view rest = text;
    std::unique_ptr<CURL, void (*)(CURL*)> curl(curl_easy_init(), curl_easy_cleanup);
    curl_slist* addresses = nullptr;
    for (const std::string& address : letter.to)
        addresses = curl_slist_append(addresses, address.c_str());
    // libcurl doesn't copy this list, so it has to outlive the transfer.
    std::unique_ptr<curl_slist, void (*)(curl_slist*)> receivers(addresses, curl_slist_free_all);

    // curl_easy_setopt is variadic and converts nothing: numbers must be passed as long, hence
    // `1L`.
    auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl.get(), option, value); };
    std::string url = "smtp://" + host + (host.find(':') == std::string::npos ? ":587" : "");
    set(CURLOPT_URL, url.c_str());
    set(CURLOPT_USE_SSL, long(CURLUSESSL_ALL)); // nothing is told before the line is safe
    if (!authorities.empty())
        set(CURLOPT_CAINFO, authorities.c_str());
    set(CURLOPT_USERNAME, letter.from.c_str());
    set(CURLOPT_PASSWORD, password.c_str());
    set(CURLOPT_MAIL_FROM, letter.from.c_str());
    set(CURLOPT_MAIL_RCPT, receivers.get());
    set(CURLOPT_READFUNCTION, TakePart);
    set(CURLOPT_READDATA, &rest);
    set(CURLOPT_UPLOAD, 1L);
    set(CURLOPT_TIMEOUT, SecondsToSend);
    set(CURLOPT_NOSIGNAL, 1L); // there are other threads
    if (CURLcode code = curl_easy_perform(curl.get()); code != CURLE_OK)
        throw std::runtime_error(curl_easy_strerror(code));
}

} // namespace game
