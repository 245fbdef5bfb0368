// A folder of its own for each test, removed with everything in it.
#pragma once

#include "engine/files/folder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>

namespace engine {

class WithFolder : public testing::Test {
protected:
    WithFolder() {
        std::string name = testing::TempDir() + "files_XXXXXX";
        root = mkdtemp(name.data());
        files = Folder(root);
    }
    ~WithFolder() override { std::filesystem::remove_all(root); }

    std::string root;
    Folder files;
};

}  // namespace engine
