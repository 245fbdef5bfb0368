#include "engine/crypto/signature.h"

#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rsa.h>

namespace engine {
namespace {

constexpr size_t SHA256_SIZE = 32;

const unsigned char* raw(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }

// Without it OpenSSL asks for the password of a locked key on the terminal and waits.
int no_password(char*, int, int, void*) { return -1; }

using ReadPem = decltype(PEM_read_bio_PUBKEY);

std::shared_ptr<EVP_PKEY> read_rsa_key(std::string_view pem, ReadPem& read) {
    BIO* text = BIO_new_mem_buf(pem.data(), int(pem.size()));
    std::shared_ptr<EVP_PKEY> key(read(text, nullptr, no_password, nullptr), EVP_PKEY_free);
    BIO_free(text);
    // Failures stay in a queue of the thread, where TLS would later take them for its own.
    ERR_clear_error();
    return key && EVP_PKEY_is_a(key.get(), "RSA") ? key : nullptr;
}

// Ready for a digest of SHA-256; null when the key can't be used for that.
using Context = std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)>;

Context prepared(EVP_PKEY* key, int (*start)(EVP_PKEY_CTX*)) {
    Context context(EVP_PKEY_CTX_new(key, nullptr), EVP_PKEY_CTX_free);
    bool ready = context && start(context.get()) > 0 &&
                 EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_PADDING) > 0 &&
                 EVP_PKEY_CTX_set_signature_md(context.get(), EVP_sha256()) > 0;
    return ready ? std::move(context) : Context(nullptr, EVP_PKEY_CTX_free);
}

}  // namespace

PublicKey::PublicKey(std::string_view pem) : _key(read_rsa_key(pem, PEM_read_bio_PUBKEY)) {}

bool PublicKey::verifies(std::string_view digest, std::string_view signature) const {
    if (!_key || digest.size() != SHA256_SIZE) {
        return false;
    }
    Context context = prepared(_key.get(), EVP_PKEY_verify_init);
    bool good =
        context && EVP_PKEY_verify(context.get(), raw(signature), signature.size(), raw(digest), digest.size()) == 1;
    ERR_clear_error();
    return good;
}

PrivateKey::PrivateKey(std::string_view pem) : _key(read_rsa_key(pem, PEM_read_bio_PrivateKey)) {}

std::string PrivateKey::sign(std::string_view digest) const {
    if (!_key || digest.size() != SHA256_SIZE) {
        return {};
    }
    Context context = prepared(_key.get(), EVP_PKEY_sign_init);
    std::string signature(size_t(EVP_PKEY_get_size(_key.get())), '\0');
    size_t size = signature.size();
    bool good = context && EVP_PKEY_sign(context.get(), reinterpret_cast<unsigned char*>(signature.data()), &size,
                                         raw(digest), digest.size()) == 1;
    ERR_clear_error();
    signature.resize(good ? size : 0);
    return signature;
}

}  // namespace engine
