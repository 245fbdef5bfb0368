/*
 * Computes digests with OpenSSL, either in one call or piece by piece through Sha256, which owns
 * its context from constructor to destructor. Both ways end in `finished`, which closes the
 * context it is given.
 */
#include "engine/crypto/digest.h"

#include <openssl/evp.h>

namespace engine {
namespace {

std::string finished(EVP_MD_CTX* context) {
    std::string digest(EVP_MAX_MD_SIZE, '\0');
    unsigned size = 0;
    EVP_DigestFinal_ex(context, reinterpret_cast<unsigned char*>(digest.data()), &size);
    // The buffer has room for the largest digest; this cuts it to the real size, 32 bytes for
    // SHA-256 and 16 for MD5.
    digest.resize(size);
    return digest;
}

std::string digest_of(std::string_view bytes, const EVP_MD* kind) {
    EVP_MD_CTX* context = EVP_MD_CTX_new();
    EVP_DigestInit_ex(context, kind, nullptr);
    EVP_DigestUpdate(context, bytes.data(), bytes.size());
    std::string digest = finished(context);
    EVP_MD_CTX_free(context);
    return digest;
}

}  // namespace

Sha256::Sha256() : _context(EVP_MD_CTX_new()) { EVP_DigestInit_ex(_context, EVP_sha256(), nullptr); }

Sha256::~Sha256() { EVP_MD_CTX_free(_context); }

void Sha256::add(std::string_view bytes) { EVP_DigestUpdate(_context, bytes.data(), bytes.size()); }

std::string Sha256::digest() const {
    // Finishing a context ends it for further bytes, so a copy is finished and `_context` can
    // still take more.
    EVP_MD_CTX* copy = EVP_MD_CTX_new();
    EVP_MD_CTX_copy_ex(copy, _context);
    std::string digest = finished(copy);
    EVP_MD_CTX_free(copy);
    return digest;
}

std::string sha256(std::string_view bytes) { return digest_of(bytes, EVP_sha256()); }

std::string md5(std::string_view text) { return digest_of(text, EVP_md5()); }

}  // namespace engine
