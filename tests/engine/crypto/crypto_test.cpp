#include "engine/base/bytes.h"
#include "engine/crypto/digest.h"
#include "engine/crypto/secure_random.h"
#include "engine/crypto/signature.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iterator>
#include <set>

namespace engine {
namespace {

// Key pair and signature were made by the command-line program of OpenSSL, for the text "แพ็ก".
std::string test_file(const std::string& name) {
    std::ifstream file(TEST_DATA "/crypto/" + name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST(Crypto, digests_are_those_of_everyone_else) {
    EXPECT_EQ(to_hex(sha256("")), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    EXPECT_EQ(to_hex(sha256("แพ็ก")), "ccdee6a2c9f7643fa4db3d1a86ac948f4126b90a116e35235419c8b228b56ff6");
    EXPECT_EQ(to_hex(md5("")), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(to_hex(md5("abc")), "900150983cd24fb0d6963f7d28e17f72");

    Sha256 streamed;
    EXPECT_EQ(streamed.digest(), sha256(""));
    std::string all;
    for (int i = 0; i < 100; ++i) {
        std::string block(size_t(i * 7), char(i));
        all += block;
        streamed.add(block);
        ASSERT_EQ(streamed.digest(), sha256(all));
    }
}

TEST(Crypto, only_the_right_signature_verifies) {
    PublicKey key(test_file("test_key_public.pem"));
    ASSERT_TRUE(key);
    std::string digest = sha256("แพ็ก");
    std::string signature = from_base64(test_file("test_signature.base64"));
    EXPECT_TRUE(key.verifies(digest, signature));

    EXPECT_FALSE(key.verifies(sha256("แพ็ค"), signature));
    EXPECT_FALSE(key.verifies(to_hex(digest), signature));
    EXPECT_FALSE(key.verifies("", signature));
    EXPECT_FALSE(key.verifies(digest, ""));
    EXPECT_FALSE(key.verifies(digest, signature.substr(1)));
    EXPECT_FALSE(key.verifies(digest, signature + '\0'));
    signature.back() ^= 1;
    EXPECT_FALSE(key.verifies(digest, signature));
}

TEST(Crypto, signs_like_the_command_line) {
    PrivateKey key(test_file("test_key.pem"));
    ASSERT_TRUE(key);
    EXPECT_EQ(to_base64(key.sign(sha256("แพ็ก"))), test_file("test_signature.base64"));
    EXPECT_EQ(key.sign("too short"), "");
}

TEST(Crypto, keys_that_cannot_be_used_are_false) {
    // Locked with a password, which nobody may be asked for; an elliptic curve; and no key at all.
    const std::string locked =
        "-----BEGIN RSA PRIVATE KEY-----\nProc-Type: 4,ENCRYPTED\nDEK-Info: AES-128-CBC,"
        "00112233445566778899AABBCCDDEEFF\n\nAAAAAAAAAAAAAAAAAAAAAA==\n-----END RSA PRIVATE KEY-----\n";
    const std::string curve =
        "-----BEGIN PUBLIC KEY-----\nMCowBQYDK2VwAyEAGb9ECWmEzf6FQbrBZ9w7lshQhqowtrbLDFw4rXAxZuE=\n"
        "-----END PUBLIC KEY-----\n";
    EXPECT_FALSE(PrivateKey(locked));
    EXPECT_FALSE(PrivateKey(test_file("test_key_public.pem")));
    for (const std::string& pem : {curve, std::string(), std::string("key"), test_file("test_key.pem")}) {
        PublicKey key(pem);
        EXPECT_FALSE(key);
        EXPECT_FALSE(key.verifies(sha256(""), "signature"));
    }
}

TEST(Crypto, random_bytes_differ) {
    std::set<std::string> seen;
    for (int i = 0; i < 1000; ++i) {
        seen.insert(secure_random_bytes(16));
    }
    EXPECT_EQ(seen.size(), 1000u);
    EXPECT_EQ(seen.begin()->size(), 16u);
}

}  // namespace
}  // namespace engine
