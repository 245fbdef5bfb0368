#include "engine/net/trust.h"

#include "engine/base/log.h"
#include "engine/net/net.h"

#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>

namespace engine {
namespace {

// Loading a bundle takes longer than a frame lasts, so there is one store for all connections; the system's
// folder of certificates is only looked into when one of them is needed.
X509_STORE* trusted() {
    static X509_STORE* store = [] {
        X509_STORE* made = X509_STORE_new();
        X509_STORE_set_default_paths(made);
        ERR_clear_error();
        return made;
    }();
    return store;
}

}  // namespace

void check_certificates(ssl_ctx_st* context) {
    SSL_CTX_set1_cert_store(context, trusted());
    SSL_CTX_set_verify(context, SSL_VERIFY_PEER, nullptr);
    SSL_CTX_set_min_proto_version(context, TLS1_2_VERSION);
}

bool trust_certificates(std::string_view pem) {
    BIO* text = BIO_new_mem_buf(pem.data(), int(pem.size()));
    int count = 0;
    while (X509* certificate = PEM_read_bio_X509(text, nullptr, nullptr, nullptr)) {
        X509_STORE_add_cert(trusted(), certificate);
        X509_free(certificate);
        ++count;
    }
    BIO_free(text);
    ERR_clear_error();
    if (count == 0) {
        log_warn("no certificate in the text that was to be trusted");
    }
    return count > 0;
}

}  // namespace engine
