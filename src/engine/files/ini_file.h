// A small configuration file that people may edit too: sections with keys, one a line.
//
//     IniFile config(user_files(), "app.cfg");
//     int64_t channel = config.integer("login", "channel", -1);
//     config.set("login", "channel", 3);
//     config.save();                                    // everything else in the file stays as it was
//
//     [login]
//     channel=3
//     last name=สมชาย
//
// Keys and texts are free: blanks, Thai, also "=" and line breaks, which are then written in quotes.
#pragma once

#include "engine/files/folder.h"

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class IniFile {
public:
    // A missing file is an empty one.
    IniFile(const Folder& folder, std::string name);

    bool has(std::string_view section, std::string_view key) const;
    std::string text(std::string_view section, std::string_view key, std::string_view otherwise = {}) const;
    int64_t integer(std::string_view section, std::string_view key, int64_t otherwise = 0) const;
    bool truth(std::string_view section, std::string_view key, bool otherwise = false) const;

    void set(std::string_view section, std::string_view key, std::string_view value);
    template <std::integral T>
    void set(std::string_view section, std::string_view key, T value) {
        if constexpr (std::same_as<T, bool>) {
            set(section, key, std::string_view(value ? "true" : "false"));
        } else {
            set(section, key, std::string_view(std::to_string(value)));
        }
    }
    // Fails for a file that was there but couldn't be read: its other keys would be lost.
    bool save() const;

private:
    struct Line {
        std::string whole;               // as it stands in the file
        std::string section;             // where it stands; a heading is the first line of its section
        std::optional<std::string> key;  // none for headings, remarks and what isn't understood
        std::string value;
    };

    static Line read_line(std::string_view line, const std::string& section);
    const Line* find(std::string_view section, std::string_view key) const;
    std::vector<Line>::iterator end_of(std::string_view section);

    Folder _folder;
    std::string _name;
    bool _unreadable = false;
    std::vector<Line> _lines;
};

}  // namespace engine
