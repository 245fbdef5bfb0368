// The practice accounts and their characters, in one file that may be edited by hand while no gateway runs.
//
//     Account* account = accounts.sign_in("lom", "lom");
//     account->characters.push_back(new_character(accounts.free_id(), wishes));
//     accounts.save();
//
// They protect nothing, so their passwords are there to be read.
#pragma once

#include "engine/base/value.h"
#include "engine/files/folder.h"

#include <list>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace gateway {

using namespace engine;

struct Account {
    std::string name;
    std::string password;
    std::optional<std::string> pass2;  // the second password; empty until the player chose one, none if not needed
    int64_t cards = 6;                 // characters that may still be created
    bool extreme = false;              // may create the class that not everybody may have
    // Each with all that is known of it, see characters.h. They stay where they are until they are deleted.
    std::list<Record> characters;

    Record* character(int64_t id);
};

class Accounts {
public:
    // A file that isn't there yet begins with the accounts of `accounts.cpp`.
    explicit Accounts(Folder folder);

    // Names are the same in small and capital letters. Accounts stay for good.
    Account* find(std::string_view name);
    Account* sign_in(std::string_view name, std::string_view password);
    Account& add(std::string name, std::string password);
    const std::map<std::string, Account>& all() const { return _accounts; }

    // By name; null when there is none. Also tells whose it is.
    Record* character(std::string_view name, Account** whose = nullptr);
    // Of characters; no two have the same.
    int64_t free_id() const;

    // What belongs to nobody alone: clubs, letters. Each piece of the game has a part of its own.
    Record common;

    void save() const;

private:
    void read(const Record& file);
    void begin_anew();

    Folder _folder;
    std::map<std::string, Account> _accounts;  // by the name in small letters
};

}  // namespace gateway
