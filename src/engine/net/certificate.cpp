/*
 * Makes a fresh P-256 key and a certificate signed with that same key, and returns both as PEM
 * text. The extensions go in before the signing, because the signature covers them. Smart pointers
 * free the OpenSSL objects on return.
 */
#include "engine/net/certificate.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/x509v3.h>

#include <memory>

namespace engine {
namespace {

constexpr long DAY = 24 * 60 * 60;

// Turns a free function of OpenSSL into a deleter type, so that a unique_ptr need not store a
// function pointer.
template <auto free>
struct Free {
    template <class T>
    void operator()(T* thing) const {
        free(thing);
    }
};
using Text = std::unique_ptr<BIO, Free<BIO_free>>;

std::string taken_from(const Text& text) {
    char* start = nullptr;
    // The BIO only lends its memory, so the bytes are copied before it is freed.
    long size = BIO_get_mem_data(text.get(), &start);
    return {start, size_t(size)};
}

std::string list_of(const std::vector<std::string>& names) {
    std::string list;
    for (const std::string& name : names) {
        bool address = name.find_first_not_of("0123456789.") == name.npos;
        list += (list.empty() ? "" : ",") + std::string(address ? "IP:" : "DNS:") + name;
    }
    return list;
}

void add(X509* certificate, int what, const std::string& value) {
    X509V3_CTX itself;
    // The certificate stands for both issuer and subject here, because it signs itself.
    X509V3_set_ctx(&itself, certificate, certificate, nullptr, nullptr, 0);
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, &itself, what, value.c_str());
    X509_add_ext(certificate, extension, -1);
    // X509_add_ext stores a copy, so this one is still ours to free.
    X509_EXTENSION_free(extension);
}

}  // namespace

Certificate make_certificate(const std::vector<std::string>& names) {
    std::unique_ptr<EVP_PKEY, Free<EVP_PKEY_free>> key(EVP_EC_gen("P-256"));
    std::unique_ptr<X509, Free<X509_free>> certificate(X509_new());
    X509_set_version(certificate.get(), X509_VERSION_3);
    BIGNUM* number = BN_new();
    // At most 120 bits are 15 bytes, within the 20 that X.509 allows for a serial number.
    BN_rand(number, 120, BN_RAND_TOP_ANY, BN_RAND_BOTTOM_ANY);
    BN_to_ASN1_INTEGER(number, X509_get_serialNumber(certificate.get()));
    BN_free(number);
    // Beginning a day back lets clients accept it whose clocks are up to a day slow.
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -DAY);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3650 * DAY);
    X509_set_pubkey(certificate.get(), key.get());

    X509_NAME* subject = X509_get_subject_name(certificate.get());
    // There must be at least one name; the first also becomes the common name.
    auto* name = reinterpret_cast<const unsigned char*>(names.front().c_str());
    X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_UTF8, name, -1, -1, 0);
    X509_set_issuer_name(certificate.get(), subject);
    add(certificate.get(), NID_subject_alt_name, list_of(names));
    // Without these, two trusted certificates for one name would be taken for each other.
    add(certificate.get(), NID_subject_key_identifier, "hash");
    // This copies the subject key identifier out of the certificate itself, so that one has to be
    // added before.
    add(certificate.get(), NID_authority_key_identifier, "keyid:always");
    X509_sign(certificate.get(), key.get(), EVP_sha256());

    Text certificate_text(BIO_new(BIO_s_mem())), key_text(BIO_new(BIO_s_mem()));
    PEM_write_bio_X509(certificate_text.get(), certificate.get());
    PEM_write_bio_PrivateKey(key_text.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr);
    return {taken_from(certificate_text), taken_from(key_text)};
}

}  // namespace engine
