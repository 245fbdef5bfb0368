/*
 * Gives feature words their bit numbers and keeps named parameters in a list. The words sit in one
 * table for the whole program, numbered in the order they are first set, so bits can only be read
 * together with that table. Parameters compare by a version, drawn from one counter at every
 * write, not by their content. Table and counter have no lock: set from one thread at a time.
 */
#include "engine/render/material.h"

#include "engine/base/log.h"

namespace engine {
namespace {

// Every feature word that anyone ever used has a number, so that materials are quick to compare.
std::vector<std::string>& words() {
    static std::vector<std::string> words;
    return words;
}

// Finds a word's place or appends it. Words never move or leave, as bits already set point at
// their places. With `room` at 128, a 129th word gets -1.
int number_of(std::string_view word, size_t room) {
    auto known = std::find(words().begin(), words().end(), word);
    if (known == words().end()) {
        if (words().size() == room) {
            log_warn("too many different features of materials: " + std::string(word));
            return -1;
        }
        known = words().emplace(words().end(), word);
    }
    return int(known - words().begin());
}

}  // namespace

Features::Features(std::initializer_list<std::string_view> names) {
    for (std::string_view name : names) {
        set(name);
    }
}

bool Features::has(std::string_view name) const {
    // Only looks: asking for an unknown word uses up no bit.
    auto known = std::find(words().begin(), words().end(), name);
    return known != words().end() && _bits[size_t(known - words().begin())];
}

void Features::set(std::string_view name, bool on) {
    int number = number_of(name, _bits.size());
    if (number >= 0) {
        _bits[size_t(number)] = on;
    }
}

std::vector<std::string> Features::names() const {
    std::vector<std::string> out;
    for (size_t i = 0; i < words().size(); ++i) {
        if (_bits[i]) {
            out.push_back(words()[i]);
        }
    }
    return out;
}

// Finds or appends, for callers about to write. Two sets changed separately never share a version,
// even with equal values. The reference holds until the next append.
Parameters::Entry& Parameters::entry(std::string_view name) {
    static uint64_t last_version = 0;
    _version = ++last_version;
    for (Entry& entry : _entries) {
        if (entry.name == name) {
            return entry;
        }
    }
    return _entries.emplace_back(Entry{std::string(name), {}, {}});
}

void Parameters::set(std::string_view name, Vec4 value) { entry(name).value = value; }
void Parameters::set(std::string_view name, TexturePtr texture) { entry(name).texture = std::move(texture); }

void Parameters::remove(std::string_view name) {
    // Called for the new version; a name that was missing is added here and erased again below.
    entry(name);
    std::erase_if(_entries, [&](const Entry& entry) { return entry.name == name; });
}

const Parameters::Entry* Parameters::find(std::string_view name) const {
    for (const Entry& entry : _entries) {
        if (entry.name == name) {
            return &entry;
        }
    }
    return nullptr;
}

Vec4 Parameters::value(std::string_view name, Vec4 otherwise) const {
    const Entry* entry = find(name);
    // An entry that holds a texture does not count as a number.
    return entry && !entry->texture ? entry->value : otherwise;
}

float Parameters::number(std::string_view name, float otherwise) const { return value(name, {otherwise, 0, 0, 0}).x; }

TexturePtr Parameters::texture(std::string_view name) const {
    const Entry* entry = find(name);
    return entry ? entry->texture : nullptr;
}

}  // namespace engine
