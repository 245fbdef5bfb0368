#include "engine/files/ini_file.h"

#include "engine/base/log.h"

#include <algorithm>
#include <charconv>

namespace engine {
namespace {

constexpr std::string_view BLANKS = " \t\r";

std::string_view trimmed(std::string_view text) {
    size_t from = text.find_first_not_of(BLANKS);
    return from == text.npos ? std::string_view() : text.substr(from, text.find_last_not_of(BLANKS) - from + 1);
}

// Quotes only where the text would be read back as something else.
std::string written(std::string_view text) {
    bool plain = trimmed(text) == text && text.find_first_of("\n=]") == text.npos &&
                 (text.empty() || std::string_view("\"[;#").find(text.front()) == text.npos);
    if (plain) {
        return std::string(text);
    }
    std::string quoted = "\"";
    for (char c : text) {
        if (c == '"' || c == '\\') {
            quoted += '\\';
        }
        quoted += c == '\n' ? std::string("\\n") : std::string(1, c);
    }
    return quoted + '"';
}

// Takes a text in quotes from the front of `rest`; none when there isn't a whole one.
std::optional<std::string> take_quoted(std::string_view& rest) {
    if (!rest.starts_with('"')) {
        return {};
    }
    std::string text;
    for (size_t i = 1; i < rest.size(); ++i) {
        if (rest[i] == '"') {
            rest.remove_prefix(i + 1);
            return text;
        }
        bool escaped = rest[i] == '\\' && i + 1 < rest.size();
        if (escaped) {
            ++i;
        }
        text += escaped && rest[i] == 'n' ? '\n' : rest[i];
    }
    return {};
}

// A text alone, in quotes or without.
std::string read_back(std::string_view text) {
    std::string_view rest = text = trimmed(text);
    std::optional<std::string> quoted = take_quoted(rest);
    return quoted && rest.empty() ? *quoted : std::string(text);
}

}  // namespace

IniFile::IniFile(const Folder& folder, std::string name) : _folder(folder), _name(std::move(name)) {
    std::optional<std::string> content = _folder.read(_name);
    _unreadable = !content && _folder.exists(_name);
    std::string_view rest = content ? *content : std::string_view();
    std::string section;
    while (!rest.empty()) {
        size_t end = std::min(rest.find('\n'), rest.size());
        _lines.push_back(read_line(rest.substr(0, end), section));
        section = _lines.back().section;
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
}

IniFile::Line IniFile::read_line(std::string_view line, const std::string& section) {
    Line read{.whole = std::string(line), .section = section};
    std::string_view rest = trimmed(line);
    if (rest.starts_with('[') && rest.ends_with(']')) {
        read.section = read_back(rest.substr(1, rest.size() - 2));
        return read;
    }
    if (rest.starts_with(';') || rest.starts_with('#')) {
        return read;
    }
    std::optional<std::string> key = take_quoted(rest);
    size_t equals = rest.find('=');
    bool understood = equals != rest.npos && (!key || trimmed(rest.substr(0, equals)).empty());
    if (understood) {
        read.key = key ? *key : std::string(trimmed(rest.substr(0, equals)));
        read.value = read_back(rest.substr(equals + 1));
    }
    return read;
}

const IniFile::Line* IniFile::find(std::string_view section, std::string_view key) const {
    auto found = std::find_if(_lines.begin(), _lines.end(),
                              [&](const Line& line) { return line.key == key && line.section == section; });
    return found == _lines.end() ? nullptr : &*found;
}

bool IniFile::has(std::string_view section, std::string_view key) const { return find(section, key); }

std::string IniFile::text(std::string_view section, std::string_view key, std::string_view otherwise) const {
    const Line* line = find(section, key);
    return line ? line->value : std::string(otherwise);
}

int64_t IniFile::integer(std::string_view section, std::string_view key, int64_t otherwise) const {
    std::string value = text(section, key);
    int64_t number = 0;
    auto [end, fault] = std::from_chars(value.data(), value.data() + value.size(), number);
    bool whole = fault == std::errc() && end == value.data() + value.size();
    return whole ? number : otherwise;
}

bool IniFile::truth(std::string_view section, std::string_view key, bool otherwise) const {
    std::string value = text(section, key);
    if (value == "true" || value == "1") {
        return true;
    }
    return value == "false" || value == "0" ? false : otherwise;
}

void IniFile::set(std::string_view section, std::string_view key, std::string_view value) {
    Line line{.whole = written(key) + "=" + written(value),
              .section = std::string(section),
              .key = std::string(key),
              .value = std::string(value)};
    if (const Line* old = find(section, key)) {
        _lines[size_t(old - _lines.data())] = std::move(line);
        return;
    }
    _lines.insert(end_of(section), std::move(line));
}

// Behind the last line of a section that isn't blank. The section is added when there is none.
std::vector<IniFile::Line>::iterator IniFile::end_of(std::string_view section) {
    auto last = std::find_if(_lines.rbegin(), _lines.rend(),
                             [&](const Line& line) { return line.section == section && !trimmed(line.whole).empty(); });
    if (last != _lines.rend()) {
        return last.base();
    }
    if (section.empty()) {
        return _lines.begin();
    }
    if (!_lines.empty()) {
        _lines.push_back({.section = _lines.back().section});
    }
    _lines.push_back({.whole = "[" + written(section) + "]", .section = std::string(section)});
    return _lines.end();
}

bool IniFile::save() const {
    if (_unreadable) {
        log_warn("can't be read, so not replaced: " + _name);
        return false;
    }
    std::string content;
    for (const Line& line : _lines) {
        content += line.whole + "\n";
    }
    return _folder.write(_name, content);
}

}  // namespace engine
