#include "engine/files/pack.h"

#include "engine/base/log.h"
#include "engine/files/folder.h"
#include "engine/files/zip_format.h"

#include <zlib.h>

#include <algorithm>
#include <utility>

namespace engine {
namespace {

// Deflate can't do better than 1032 : 1.
bool deflate_can_reach(uint64_t size, uint64_t packed) { return size <= (packed + 1) * 1032; }

// Where the closing record starts in the last bytes of a pack. Its comment must reach exactly to the end.
std::optional<size_t> find_end(std::string_view tail) {
    size_t at = tail.rfind(zip::End::mark, tail.size() - zip::End::size);
    while (at != tail.npos) {
        if (at + zip::End::size + zip::u16(&tail[at + zip::End::comment_length]) == tail.size()) {
            return at;
        }
        at = at == 0 ? tail.npos : tail.rfind(zip::End::mark, at - 1);
    }
    return {};
}

bool inflate_whole(std::string& packed, std::string& out) {
    z_stream stream{};
    constexpr int without_zlib_header = -MAX_WBITS;
    if (inflateInit2(&stream, without_zlib_header) != Z_OK) {
        return false;
    }
    stream.next_in = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_in = uInt(packed.size());
    stream.next_out = reinterpret_cast<Bytef*>(out.data());
    stream.avail_out = uInt(out.size());
    int result = inflate(&stream, Z_FINISH);
    inflateEnd(&stream);
    return result == Z_STREAM_END && stream.total_out == out.size();
}

}  // namespace

std::unique_ptr<const Pack> Pack::open(const std::string& path) {
    std::unique_ptr<Pack> pack(new Pack);
    pack->_file = Descriptor(path, O_RDONLY | O_NONBLOCK);
    std::string_view fault = pack->_file ? pack->read_directory() : "it can't be opened";
    if (!fault.empty()) {
        log_warn("pack " + path + " is not used: " + std::string(fault));
        return {};
    }
    return pack;
}

std::string_view Pack::read_directory() {
    int64_t file_size = _file.size();
    if (file_size < int64_t(zip::End::size) || file_size > UINT32_MAX) {
        return "not the size of a pack";
    }
    std::string tail(std::min<size_t>(size_t(file_size), zip::End::size + UINT16_MAX), '\0');
    uint64_t tail_at = uint64_t(file_size) - tail.size();
    if (_file.read(tail.data(), tail.size(), tail_at) != tail.size()) {
        return "it can't be read";
    }
    std::optional<size_t> end = find_end(tail);
    if (!end) {
        return "it has no end";
    }
    size_t count = zip::u16(&tail[*end + zip::End::count]);
    size_t size = zip::u32(&tail[*end + zip::End::directory_size]);
    uint64_t at = zip::u32(&tail[*end + zip::End::directory_at]);
    if (at + size > tail_at + *end || size > size_t(LARGEST_READ)) {
        return "its directory lies outside or is too large";
    }
    _directory.resize(size);
    if (_file.read(_directory.data(), size, at) != size) {
        return "its directory can't be read";
    }
    std::string_view fault = read_entries(count, at);
    return fault.empty() && overlapping() ? "its entries overlap" : fault;
}

std::string_view Pack::read_entries(size_t count, uint64_t directory_at) {
    _entries.reserve(std::min(count, _directory.size() / zip::DirectoryHeader::size));
    std::string_view rest = _directory;
    for (; count > 0; --count) {
        if (rest.size() < zip::DirectoryHeader::size || !rest.starts_with(zip::DirectoryHeader::mark)) {
            return "its directory is cut off";
        }
        const char* header = rest.data();
        size_t name_length = zip::u16(header + zip::DirectoryHeader::name_length);
        size_t whole = zip::DirectoryHeader::size + name_length +
                       zip::u16(header + zip::DirectoryHeader::extra_length) +
                       zip::u16(header + zip::DirectoryHeader::comment_length);
        if (rest.size() < whole) {
            return "its directory is cut off";
        }
        std::string_view path = rest.substr(zip::DirectoryHeader::size, name_length);
        if (std::string_view fault = add_entry(header, path, directory_at); !fault.empty()) {
            return fault;
        }
        rest.remove_prefix(whole);
    }
    return {};
}

std::string_view Pack::add_entry(const char* header, std::string_view path, uint64_t directory_at) {
    if (path.ends_with('/')) {
        return {};  // folders are known by the files in them
    }
    if (!stays_inside(path)) {
        return "a name leads out of the tree";
    }
    uint16_t method = zip::u16(header + zip::DirectoryHeader::method);
    if ((method != zip::STORED && method != zip::DEFLATED) ||
        (zip::u16(header + zip::DirectoryHeader::flags) & zip::ENCRYPTED_FLAG)) {
        return "an entry is packed in an unknown way";
    }
    Entry entry{.path = path,
                .at = zip::u32(header + zip::DirectoryHeader::file_at),
                .packed = zip::u32(header + zip::DirectoryHeader::packed_size),
                .size = zip::u32(header + zip::DirectoryHeader::full_size),
                .checksum = zip::u32(header + zip::DirectoryHeader::checksum),
                .deflated = method == zip::DEFLATED};
    bool possible = entry.deflated ? deflate_can_reach(entry.size, entry.packed) : entry.size == entry.packed;
    if (!possible || std::max(entry.size, entry.packed) > LARGEST_READ) {
        return "an entry has an impossible size";
    }
    if (end_of(entry) > directory_at) {
        return "an entry lies outside";
    }
    _entries.push_back(entry);
    return {};
}

uint64_t Pack::end_of(const Entry& entry) {
    return uint64_t(entry.at) + zip::FileHeader::size + entry.path.size() + entry.packed;
}

bool Pack::overlapping() const {
    std::vector<std::pair<uint64_t, uint64_t>> places;
    places.reserve(_entries.size());
    for (const Entry& entry : _entries) {
        places.emplace_back(entry.at, end_of(entry));
    }
    std::sort(places.begin(), places.end());
    auto into_next = [](const auto& place, const auto& next) { return place.second > next.first; };
    return std::adjacent_find(places.begin(), places.end(), into_next) != places.end();
}

std::optional<std::string> Pack::read(const Entry& entry) const {
    std::string out;
    char header[zip::FileHeader::size];
    bool found = _file.read(header, sizeof header, entry.at) == sizeof header &&
                 std::string_view(header, sizeof header).starts_with(zip::FileHeader::mark);
    if (found) {
        uint64_t at = entry.at + sizeof header + zip::u16(header + zip::FileHeader::name_length) +
                      zip::u16(header + zip::FileHeader::extra_length);
        if (unpack(entry, at, out)) {
            return out;
        }
    }
    log_warn("damaged in its pack: " + std::string(entry.path));
    return {};
}

bool Pack::unpack(const Entry& entry, uint64_t at, std::string& out) const {
    out.resize(entry.size);
    if (entry.deflated) {
        std::string packed(entry.packed, '\0');
        if (_file.read(packed.data(), packed.size(), at) != packed.size() || !inflate_whole(packed, out)) {
            return false;
        }
    } else if (_file.read(out.data(), out.size(), at) != out.size()) {
        return false;
    }
    return crc32(0, reinterpret_cast<const Bytef*>(out.data()), uInt(out.size())) == entry.checksum;
}

}  // namespace engine
