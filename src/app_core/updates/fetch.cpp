/*
 * Brings a file in rounds: each first tests whether the partial file is already the promised one,
 * then lets one transfer append to it from its present length. A transfer only reports how it
 * stopped; success is decided by the test alone. The partial file on disk is what the rounds
 * share, so its size says where the next one goes on.
 */
#include "app_core/updates/fetch.h"

#include "engine/base/bytes.h"
#include "engine/base/event.h"
#include "engine/base/time.h"
#include "engine/base/workers.h"
#include "engine/crypto/digest.h"
#include "engine/net/http_download.h"

#include <algorithm>
#include <memory>

namespace velkor {
namespace {

constexpr int ATTEMPTS = 6;
// Without a sign of life from the server.
constexpr double LONGEST_SILENCE = 25;

enum class Transfer { ENDED, BROKEN, NO_SPACE, GONE };

// Is the partial file the promised one, and safe from a power cut? Hashing and the disk are too slow for a frame.
Task<bool> is_sealed(FileToFetch file) {
    // Held by the waiting flow and by the callback, so the event still exists for whichever of
    // them lasts longer.
    auto ready = std::make_shared<Event<bool>>();
    run_in_background(
        [file] {
            Sha256 sum;
            bool read = file.folder.read_blocks(file.part(), [&](std::string_view block) { sum.add(block); });
            // The flush comes before finished() renames, so the final name never goes to data that
            // wasn't flushed.
            return read && to_hex(sum.digest()) == file.sha256 && file.folder.flush(file.part());
        },
        [ready](bool good) { (*ready)(good); });
    co_return co_await *ready;
}

// Takes the partial file for the whole one when it is that. One that can't become it is thrown away.
Task<bool> finished(FileToFetch file) {
    int64_t have = file.folder.size(file.part());
    // Too short isn't wrong: the part stays, for the next transfer to continue.
    if (file.size <= 0 || have < file.size) {
        co_return false;
    }
    if (have == file.size && co_await is_sealed(file)) {
        co_return file.folder.rename(file.part(), file.name);
    }
    file.folder.remove(file.part());
    co_return false;
}

// A network that wants a sign-in first answers everything with its own page, and that must not cost us what we have.
bool is_our_file(const HttpDownload& download, const FileToFetch& file, int64_t from) {
    // With 400 of 1000 bytes here, a 206 must announce 600 and any other status 1000. An answer
    // without a length passes and is left to the digest.
    int64_t expected = download.status() == 206 ? file.size - from : file.size;
    return !download.length() || int64_t(*download.length()) == expected;
}

Task<Transfer> transfer(FileToFetch file, std::function<void(int64_t)> on_bytes) {
    int64_t from = std::max<int64_t>(0, file.folder.size(file.part()));
    int64_t have = from;
    HttpDownload download;
    download.allow_plain = true;
    download.start(file.address, uint64_t(from), {{"User-Agent", DOWNLOAD_AGENT}});
    HttpDownload::State state = download.state();
    for (double alive = now(); download.running(); co_await next_frame()) {
        if (download.state() != state) {
            state = download.state();
            alive = now();
            if (state == HttpDownload::State::BODY) {
                if (!is_our_file(download, file, from)) {
                    co_return Transfer::BROKEN;
                }
                // The server ignored the offset and sends from the first byte; appended to the old
                // part, the beginning would be there twice.
                if (download.status() == 200 && from > 0) {
                    file.folder.remove(file.part());
                    have = 0;
                }
            }
        }
        int64_t before = have;
        for (std::string_view piece; !(piece = download.read()).empty(); have += int64_t(piece.size())) {
            if (!file.folder.append(file.part(), piece)) {
                co_return Transfer::NO_SPACE;
            }
        }
        if (have > before) {
            alive = now();
            if (on_bytes) {
                on_bytes(have);
            }
        }
        // Can't become the promised file any more. The test in fetch() finds it too long and
        // removes it.
        if (have > file.size) {
            co_return Transfer::ENDED;
        }
        // Bytes and changes of state both reset the clock, so a slow download may take as long as
        // it needs.
        if (now() - alive > LONGEST_SILENCE) {
            co_return Transfer::BROKEN;
        }
    }
    // The offset was refused, and keeping the part would ask for the same one again.
    if (download.status() == 416) {
        file.folder.remove(file.part());
    }
    if (download.status() == 404) {
        co_return Transfer::GONE;
    }
    co_return download.state() == HttpDownload::State::IDLE ? Transfer::ENDED : Transfer::BROKEN;
}

}  // namespace

int64_t FileToFetch::missing() const { return std::max<int64_t>(0, size - std::max<int64_t>(0, folder.size(part()))); }

Task<Fetched> fetch(FileToFetch file, std::function<void(int64_t)> on_bytes) {
    for (int attempt = 0; attempt < ATTEMPTS; ++attempt) {
        if (co_await finished(file)) {
            co_return Fetched::WHOLE;
        }
        switch (co_await transfer(file, on_bytes)) {
            case Transfer::ENDED:
                break;
            case Transfer::BROKEN:
                // Waits 1, 3, 5, 7, 9 and 11 seconds as attempts go on.
                co_await seconds(1 + 2 * attempt);
                break;
            case Transfer::NO_SPACE:
                co_return Fetched::NO_SPACE;
            case Transfer::GONE:
                co_return Fetched::GONE;
        }
    }
    // The last transfer hasn't been tested inside the loop.
    co_return co_await finished(file) ? Fetched::WHOLE : Fetched::FAILED;
}

}  // namespace velkor
