#include "engine/crypto/secure_random.h"

#include "engine/base/log.h"

#include <openssl/rand.h>

#include <cstdlib>

namespace engine {

std::string secure_random_bytes(size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(count)) != 1) {
        // Going on with bytes that can be guessed would give the account away.
        log_warn("the system has no secure random numbers");
        std::abort();
    }
    return bytes;
}

}  // namespace engine
