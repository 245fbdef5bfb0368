// Digests: short fingerprints of texts and files, as raw bytes. `to_hex` of engine/base/bytes.h makes them readable.
//
//     std::string name = to_hex(md5(address));
//
//     Sha256 sum;                                                   // for files of any size
//     files.read_blocks("packs/maps.pck", [&](std::string_view block) { sum.add(block); });
//     if (to_hex(sum.digest()) == expected) ...
#pragma once

#include <memory>
#include <string>
#include <string_view>

struct evp_md_ctx_st;

namespace engine {

class Sha256 {
public:
    Sha256();
    ~Sha256();
    Sha256(const Sha256&) = delete;
    Sha256& operator=(const Sha256&) = delete;

    void add(std::string_view bytes);
    // The 32 bytes for everything added so far. More may follow.
    std::string digest() const;

private:
    evp_md_ctx_st* _context;
};

std::string sha256(std::string_view bytes);
// For names only: anybody can make two texts with the same one.
std::string md5(std::string_view text);

}  // namespace engine
