/*
 * Holds the accounts in memory, read from one file or made up when that yields nothing, and writes
 * them back whole. Callers get pointers into the map and change accounts and characters directly,
 * so nothing lasts until save() is called. Characters that are read go through completed(), which
 * fills in fields their entries lack.
 */
#include "gateway/accounts.h"

#include "engine/base/text.h"
#include "engine/files/json_files.h"
#include "gateway/characters.h"

#include <algorithm>

namespace gateway {
namespace {

constexpr std::string_view FILE_NAME = "accounts.json";

Record written(const Account& account) {
    Record file{{"name", account.name}, {"password", account.password}};
    // The key is left out when there is no second password, so that read() can tell this from an
    // empty one.
    if (account.pass2) {
        file["pass2"] = *account.pass2;
    }
    file["cards"] = account.cards;
    file["extreme"] = account.extreme;
    file["characters"] = List(account.characters.begin(), account.characters.end());
    return file;
}

}  // namespace

// The pointer stays good while other characters come and go, because a list doesn't move its
// elements.
Record* Account::character(int64_t id) {
    auto found = std::ranges::find_if(characters, [id](const Record& c) { return integer(c, "id") == id; });
    return found == characters.end() ? nullptr : &*found;
}

Accounts::Accounts(Folder folder) : _folder(std::move(folder)) {
    Record file = read_state(_folder, FILE_NAME);
    file.empty() ? begin_anew() : read(file);
}

void Accounts::read(const Record& file) {
    common = record(file, "common");
    for (const Value& entry : list(file, "accounts")) {
        Account& account = add(std::string(text(entry, "name")), std::string(text(entry, "password")));
        if (at(entry, "pass2").is_string()) {
            account.pass2 = text(entry, "pass2");
        }
        // The fallback is what the fresh account already has, so the usual number stands only in
        // the header.
        account.cards = integer(entry, "cards", account.cards);
        account.extreme = truth(entry, "extreme");
        for (const Value& character : list(entry, "characters")) {
            account.characters.push_back(completed(as_record(character)));
        }
    }
}

void Accounts::begin_anew() {
    constexpr int64_t GAME_MASTER = 30;
    // Counts on through all accounts, so that no id comes twice: the first account gets 1 and 2,
    // the next one 3. Looks follow from it; id 5 has hair 1 and face 2.
    int64_t id = 0;
    auto character = [&id](std::string_view name, int class_index, int school, int level) {
        ++id;
        return new_character(id, {{"name", name},
                                  {"cls", class_index},
                                  {"school", school},
                                  {"level", level},
                                  {"hair", id % 4},
                                  {"face", id % 3}});
    };
    // One that asks for nothing, one that must choose a second password first, one that has one, an empty one, and a
    // game master.
    Account& lom = add("lom", "lom");
    lom.extreme = true;
    lom.characters = {character("ลมหนาว", 1, 0, 5), character("ไหมทอง", 3, 1, 12)};
    give_every_card(lom.characters.back());
    Account& fon = add("fon", "fon");
    // Empty, not unset: this player must still choose one.
    fon.pass2 = "";
    fon.characters = {character("สายฝน", 2, 2, 3)};
    Account& dao = add("dao", "dao");
    dao.pass2 = "1234";
    dao.characters = {character("ดาวเหนือ", 0, 1, 8), character("ดาวใต้", 11, 1, 1)};
    add("mai", "mai");
    Account& fah = add("fah", "fah");
    fah.characters = {character("ฟ้าใส", 8, 2, 40)};
    // Must come after the character is made, as "userLvl" is not among the wishes that
    // new_character() takes over.
    fah.characters.back()["userLvl"] = GAME_MASTER;
    // Without this the next start would find no file and begin anew again.
    save();
}

// For a name already there, in whatever case, this replaces the spelling and the password but
// keeps the characters and all else.
Account& Accounts::add(std::string name, std::string password) {
    Account& account = _accounts[lower_case(name)];
    account.name = std::move(name);
    account.password = std::move(password);
    return account;
}

Account* Accounts::find(std::string_view name) {
    auto found = _accounts.find(lower_case(name));
    return found == _accounts.end() ? nullptr : &found->second;
}

// Null for an unknown name as well as for a wrong password. The password must match in case, the
// name need not.
Account* Accounts::sign_in(std::string_view name, std::string_view password) {
    Account* account = find(name);
    return account && account->password == password ? account : nullptr;
}

// Searches all accounts, as names of characters are compared across them. `whose` stays untouched
// when nobody is found.
Record* Accounts::character(std::string_view name, Account** whose) {
    for (auto& [key, account] : _accounts) {
        auto found = std::ranges::find_if(account.characters,
                                          [name](const Record& c) { return same_letters(text(c, "name"), name); });
        if (found != account.characters.end()) {
            if (whose) {
                *whose = &account;
            }
            return &*found;
        }
    }
    return nullptr;
}

// One above the highest, so gaps are not filled: 1, 2 and 6 give 7, and no characters give 1. The
// id isn't reserved; asking twice before adding a character gives the same one.
int64_t Accounts::free_id() const {
    int64_t highest = 0;
    for (const auto& [name, account] : _accounts) {
        for (const Record& character : account.characters) {
            highest = std::max(highest, integer(character, "id"));
        }
    }
    return highest + 1;
}

void Accounts::save() const {
    List all;
    for (const auto& [name, account] : _accounts) {
        all.push_back(written(account));
    }
    write_state(_folder, FILE_NAME, {{"accounts", std::move(all)}, {"common", common}});
}

}  // namespace gateway
