// Folders of one's own for tests, removed with everything in them.
#pragma once

#include "engine/files/folder.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>

namespace engine {

// Empty, and gone when the program ends. Test programs run side by side, so each has its own.
inline Folder fresh_folder(const std::string& name) {
    static const struct OwnFolder {
        std::string path = testing::TempDir() + "velkor_test_" + std::to_string(getpid()) + "/";
        ~OwnFolder() { std::filesystem::remove_all(path); }
    } own;
    std::filesystem::remove_all(own.path + name);
    return Folder(own.path + name);
}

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
