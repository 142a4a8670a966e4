#include "framework/utility/Smtp.h"

#include "engine/assets/Assets.h"
#include "framework/resources/GameSettingData.h"
#include "framework/utility/Base64.h"
#include "framework/utility/MailKit.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <thread>
#include <unistd.h>

namespace game
{
namespace
{

template <class T> using Owned = std::unique_ptr<T, void (*)(T*)>;

// A mail server on this machine for one letter, with a certificate that only `authorities` knows. `offer` is
// what it can do besides the login.
class TestServer
{
public:
    explicit TestServer(const std::string& authorities, const std::string& offer = "STARTTLS")
    {
        SSL_CTX_set_num_tickets(_context.get(), 0); // written to who has left, they would end the program
        MakeCertificate(authorities);
        sockaddr_in place{
            .sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof place;
        auto* address = reinterpret_cast<sockaddr*>(&place);
        bind(_door, address, size);
        listen(_door, 1);
        getsockname(_door, address, &size);
        port = ":" + std::to_string(ntohs(place.sin_port));
        _thread = std::thread([this, offer] { Serve(offer); });
    }
    ~TestServer() { End(); }

    std::string port, heard; // all that it was told after its offer

    void End()
    {
        if (_thread.joinable())
            _thread.join();
    }

private:
    void MakeCertificate(const std::string& authorities)
    {
        Owned<EVP_PKEY> key(EVP_RSA_gen(2048), EVP_PKEY_free);
        Owned<X509> certificate(X509_new(), X509_free);
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        X509_set_pubkey(certificate.get(), key.get());
        X509_NAME* name = X509_get_subject_name(certificate.get());
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC,
                                   reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
        X509_set_issuer_name(certificate.get(), name);
        X509_sign(certificate.get(), key.get(), EVP_sha256());
        SSL_CTX_use_certificate(_context.get(), certificate.get());
        SSL_CTX_use_PrivateKey(_context.get(), key.get());
        std::FILE* file = std::fopen(authorities.c_str(), "w");
        PEM_write_X509(file, certificate.get());
        std::fclose(file);
    }

    void Serve(const std::string& offer)
    {
        timeval patience{.tv_sec = 10, .tv_usec = 0};
        setsockopt(_door, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        int line = accept(_door, nullptr, nullptr);
        setsockopt(line, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        auto answer = [&](const std::string& reply) {
            send(line, reply.data(), reply.size(), MSG_NOSIGNAL);
            char text[4096];
            return std::string(text, size_t(std::max<ssize_t>(recv(line, text, sizeof text, 0), 0)));
        };
        answer("220 pond\r\n");
        heard = answer("250-pond\r\n250-AUTH PLAIN\r\n250 " + offer + "\r\n");
        if (heard == "STARTTLS\r\n")
            TalkSafely(line);
        close(line);
        close(_door);
    }

    void TalkSafely(int line)
    {
        send(line, "220 go\r\n", 8, MSG_NOSIGNAL);
        Owned<SSL> safe(SSL_new(_context.get()), SSL_free);
        SSL_set_fd(safe.get(), line);
        if (SSL_accept(safe.get()) != 1)
            return;
        char text[4096];
        const std::string login = "AUTH PLAIN\r\n"; // the password is the next line
        bool isLetter = false;
        for (int length; (length = SSL_read(safe.get(), text, sizeof text)) > 0;)
        {
            std::string told(text, size_t(length));
            heard += told;
            if (isLetter && !heard.ends_with("\r\n.\r\n"))
                continue;
            std::string reply = told.starts_with("EHLO")        ? "250-pond\r\n250 AUTH PLAIN\r\n"
                                : told == login                 ? "334 \r\n"
                                : heard.ends_with(login + told) ? "235 welcome\r\n"
                                : told == "DATA\r\n"            ? "354 go on\r\n"
                                                                : "250 fine\r\n";
            isLetter = told == "DATA\r\n";
            SSL_write(safe.get(), reply.data(), int(reply.size()));
        }
    }

    int _door = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    Owned<SSL_CTX> _context{SSL_CTX_new(TLS_server_method()), SSL_CTX_free};
    std::thread _thread;
};

const Letter toSupport{
    "player@pond.example", {"a@pond.example", "b@pond.example"}, "池 & co", "One\n.\r\nTwo", 1700000000};

TEST(SmtpTest, ALetterReachesATrustedServer)
{
    Player player;
    Assets::AddFolder("../../assets");
    TemporaryFolder folder;
    TestServer server(folder.path + "/ca.pem");
    GameSettingData::Setting().builtinInfo = {{"smtpHost", "localhost" + server.port},
                                              {"smtpAuthorities", folder.path + "/ca.pem"}};
    MailKit mail;
    Later<MailKit::SendCompleted> sent = mail.SendMailTo("7", toSupport, "secret");
    player.Wait(0.1f);
    server.End();
    ASSERT_TRUE(sent.Done());
    EXPECT_EQ(sent.Result()->error, "");
    EXPECT_EQ(sent.Result()->userToken, "AP_Comment【7】");
    for (std::string part : {Utility::Base64::Encode(std::string("\0player@pond.example\0secret", 27)),
                             std::string("MAIL FROM:<player@pond.example>"),
                             std::string("RCPT TO:<b@pond.example>"), toSupport.Text()})
        EXPECT_NE(server.heard.find(part), std::string::npos) << part;
}

TEST(SmtpTest, AnUnsafeServerIsNotToldThePassword)
{
    TemporaryFolder folder;
    const std::string known = folder.path + "/ca.pem";
    const struct
    {
        std::string why, host, authorities, offer;
    } cases[]{{"nobody trusts it", "localhost", "", "STARTTLS"},
              {"its certificate is another's", "127.0.0.1", known, "STARTTLS"},
              {"others can listen", "localhost", known, "HELP"}};
    for (const auto& [why, host, authorities, offer] : cases)
    {
        TestServer server(known, offer);
        EXPECT_THROW((MailServer{host + server.port, authorities}.Send(toSupport, "secret")),
                     std::runtime_error)
            << why;
        server.End();
        EXPECT_EQ(server.heard, offer == "STARTTLS" ? "STARTTLS\r\n" : "") << why;
    }
}

TEST(SmtpTest, WithoutAServerNothingIsSent)
{
    Player player;
    Assets::AddFolder("../../assets");
    MailKit mail;
    Later<MailKit::SendCompleted> sent = mail.SendMailTo("7", toSupport, "secret");
    ASSERT_TRUE(sent.Done());
    EXPECT_EQ(sent.Result()->error, "the settings of this build name no smtpHost");
}

TEST(SmtpTest, ALetterIsPlainTextOfAnyScript)
{
    std::string text = toSupport.Text();
    EXPECT_NE(text.find("Subject: =?UTF-8?B?5rGgICYgY28=?=\r\n"), std::string::npos);
    EXPECT_TRUE(text.starts_with("Date: Tue, 14 Nov 2023 22:13:20 +0000\r\n"));
    EXPECT_TRUE(text.ends_with("\r\n\r\n" + Utility::Base64::Encode("One\r\n.\r\nTwo") + "\r\n"));

    Letter wordy = toSupport;
    for (int i = 0; i < 50; ++i)
        wordy.subject += "池";
    wordy.body = std::string(1000, 'x');
    text = wordy.Text();
    std::string wholeLetters = wordy.subject.substr(0, 41);
    EXPECT_NE(text.find(Utility::Base64::Encode(wholeLetters) + "?=\r\n"), std::string::npos);
    for (size_t start = 0, end; (end = text.find("\r\n", start)) != std::string::npos; start = end + 2)
        EXPECT_LE(end - start, 78);
}

TEST(SmtpTest, ALetterThatSmugglesOrGoesToNobodyIsRefused)
{
    const Letter letters[]{{"a@b", {}, "", ""},
                           {"a@b\r\nRCPT TO:<c@d>", {"a@b"}, "", ""},
                           {"a@b", {"a@b>, <c@d"}, "", ""},
                           {"a@b", {"a@b"}, "Hello\r\nBcc: c@d", ""}};
    for (const Letter& letter : letters)
        EXPECT_THROW(letter.Text(), std::invalid_argument);
}

} // namespace
} // namespace game
