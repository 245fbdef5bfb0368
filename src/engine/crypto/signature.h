// RSA signatures (PKCS #1 v1.5 with SHA-256) over a digest that is ready: the 32 bytes of `sha256`, not the file.
//
//     PublicKey key(pem);
//     if (!key) return "key";
//     if (!key.verifies(digest, from_base64(signature))) return "signature";
#pragma once

#include <memory>
#include <string>
#include <string_view>

struct evp_pkey_st;

namespace engine {

class PublicKey {
public:
    // From the text of a PEM file. Without a usable RSA key in it, it is false and verifies nothing.
    explicit PublicKey(std::string_view pem);

    explicit operator bool() const { return _key != nullptr; }
    bool verifies(std::string_view digest, std::string_view signature) const;

private:
    std::shared_ptr<evp_pkey_st> _key;
};

// For the tool that signs packs.
class PrivateKey {
public:
    // Keys behind a password can't be used.
    explicit PrivateKey(std::string_view pem);

    explicit operator bool() const { return _key != nullptr; }
    // Empty when it can't be signed.
    std::string sign(std::string_view digest) const;

private:
    std::shared_ptr<evp_pkey_st> _key;
};

}  // namespace engine
