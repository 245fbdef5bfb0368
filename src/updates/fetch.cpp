#include "updates/fetch.h"

#include "engine/base/bytes.h"
#include "engine/base/event.h"
#include "engine/base/patience.h"
#include "engine/base/workers.h"
#include "engine/crypto/digest.h"
#include "engine/files/file_lock.h"
#include "engine/net/http_download.h"

#include <algorithm>
#include <memory>

namespace velkor {
namespace {

constexpr int MOST_WRONG = 2;  // whole files that aren't the promised one
constexpr double LONGEST_SILENCE = 25;
// Less than this in such a time is silence too.
constexpr int64_t LEAST = 4096;

enum class Transfer { ENDED, BROKEN, TOO_SLOW, NO_RANGES, NO_SPACE, GONE };
enum class Part { UNFINISHED, FINISHED, WRONG };

// Hashing and the disk are too slow for a frame.
Task<bool> in_background(std::function<bool()> work) {
    auto ready = std::make_shared<Event<bool>>();
    run_in_background(std::move(work), [ready](bool good) { (*ready)(good); });
    co_return co_await *ready;
}

// Is what lies there the promised file, and safe from a power cut?
Task<bool> is_sealed(FileToFetch file, std::string name) {
    return in_background([file, name] {
        Sha256 sum;
        bool read = file.folder.read_blocks(name, [&](std::string_view block) { sum.add(block); });
        return read && to_hex(sum.digest()) == file.sha256 && file.folder.flush(name);
    });
}

// Takes the partial file for the whole one when it is that. One that can't become it is thrown away.
Task<Part> finish(FileToFetch file) {
    int64_t have = file.have();
    if (file.size <= 0 || have < file.size) {
        co_return Part::UNFINISHED;
    }
    if (have == file.size && co_await is_sealed(file, file.part())) {
        co_return file.folder.rename(file.part(), file.name) ? Part::FINISHED : Part::UNFINISHED;
    }
    file.folder.remove(file.part());
    co_return Part::WRONG;
}

bool can_be_our_file(const HttpDownload& download, const FileToFetch& file, int64_t from) {
    int64_t wanted = download.status() == 206 ? file.size - from : file.size;
    return !download.length() || int64_t(*download.length()) == wanted;
}

// A network that wants a sign-in first answers everything with its own page, often without saying how long that is. It
// must not cost us what we have, so the body goes elsewhere until it has proved to be our file.
bool is_doubtful(const HttpDownload& download, const FileToFetch& file) {
    return download.status() == 200 && !download.length() && file.have() > 0;
}

// Such a body takes the place of what we had when it is the promised file. False when it isn't.
Task<bool> take_doubtful(FileToFetch file) {
    if (file.folder.size(file.anew()) != file.size || !co_await is_sealed(file, file.anew())) {
        co_return false;
    }
    co_return file.folder.rename(file.anew(), file.part());
}

// Nobody else writes to the file while `alone` lives, and be it that a worker still does when the flow was ended.
Task<Transfer> transfer(FileToFetch file, std::shared_ptr<FileLock> alone, int64_t from,
                        std::function<void(int64_t)> on_bytes, double longest) {
    double began = awake_time();
    int64_t have = from;
    std::string place = file.part();
    HttpDownload download;
    download.allow_plain = true;
    download.start(file.address, uint64_t(from), {{"User-Agent", DOWNLOAD_AGENT}});
    HttpDownload::State state = download.state();
    int64_t had = have;
    for (double alive = awake_time(); download.running(); co_await next_frame()) {
        if (download.state() != state) {
            state = download.state();
            alive = awake_time();
            if (state == HttpDownload::State::BODY) {
                if (!can_be_our_file(download, file, from)) {
                    co_return Transfer::BROKEN;
                }
                place = is_doubtful(download, file) ? file.anew() : file.part();
                if (download.status() == 200 || from == 0) {
                    file.folder.remove(place);
                    have = had = 0;
                }
            }
        }
        std::string came;
        for (std::string_view piece; !(piece = download.read()).empty();) {
            came += piece;
        }
        if (!came.empty()) {
            have += int64_t(came.size());
            auto write = [file, place, alone, came = std::move(came)] { return file.folder.append(place, came); };
            if (!co_await in_background(std::move(write))) {
                co_return Transfer::NO_SPACE;
            }
            if (on_bytes) {
                on_bytes(have);
            }
        }
        if (have > file.size) {
            break;
        }
        if (have - had >= LEAST) {
            alive = awake_time();
            had = have;
        }
        if (awake_time() - alive > LONGEST_SILENCE) {
            co_return Transfer::BROKEN;
        }
        if (awake_time() - began > longest) {
            co_return Transfer::TOO_SLOW;
        }
    }
    switch (download.status()) {
        case 404:
            co_return Transfer::GONE;
        case 416:
            co_return Transfer::NO_RANGES;
        default:
            break;
    }
    bool ended = download.state() == HttpDownload::State::IDLE || have > file.size;
    if (place != file.part()) {
        ended = ended && co_await take_doubtful(file);
    }
    co_return ended ? Transfer::ENDED : Transfer::BROKEN;
}

// Another client of the same player is fetching it, and what comes is for both. Ends without the lock when nothing
// comes.
Task<> wait_for_other(FileToFetch file, FileLock& alone, std::function<void(int64_t)> on_bytes, double longest) {
    int64_t had = -1;
    double began = awake_time(), alive = began;
    for (; !alone.take() && awake_time() - alive < 2 * LONGEST_SILENCE && awake_time() - began < longest;
         co_await seconds(0.5)) {
        if (int64_t have = file.have(); have != had) {
            had = have;
            alive = awake_time();
            if (on_bytes) {
                on_bytes(have);
            }
        }
    }
}

}  // namespace

int64_t FileToFetch::have() const { return std::max<int64_t>(0, folder.size(part())); }

int64_t FileToFetch::missing() const { return std::max<int64_t>(0, size - have()); }

Task<Fetched> fetch(FileToFetch file, std::function<void(int64_t)> on_bytes, Patience patience) {
    if (file.missing() > 0 && file.folder.free_bytes() - HEADROOM < file.missing()) {
        co_return Fetched::NO_SPACE;
    }
    file.folder.make_folder("");
    auto alone = std::make_shared<FileLock>(file.folder.path(file.name + ".lock"));
    co_await wait_for_other(file, *alone, on_bytes, patience.longest);
    if (!alone->take()) {
        co_return Fetched::FAILED;
    }
    if (file.folder.size(file.name) == file.size && co_await is_sealed(file, file.name)) {
        co_return Fetched::WHOLE;
    }
    int64_t most = file.have();
    bool ranges = true;
    for (int failed = 0, wrong = 0;;) {
        Part part = co_await finish(file);
        if (part == Part::FINISHED) {
            co_return Fetched::WHOLE;
        }
        if (part == Part::WRONG) {
            if (++wrong == MOST_WRONG) {
                co_return Fetched::WRONG;
            }
            most = 0;
            failed = 0;  // a whole file did come
        }
        if (failed == patience.attempts) {
            co_return Fetched::FAILED;
        }
        Transfer result = co_await transfer(file, alone, ranges ? file.have() : 0, on_bytes, patience.longest);
        file.folder.remove(file.anew());
        if (result == Transfer::NO_SPACE || result == Transfer::GONE) {
            co_return result == Transfer::GONE ? Fetched::GONE : Fetched::NO_SPACE;
        }
        if (result == Transfer::TOO_SLOW) {
            co_return Fetched::FAILED;
        }
        // What is here stays until the file comes from its beginning.
        ranges = result != Transfer::NO_RANGES || !ranges;
        bool further = file.have() >= most + LEAST;
        most = std::max(most, file.have());
        failed = further ? 0 : failed + 1;
        if (result == Transfer::BROKEN) {
            co_await seconds(further ? 1 : 2 * failed - 1);
        }
    }
}

}  // namespace velkor
