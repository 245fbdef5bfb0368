// A user's folder with a downloaded code pack in it, made and signed as a release is.
#pragma once

#include "../engine/files/temporary_folder.h"
#include "engine/files/pack_writer.h"
#include "launcher/boot.h"
#include "launcher/code_facts.h"
#include "pack/release.h"

#include <cstdlib>
#include <map>

namespace velkor {

class WithDownloads : public WithFolder {
protected:
    WithDownloads() {
        setenv("VK_PRACTICE", "1", 1);
        set_user_folder(root);
        files.make_folder("code");
    }
    ~WithDownloads() override { unsetenv("VK_PRACTICE"); }

    // The entry of a pack that is ready to be used.
    Record download(const std::map<std::string, std::string>& contents, const std::string& name = "new.pck",
                    const Record& entry = {{"cv", BUILTIN_CV + 1}}) {
        PackWriter pack(files.path("code/" + name));
        pack.add(CODE_FACTS, write_json(code_facts(entry)));
        for (const auto& [path, bytes] : contents) {
            pack.add(path, bytes);
        }
        EXPECT_TRUE(pack.finish());
        return sign(name, entry);
    }

    Record sign(const std::string& name, Record entry = {{"cv", BUILTIN_CV + 1}}) {
        EXPECT_TRUE(pack::describe_file(entry, Folder(files.path("code")), name, practice_key()));
        return entry;
    }

    static PrivateKey practice_key() {
        Folder folder(std::filesystem::path(PRACTICE_KEY).parent_path());
        return PrivateKey(folder.read("practice_key.pem").value_or(""));
    }
};

}  // namespace velkor
