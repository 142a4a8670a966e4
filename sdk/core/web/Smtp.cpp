/*
 * Sends a plain text email over SMTP with libcurl. SendEmail creates an EmailTransfer, whose
 * constructor checks the addresses and builds headers and body, then adds server, encryption and
 * login, and awaits the transfer. A malformed address or an empty recipient list throws before
 * anything is sent.
 */
#include "sdk/core/web/Smtp.h"

#include "engine/tasks/Clock.h"
#include "sdk/core/web/Transfer.h"
#include "sdk/core/web/Url.h"
#include <algorithm>
#include <iomanip>
#include <regex>
#include <sstream>

namespace sdk
{

static const std::string& CheckedAddress(const std::string& address)
{
    // The listed characters separate or enclose addresses in a header, so one entry could
    // otherwise pass for several.
    if (CheckSingleLine(address).find('@') == std::string::npos ||
        address.find_first_of(" <>,") != std::string::npos)
        throw std::invalid_argument("'" + address + "' isn't an email address");
    return address;
}

// Encodes the subject as MIME encoded words, split between characters to keep header lines short.
static std::string Encoded(const std::string& subject)
{
    constexpr size_t MaxBytes = 18; // up to 54 characters once escaped
    std::string lines;
    for (size_t start = 0, end = 0; start < subject.size(); start = end)
    {
        end = std::min(start + MaxBytes, subject.size());
        // Moves the end back while it is inside a UTF-8 character: if a three-byte character
        // starts at byte 17, the piece ends at 17 instead of 18. The lower bound guarantees
        // progress on invalid text.
        while (end < subject.size() && (subject[end] & 0xC0) == 0x80 && end > start + MaxBytes - 4)
            --end;
        // Percent escapes become encoded words by changing the sign: "é" is "%C3%A9", then
        // "=C3=A9".
        std::string piece = Url::Escape(subject.substr(start, end - start));
        std::ranges::replace(piece, '%', '=');
        piece = std::regex_replace(piece, std::regex("_"), "=5F"); // in encoded words "_" is a space
        lines += (start ? "\r\n " : "") + ("=?UTF-8?Q?" + piece) + "?=";
    }
    return lines;
}

static std::string Date(std::time_t time)
{
    const std::tm date = engine::Clock::Utc(time * 1000LL);
    std::ostringstream text;
    text << std::put_time(&date, "%a, %d %b %Y %H:%M:%S +0000");
    return text.str();
}

static std::vector<std::string> HeadersOf(const EmailMessage& email)
{
    std::string recipients;
    // Each further address goes on a folded line, which starts with a space.
    for (const std::string& address : email.to)
        recipients += (recipients.empty() ? "" : ",\r\n ") + CheckedAddress(address);
    if (recipients.empty())
        throw std::invalid_argument("the email has no recipient");
    return {"Date: " + Date(email.time), "From: " + CheckedAddress(email.from), "To: " + recipients,
            "Subject: " + Encoded(CheckSingleLine(email.subject))};
}

namespace
{

class EmailTransfer : public Transfer
{
public:
    explicit EmailTransfer(const EmailMessage& email) : Transfer(SendTimeout)
    {
        SetLines(CURLOPT_HTTPHEADER, HeadersOf(email));
        SetLines(CURLOPT_MAIL_RCPT, email.to);
        Set(CURLOPT_MAIL_FROM, email.from.c_str());
        Set(CURLOPT_FORBID_REUSE, 1L); // close the authenticated connection

        // "\r\n?" takes a pair as one break, so existing "\r\n" isn't doubled.
        const std::string lines = std::regex_replace(email.body, std::regex("\r\n?|\n"), "\r\n");
        curl_mimepart* text = curl_mime_addpart(_parts.get());
        curl_mime_data(text, lines.data(), lines.size());
        curl_mime_type(text, "text/plain; charset=utf-8");
        // Base64 keeps long lines and non-ASCII text within what SMTP allows.
        curl_mime_encoder(text, "base64");
        Set(CURLOPT_MIMEPOST, _parts.get());
    }

private:
    static constexpr float SendTimeout = 10;

    // libcurl doesn't copy the parts, so they must live as long as the transfer uses them.
    std::unique_ptr<curl_mime, void (*)(curl_mime*)> _parts{curl_mime_init(Handle()), curl_mime_free};
};

} // namespace

engine::Task SendEmail(EmailMessage email, MailServer server, std::string password)
{
    auto transfer = std::make_shared<EmailTransfer>(email);
    // A host with its own port, such as "mail:2525", keeps it.
    const std::string port = server.host.find(':') == std::string::npos ? ":587" : "";
    transfer->Set(CURLOPT_URL, ("smtp://" + server.host + port).c_str());
    transfer->Set(CURLOPT_USE_SSL, long(CURLUSESSL_ALL)); // require TLS before the login
    if (!server.caFile.empty())
        transfer->Set(CURLOPT_CAINFO, server.caFile.c_str());
    transfer->Set(CURLOPT_USERNAME, email.from.c_str());
    transfer->Set(CURLOPT_PASSWORD, password.c_str());
    co_await Perform(transfer);
}

} // namespace sdk
