// Packs that the practice server offers for download.
//
//     Value entry = publish(release, "map_attic", {{"data/maps/attic/map.glb", bytes}});
//     write_json_file(release, "manifest.json", {{"content", 32}, {"lazy", {entry}}});
#pragma once

#include "engine/base/bytes.h"
#include "engine/base/value.h"
#include "engine/crypto/digest.h"
#include "engine/files/folder.h"
#include "engine/files/pack_writer.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

namespace velkor {

using namespace engine;

inline Value publish(const Folder& release, const std::string& id, const std::map<std::string, std::string>& files) {
    std::string name = id + ".pck";
    PackWriter pack(release.path(name), PackWriter::Packing::STORED);
    for (const auto& [path, bytes] : files) {
        pack.add(path, bytes);
    }
    EXPECT_TRUE(pack.finish());
    std::string bytes = *release.read(name);
    return {{"id", id}, {"file", name}, {"size", bytes.size()}, {"sha256", to_hex(sha256(bytes))}};
}

}  // namespace velkor
