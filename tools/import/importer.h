// Takes a folder of source models to the files that the game reads, under the same paths.
//
//     Importer import(Folder("build/sources/monsters"), Folder("build/assets"));
//     if (!import.run()) return 1;
//
// What becomes of a file depends on where it lies (see `kind_of`). Files that are no models are copied. What did not
// change since the last time stays as it is: the folder of sources keeps a record of that, imported.json.
#pragma once

#include "engine/files/folder.h"
#include "engine/scene/model_parts.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace packaging {

using namespace engine;

enum class Kind {
    COPY,       // no model
    PLAIN,      // packed as it is
    CHARACTER,  // figures.h
    ACTOR,      // figures.h
    MAP,        // map.h
};
Kind kind_of(std::string_view path);

class Importer {
public:
    Importer(Folder sources, Folder assets) : _sources(std::move(sources)), _assets(std::move(assets)) {}

    // Says what it did. False when a file could not be read or written.
    bool run();

private:
    struct File {
        std::string path;
        std::string digest;  // of the source and of this program
        std::string report;  // empty: it had not changed
        bool failed = false;
        ModelParts parts;
        // Pictures that were compressed the last time.
        std::map<std::string, std::shared_ptr<const std::string>> packed;
    };

    void find_files(const std::string& folder);
    void import(File& file, const Record& record);
    void import_model(File& file, std::string_view bytes);
    void compress_pictures();
    void write_model(File& file);
    bool finish() const;

    Folder _sources, _assets;
    std::vector<File> _files;
    std::string _program;  // its digest
};

}  // namespace packaging
