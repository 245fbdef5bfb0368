// Certificates for servers of our own, which nobody trusts but those who were given them.
//
//     Certificate certificate = make_certificate({"localhost", "127.0.0.1"});
//     trust_certificates(certificate.text);      // in the client
#pragma once

#include <string>
#include <vector>

namespace engine {

struct Certificate {
    std::string text;  // PEM
    std::string key;   // PEM; for the server alone
};

// For these host names and addresses, valid from yesterday for ten years.
Certificate make_certificate(const std::vector<std::string>& names);

}  // namespace engine
