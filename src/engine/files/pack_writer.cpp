#include "engine/files/pack_writer.h"

#include "engine/base/log.h"
#include "engine/files/folder.h"
#include "engine/files/zip_format.h"

#include <zlib.h>

namespace engine {
namespace {

// Empty when deflating doesn't make it smaller, as with pictures and sounds.
std::string deflate_whole(std::string_view bytes) {
    z_stream stream{};
    constexpr int without_zlib_header = -MAX_WBITS;
    constexpr int default_memory = 8;
    if (bytes.empty() || deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, without_zlib_header, default_memory,
                                      Z_DEFAULT_STRATEGY) != Z_OK) {
        return {};
    }
    std::string packed(bytes.size() - 1, '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = uInt(packed.size());
    int result = deflate(&stream, Z_FINISH);
    packed.resize(result == Z_STREAM_END ? stream.total_out : 0);
    deflateEnd(&stream);
    return packed;
}

// What the headers of the file and of the directory have in common, from the needed version on.
std::string shared_fields(std::string_view path, std::string_view bytes, std::string_view packed, uint16_t method) {
    constexpr uint32_t version = 20, no_time = 0, first_of_1980 = 1 << 5 | 1;
    std::string out;
    zip::put16(out, version);
    zip::put16(out, zip::UTF8_FLAG);
    zip::put16(out, method);
    zip::put16(out, no_time);
    zip::put16(out, first_of_1980);
    zip::put32(out, uint32_t(crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), uInt(bytes.size()))));
    zip::put32(out, uint32_t(packed.size()));
    zip::put32(out, uint32_t(bytes.size()));
    zip::put16(out, uint32_t(path.size()));
    zip::put16(out, 0);  // no extra field
    return out;
}

}  // namespace

PackWriter::PackWriter(const std::string& path, Packing packing) : _file(path), _packing(packing) {}

bool PackWriter::add(std::string_view path, std::string_view bytes) {
    if (!_file) {
        return false;
    }
    if (!stays_inside(path) || path.size() > UINT16_MAX || !_paths.emplace(path).second) {
        return fail("no name for a file in a pack, or there already", path);
    }
    if (bytes.size() > size_t(LARGEST_READ)) {
        return fail("too large for a pack", path);
    }
    std::string deflated = _packing == Packing::DEFLATED ? deflate_whole(bytes) : std::string();
    std::string_view packed = deflated.empty() ? bytes : std::string_view(deflated);
    std::string fields = shared_fields(path, bytes, packed, deflated.empty() ? zip::STORED : zip::DEFLATED);

    std::string header(zip::FileHeader::mark);
    header += fields;
    header += path;
    uint64_t at = _written;
    _written += header.size() + packed.size();

    _directory += zip::DirectoryHeader::mark;
    zip::put16(_directory, 20);  // made by
    _directory += fields;
    _directory.append(10, '\0');  // no comment, first disk, no attributes
    zip::put32(_directory, uint32_t(at));
    _directory += path;

    if (_paths.size() > UINT16_MAX || _written + _directory.size() + zip::End::size > UINT32_MAX) {
        return fail("the pack is full", path);
    }
    return _file.write(header) && _file.write(packed);
}

bool PackWriter::add_file(std::string_view path, const std::string& disk_file) {
    if (!_file) {
        return false;
    }
    std::optional<std::string> bytes = Descriptor(disk_file, O_RDONLY | O_NONBLOCK).read_whole();
    return bytes ? add(path, *bytes) : fail("can't be read for a pack", disk_file);
}

bool PackWriter::finish() {
    std::string end(zip::End::mark);
    zip::put32(end, 0);  // one disk
    zip::put16(end, uint32_t(_paths.size()));
    zip::put16(end, uint32_t(_paths.size()));
    zip::put32(end, uint32_t(_directory.size()));
    zip::put32(end, uint32_t(_written));
    zip::put16(end, 0);  // no comment
    return _file.write(_directory) && _file.write(end) && _file.commit();
}

bool PackWriter::fail(std::string_view what, std::string_view path) {
    log_warn(std::string(what) + ": " + std::string(path));
    _file.discard();
    return false;
}

}  // namespace engine
