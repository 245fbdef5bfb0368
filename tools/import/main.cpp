// import_assets SOURCES ASSETS: takes all models below one folder to the packaged ones in the other.
#include "import/importer.h"

#include <cstdio>

int main(int count, char** words) {
    if (count != 3) {
        std::fprintf(stderr, "import_assets SOURCES ASSETS\n");
        return 2;
    }
    packaging::Importer importer{engine::Folder(words[1]), engine::Folder(words[2])};
    return importer.run() ? 0 : 1;
}
