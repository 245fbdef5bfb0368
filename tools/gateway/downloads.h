// What the app downloads before the sign-in: the manifest, and the packs that it names. They are taken from the folder
// `release` beside the accounts, as tools/pack makes them, also while the gateway runs:
//
//     build/release/pack plan.json build/practice/release
//
// Without a release there is nothing new. Tables of the day lie in `release/live`, such as `crowhp.json`.
#pragma once

#include "engine/base/value.h"
#include "engine/files/folder.h"

#include <string>

namespace gateway {

using namespace engine;

class Gateway;

class Downloads {
public:
    explicit Downloads(Gateway& gateway);

private:
    Value manifest();
    void offer(const std::string& path, const std::string& file);

    Gateway& _gateway;
    Folder _release;
};

}  // namespace gateway
