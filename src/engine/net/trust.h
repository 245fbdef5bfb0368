// The one store of trusted certificates. Every TLS connection of the client uses it.
#pragma once

struct ssl_ctx_st;

namespace engine {

// Makes a context accept TLS 1.2 or newer, and nobody whom we don't trust.
void check_certificates(ssl_ctx_st* context);

}  // namespace engine
