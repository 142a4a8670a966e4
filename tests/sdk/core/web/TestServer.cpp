#include "TestServer.h"

#include <algorithm>
#include <arpa/inet.h>
#include <openssl/pem.h>
#include <unistd.h>

namespace sdk
{

static void SetReceiveTimeout(int connection)
{
    timeval timeout{.tv_sec = 10};
    setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &timeout, sizeof timeout);
}

TestServer::TestServer(std::function<void(int connection)> serve, int clients)
    : _listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    auto* address = reinterpret_cast<sockaddr*>(&place);
    bind(_listener, address, size);
    listen(_listener, clients);
    getsockname(_listener, address, &size);
    port = ":" + std::to_string(ntohs(place.sin_port));
    SetReceiveTimeout(_listener);
    _thread = std::thread([=, this] {
        for (int client = 0; client < clients; ++client)
        {
            int connection = accept(_listener, nullptr, nullptr);
            if (connection < 0)
                break;
            SetReceiveTimeout(connection);
            serve(connection);
            close(connection);
        }
        close(_listener);
    });
}

void TestServer::End()
{
    if (_thread.joinable())
        _thread.join();
}

bool SendText(int connection, const std::string& text)
{
    return send(connection, text.data(), text.size(), MSG_NOSIGNAL) > 0;
}

std::string Receive(int connection)
{
    char text[4096];
    return std::string(text, size_t(std::max<ssize_t>(recv(connection, text, sizeof text, 0), 0)));
}

Owned<SSL_CTX> MakeTlsContext(const std::string& caFile)
{
    Owned<SSL_CTX> context{SSL_CTX_new(TLS_server_method()), SSL_CTX_free};
    SSL_CTX_set_num_tickets(context.get(), 0); // writing tickets to a closed connection raises SIGPIPE
    Owned<EVP_PKEY> key(EVP_RSA_gen(2048), EVP_PKEY_free);
    Owned<X509> certificate(X509_new(), X509_free);
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_set_pubkey(certificate.get(), key.get());
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"),
                               -1, -1, 0);
    X509_set_issuer_name(certificate.get(), name);
    X509_sign(certificate.get(), key.get(), EVP_sha256());
    SSL_CTX_use_certificate(context.get(), certificate.get());
    SSL_CTX_use_PrivateKey(context.get(), key.get());
    std::FILE* file = std::fopen(caFile.c_str(), "w");
    PEM_write_X509(file, certificate.get());
    std::fclose(file);
    return context;
}

} // namespace sdk
