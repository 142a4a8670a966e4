#include "sdk/core/web/Smtp.h"

#include "TestServer.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace sdk
{
namespace
{

// An SMTP server that accepts one email. `offer` is the extension it announces besides AUTH PLAIN.
class MailTestServer
{
public:
    explicit MailTestServer(const std::string& caFile, const std::string& offer = "STARTTLS")
        : _tlsContext(MakeTlsContext(caFile)),
          _server([this, offer](int connection) { Serve(connection, offer); })
    {
    }

    std::string Address(const std::string& host) const { return host + _server.port; }

    std::string Received() // all that the client sent after that
    {
        _server.End();
        return _received;
    }

private:
    void Serve(int connection, const std::string& offer)
    {
        SendText(connection, "220 pond\r\n");
        Receive(connection);
        SendText(connection, "250-pond\r\n250-AUTH PLAIN\r\n250 " + offer + "\r\n");
        _received = Receive(connection);
        if (_received == "STARTTLS\r\n")
            ServeTls(connection);
    }

    void ServeTls(int connection)
    {
        SendText(connection, "220 go\r\n");
        Owned<SSL> tls(SSL_new(_tlsContext.get()), SSL_free);
        SSL_set_fd(tls.get(), connection);
        if (SSL_accept(tls.get()) != 1)
            return;
        char text[4096];
        const std::string login = "AUTH PLAIN\r\n"; // the credentials follow on the next line
        bool isData = false;
        for (int length; (length = SSL_read(tls.get(), text, sizeof text)) > 0;)
        {
            std::string command(text, size_t(length));
            _received += command;
            if (isData && !_received.ends_with("\r\n.\r\n"))
                continue;
            std::string reply = command.starts_with("EHLO")            ? "250-pond\r\n250 AUTH PLAIN\r\n"
                                : command == login                     ? "334 \r\n"
                                : _received.ends_with(login + command) ? "235 welcome\r\n"
                                : command == "DATA\r\n"                ? "354 go on\r\n"
                                                                       : "250 fine\r\n";
            isData = command == "DATA\r\n";
            SSL_write(tls.get(), reply.data(), int(reply.size()));
        }
    }

    Owned<SSL_CTX> _tlsContext;
    std::string _received;
    TestServer _server;
};

engine::Future<std::string> ErrorOfSending(EmailMessage email, MailServer server)
{
    try
    {
        co_await SendEmail(email, server, "secret");
    }
    catch (const std::exception& error)
    {
        co_return error.what();
    }
    co_return "";
}

struct SmtpTest : testing::Test
{
    engine::Player player;
    engine::TemporaryFolder folder;
    const std::string known = folder.path + "/ca.pem";

    std::string Send(const EmailMessage& email, const MailServer& server)
    {
        engine::Future<std::string> error = ErrorOfSending(email, server);
        player.Wait(0.1f);
        EXPECT_TRUE(error.Done());
        return error.Result().value_or("nothing");
    }
};

const EmailMessage toSupport{
    "player@pond.example", {"a@pond.example", "b@pond.example"}, "池 & a_b", "One\n.\r\nTwo", 1700000000};

TEST_F(SmtpTest, SendsToATrustedServer)
{
    MailTestServer server(known);
    EXPECT_EQ(Send(toSupport, {server.Address("localhost"), known}), "");
    const std::string heard = server.Received();
    for (const char* part :
         {"\r\nAHBsYXllckBwb25kLmV4YW1wbGUAc2VjcmV0\r\n", // "\0player@pond.example\0secret"
          "MAIL FROM:<player@pond.example>", "RCPT TO:<b@pond.example>",
          "\r\nDate: Tue, 14 Nov 2023 22:13:20 +0000\r\nFrom: player@pond.example\r\n",
          "\r\nTo: a@pond.example,\r\n b@pond.example\r\n",
          "\r\nSubject: =?UTF-8?Q?=E6=B1=A0=20=26=20a=5Fb?=\r\n",
          "\r\nContent-Type: text/plain; charset=utf-8\r\n",
          "\r\n\r\nT25lDQouDQpUd28=\r\n"}) // "One\r\n.\r\nTwo"
        EXPECT_NE(heard.find(part), std::string::npos) << part << " is not in\n" << heard;
}

TEST_F(SmtpTest, LongLinesAreSplitBetweenCharacters)
{
    EmailMessage wordy = toSupport;
    for (int i = 0; i < 50; ++i)
        wordy.subject += "池";
    wordy.body = std::string(1000, 'x');
    MailTestServer server(known);
    EXPECT_EQ(Send(wordy, {server.Address("localhost"), known}), "");
    const std::string heard = server.Received();
    EXPECT_NE(heard.find("=E6=B1=A0?=\r\n =?UTF-8?Q?=E6=B1=A0"), std::string::npos) << heard;
    for (size_t start = 0, end; (end = heard.find("\r\n", start)) != std::string::npos; start = end + 2)
        EXPECT_LE(end - start, 80); // the longest line is libcurl's first MIME header
}

TEST_F(SmtpTest, PasswordIsSentOnlyToATrustedServer)
{
    const struct
    {
        std::string why, host, caFile, offer;
    } cases[]{{"nobody trusts it", "localhost", "", "STARTTLS"},
              {"its certificate is another's", "127.0.0.1", known, "STARTTLS"},
              {"others can listen", "localhost", known, "HELP"}};
    for (const auto& [why, host, caFile, offer] : cases)
    {
        MailTestServer server(known, offer);
        EXPECT_NE(Send(toSupport, {server.Address(host), caFile}), "") << why;
        EXPECT_EQ(server.Received(), offer == "STARTTLS" ? "STARTTLS\r\n" : "") << why;
    }
}

TEST_F(SmtpTest, InvalidEmailsAreRefused)
{
    const std::pair<EmailMessage, std::string> cases[]{
        {{"a@b", {}, "", ""}, "the email has no recipient"},
        {{"a@b\r\nRCPT TO:<c@d>", {"a@b"}, "", ""},
         "a text that must be a single line has control characters"},
        {{"a@b", {"a@b>, <c@d"}, "", ""}, "'a@b>, <c@d' isn't an email address"},
        {{"a@b", {"a@b"}, "Hello\r\nBcc: c@d", ""},
         "a text that must be a single line has control characters"}};
    for (const auto& [email, error] : cases)
        EXPECT_EQ(Send(email, {"localhost:1", ""}), error);
}

} // namespace
} // namespace sdk
