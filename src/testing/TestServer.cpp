/*
 * Runs a web server for a test and keeps a copy of each request before the test's answer function
 * sees it. For a secure server, MakeTls creates a new key and a self-signed certificate while the
 * server member is being constructed, and leaves the DER bytes in the string that Certificate()
 * returns. A mutex guards the list of requests, which the server's threads fill while the test
 * reads it.
 */
#include "testing/TestServer.h"
#include <openssl/ssl.h>

namespace Engine {
static std::shared_ptr<SSL_CTX> MakeTls(std::string& certificate) {
    const std::shared_ptr<EVP_PKEY> key(EVP_RSA_gen(2048), EVP_PKEY_free);
    const std::shared_ptr<X509> own(X509_new(), X509_free);
    // X.509 counts versions from zero, so 2 means version 3.
    X509_set_version(own.get(), 2);
    ASN1_INTEGER_set(X509_get_serialNumber(own.get()), 1);
    X509_gmtime_adj(X509_getm_notBefore(own.get()), -3600);
    X509_gmtime_adj(X509_getm_notAfter(own.get()), 24 * 3600);
    X509_set_pubkey(own.get(), key.get());
    auto* const name = X509_get_subject_name(own.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1,
                               0);
    // Issuer and subject are the same and the key signs itself, so a client must be given this
    // very certificate to accept it.
    X509_set_issuer_name(own.get(), name);
    X509_sign(own.get(), key.get(), EVP_sha256());

    // The call with null only returns the length. The second call writes the bytes and moves the
    // pointer it gets, hence the separate variable.
    certificate.resize(std::size_t(i2d_X509(own.get(), nullptr)));
    auto* out = reinterpret_cast<unsigned char*>(certificate.data());
    i2d_X509(own.get(), &out);
    std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    if (SSL_CTX_use_certificate(context.get(), own.get()) != 1 || SSL_CTX_use_PrivateKey(context.get(), key.get()) != 1)
        throw Error("can't make a certificate");
    return context;
}

TestServer::TestServer(Answer answer, Kind kind)
    : server(
          [this, answer = std::move(answer)](const Request& request) {
              // Noted first, so that a request is listed even if the answer throws.
              Note(request);
              return answer(request);
          },
          kind == Kind::Secure ? MakeTls(certificate) : nullptr) {}

void TestServer::Note(const Request& request) {
    std::lock_guard guard(lock);
    requests.push_back(request);
}

std::vector<TestServer::Request> TestServer::Requests() const {
    std::lock_guard guard(lock);
    return requests;
}
} // namespace Engine
