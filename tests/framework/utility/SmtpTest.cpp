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

// A mail server on this machine for one letter, with a certificate that only `authorities` knows.
class TestServer
{
public:
    explicit TestServer(const std::string& authorities)
    {
        MakeCertificate(authorities);
        sockaddr_in place{
            .sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof place;
        auto* address = reinterpret_cast<sockaddr*>(&place);
        bind(_door, address, size);
        listen(_door, 1);
        getsockname(_door, address, &size);
        host = "localhost:" + std::to_string(ntohs(place.sin_port));
        _thread = std::thread([this] { Serve(); });
    }
    ~TestServer() { End(); }

    std::string host, heard; // all that it was told, over the safe line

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

    void Serve()
    {
        timeval patience{.tv_sec = 10, .tv_usec = 0};
        setsockopt(_door, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        int line = accept(_door, nullptr, nullptr);
        setsockopt(line, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        char text[4096];
        auto answer = [&](const std::string& reply) { return write(line, reply.data(), reply.size()) > 0; };
        bool isReady = answer("220 pond\r\n") && read(line, text, sizeof text) > 0 &&
                       answer("250-pond\r\n250 STARTTLS\r\n") && read(line, text, sizeof text) > 0 &&
                       answer("220 go\r\n");
        Owned<SSL> safe(SSL_new(_context.get()), SSL_free);
        SSL_set_fd(safe.get(), line);
        if (isReady && SSL_accept(safe.get()) == 1)
            Talk(*safe);
        close(line);
        close(_door);
    }

    void Talk(SSL& safe)
    {
        char text[4096];
        const std::string login = "AUTH PLAIN\r\n"; // the password is the next line
        bool isLetter = false;
        for (int length; (length = SSL_read(&safe, text, sizeof text)) > 0;)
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
            SSL_write(&safe, reply.data(), int(reply.size()));
        }
    }

    int _door = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    Owned<SSL_CTX> _context{SSL_CTX_new(TLS_server_method()), SSL_CTX_free};
    std::thread _thread;
};

const Letter toSupport{"player@pond.example", {"a@pond.example", "b@pond.example"}, "池 & co", "One\n.\nTwo"};

TEST(SmtpTest, ALetterReachesATrustedServer)
{
    Player player;
    Assets::AddFolder("../../assets");
    TemporaryFolder folder;
    TestServer server(folder.path + "/ca.pem");
    GameSettingData::Setting().builtinInfo = {{"smtpHost", server.host},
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

TEST(SmtpTest, AnUnknownServerIsToldNothing)
{
    TemporaryFolder folder;
    TestServer server(folder.path + "/ca.pem");
    EXPECT_THROW(MailServer{.host = server.host}.Send(toSupport, "secret"), std::runtime_error);
    server.End();
    EXPECT_EQ(server.heard, "");
}

TEST(SmtpTest, ALetterIsPlainTextOfAnyScript)
{
    std::string text = toSupport.Text();
    EXPECT_NE(text.find("Subject: =?UTF-8?B?5rGgICYgY28=?=\r\n"), std::string::npos);
    EXPECT_TRUE(text.ends_with("\r\n\r\nT25lCi4KVHdv\r\n"));

    Letter wordy = toSupport;
    for (int i = 0; i < 50; ++i)
        wordy.subject += "池";
    wordy.body = std::string(1000, 'x');
    text = wordy.Text();
    for (size_t start = 0, end; (end = text.find("\r\n", start)) != std::string::npos; start = end + 2)
        EXPECT_LE(end - start, 78);
}

TEST(SmtpTest, NothingIsSmuggledIntoALetter)
{
    const Letter smugglers[]{{"a@b\r\nRCPT TO:<c@d>", {"a@b"}, "", ""},
                             {"a@b", {"a@b>, <c@d"}, "", ""},
                             {"a@b", {"a@b"}, "Hello\r\nBcc: c@d", ""}};
    for (const Letter& letter : smugglers)
        EXPECT_THROW(letter.Text(), std::invalid_argument);
}

} // namespace
} // namespace game
