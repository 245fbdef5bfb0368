// pack PLAN FOLDER [KEY]: makes the packs of a release and their manifest, see release.h. Code is signed with the
// private key in the file KEY; without one it is the practice key, which only practice accepts.
#include "pack/release.h"

#include "engine/base/log.h"
#include "engine/crypto/digest.h"
#include "engine/files/json_files.h"
#include "launcher/build_settings.h"

#include <filesystem>

int main(int count, char** words) {
    using namespace engine;
    if (count < 3 || count > 4) {
        log_info("pack PLAN FOLDER [KEY]");
        return 2;
    }
    auto folder_of = [](const std::filesystem::path& file) { return std::filesystem::absolute(file).parent_path(); };
    std::filesystem::path plan_file = words[1];
    std::filesystem::path key_file = count == 4 ? words[3] : PRACTICE_KEY;
    std::string plan_folder = folder_of(plan_file);
    Value plan = read_json_file(Folder(plan_folder), plan_file.filename().string());
    if (!plan.is_object()) {
        log_warn("no plan in " + plan_file.string());
        return 1;
    }
    PrivateKey key(Folder(folder_of(key_file)).read(key_file.filename().string()).value_or(""));
    std::string digest = sha256("");
    if (!at(plan, "code").is_null() && !PublicKey(velkor::code_key()).verifies(digest, key.sign(digest))) {
        log_warn(key_file.string() + " isn't the other half of this build's CODE_KEY: no player would take its code");
        return 1;
    }
    return pack::make_release(plan.get_object(), plan_folder, Folder(words[2]), key) ? 0 : 1;
}
