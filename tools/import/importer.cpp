#include "import/importer.h"

#include "engine/base/bytes.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/crypto/digest.h"
#include "engine/scene/glb_reader.h"
#include "engine/scene/glb_writer.h"
#include "import/crowd.h"
#include "import/figures.h"
#include "import/map.h"
#include "import/packing.h"
#include "import/parallel.h"
#include "import/thinning.h"

namespace packaging {
namespace {

constexpr std::string_view RECORD = "imported.json";

// The rules may have changed with the program.
std::string digest_of_this_program() {
    Sha256 sum;
    Folder("/proc/self").read_blocks("exe", [&](std::string_view block) { sum.add(block); });
    return sum.digest();
}

std::string describe(const ModelParts& parts, size_t bytes) {
    size_t triangles = 0;
    for (const ModelMesh& mesh : parts.meshes) {
        for (const Surface& surface : mesh.mesh->surfaces()) {
            triangles += surface.indices.size() / 3;
        }
    }
    size_t clips = 0;
    for (const ModelNode& node : parts.nodes) {
        clips += node.clips ? node.clips->entries().size() : 0;
    }
    return format("%d triangles, %d pictures, %d clips, %d KB", triangles, parts.pictures.size(), clips, bytes / 1024);
}

float height_of(const ModelParts& parts) {
    Box box;
    for (const ModelMesh& mesh : parts.meshes) {
        box.add(mesh.mesh->box());
    }
    return box.empty() ? 0 : box.size().y;
}

// Seen from the usual distance, a hundredth of a figure's height is a pixel or two.
void simplify_figure(ModelParts& parts) {
    float error = std::clamp(height_of(parts) / 70, 0.12f, 0.5f);
    simplify_meshes(parts, error);
    add_coarse_meshes(parts, 3 * error, false);
    add_crowd_shapes(parts, 2 * error);
}

std::string describe_map(const std::string& name, const Value& stats) {
    return format("[map_import] %s in_nodes %d merged %d mm %d mm_inst %d", name, integer(stats, "in_nodes"),
                  integer(stats, "merged"), integer(stats, "mm"), integer(stats, "mm_inst"));
}

}  // namespace

Kind kind_of(std::string_view path) {
    if (file_extension(path) != "glb") {
        return Kind::COPY;
    }
    if (path.starts_with("data/maps/")) {
        return file_name(path) == "map.glb" ? Kind::MAP : Kind::PLAIN;
    }
    if (path.starts_with("data/fx/")) {
        return Kind::PLAIN;
    }
    return path.starts_with("data/pc/") ? Kind::CHARACTER : Kind::ACTOR;
}

bool Importer::run() {
    _program = digest_of_this_program();
    find_files("");
    Value record = parse_json(_sources.read(RECORD).value_or("")).value_or(Record());
    in_parallel(_files.size(), [&](size_t i) { import(_files[i], as_record(record)); });
    compress_pictures();
    in_parallel(_files.size(), [&](size_t i) { write_model(_files[i]); });
    return finish();
}

void Importer::find_files(const std::string& folder) {
    for (const std::string& name : _sources.list(folder)) {
        std::string path = folder;
        path += folder.empty() ? "" : "/";
        path += name;
        if (path.ends_with("/")) {
            path.pop_back();
            find_files(path);
        } else if (path != RECORD) {
            _files.push_back({.path = path});
        }
    }
}

void Importer::import(File& file, const Record& record) {
    std::optional<std::string> bytes = _sources.read(file.path);
    if (!bytes) {
        file.failed = true;
        return;
    }
    file.digest = to_hex(sha256(*bytes + _program));
    if (text(record, file.path) == file.digest && _assets.exists(file.path)) {
        return;
    }
    if (kind_of(file.path) == Kind::COPY) {
        file.failed = !_assets.write(file.path, *bytes);
        file.report = format("copied, %d KB", bytes->size() / 1024);
    } else {
        import_model(file, *bytes);
    }
}

void Importer::import_model(File& file, std::string_view bytes) {
    std::optional<ModelParts> parts = read_glb(bytes);
    if (!parts) {
        file.failed = true;
        return;
    }
    switch (kind_of(file.path)) {
        case Kind::CHARACTER:
            import_character(*parts);
            add_coarse_meshes(*parts, 0.16f, true);  // less than clothes are apart
            add_crowd_shapes(*parts, 0.45f);
            break;
        case Kind::ACTOR:
            import_actor(*parts);
            simplify_figure(*parts);
            break;
        case Kind::MAP: {
            std::string name = parts->nodes[0].name;
            simplify_meshes(*parts, 0.1f);
            parts = import_map(*parts);
            thin_plants(*parts);
            file.report = describe_map(name, at(parts->nodes[0].tags, "vk_stats")) + ", ";
            break;
        }
        default:
            break;
    }
    optimize_meshes(*parts);
    drop_unused_pictures(*parts);
    file.parts = std::move(*parts);
    std::optional<std::string> before = _assets.read(file.path);
    std::optional<ModelParts> packed = before ? read_glb(*before) : std::nullopt;
    for (const ModelPicture& picture : packed ? packed->pictures : std::vector<ModelPicture>()) {
        file.packed[picture.name] = picture.bytes;
    }
}

// A picture is called by what it was made from, so that it can be found again.
void Importer::compress_pictures() {
    std::vector<std::pair<File*, int>> jobs;
    for (File& file : _files) {
        for (size_t i = 0; i < file.parts.pictures.size(); ++i) {
            jobs.emplace_back(&file, int(i));
        }
    }
    in_parallel(jobs.size(), [&](size_t i) {
        auto [file, number] = jobs[i];
        ModelPicture& picture = file->parts.pictures[size_t(number)];
        AstcOptions options = packing_of(file->parts, number);
        picture.name = format("%s_%d%d%d", to_hex(sha256(*picture.bytes)).substr(0, 24), options.block,
                              int(options.surface), int(options.mipmaps));
        auto packed = file->packed.find(picture.name);
        picture.bytes = packed != file->packed.end()
                            ? packed->second
                            : std::make_shared<std::string>(compressed(*picture.bytes, options));
    });
}

void Importer::write_model(File& file) {
    if (file.parts.nodes.empty()) {
        return;
    }
    std::string bytes = write_glb(file.parts);
    file.report += describe(file.parts, bytes.size());
    file.failed = !_assets.write(file.path, bytes);
}

bool Importer::finish() const {
    Record record;
    size_t done = 0, failed = 0;
    for (const File& file : _files) {
        if (file.failed) {
            ++failed;
            log_warn("can't import " + file.path);
            continue;
        }
        record[file.path] = file.digest;
        if (!file.report.empty()) {
            ++done;
            log_info(file.path + ": " + file.report);
        }
    }
    log_info(format("imported %d files, %d had not changed", done, _files.size() - done - failed));
    return _sources.write(RECORD, write_json(record, JsonStyle::INDENTED)) && failed == 0;
}

}  // namespace packaging
