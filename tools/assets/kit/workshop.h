// The main function of programs that make assets.
//
//     int main(int count, char** words) {
//         return assets::workshop(count, words, {{"lantern", make_lantern}, {"puff", make_puff}});
//     }
//
// `make_monsters FOLDER` makes everything into the folder, several at a time; `make_monsters FOLDER puff` only this
// one. Each function gets the folder and writes what it likes there; they must not share anything that changes.
#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace assets {

struct Job {
    std::string name;
    std::function<void(const std::filesystem::path& folder)> make;
};

int workshop(int count, char** words, const std::vector<Job>& jobs);

// Ends the program: a mistake in a model must not go unnoticed.
[[noreturn]] void fail(const std::string& why);

}  // namespace assets
