// Keeps one object of each class that is built on a common host, such as the whole game. A class that is named by a
// constant of some .cpp file is there from the start, and no other file has to know of it:
//
//     const Part<Game, PostBox> MADE;                           // PostBox has a constructor PostBox(Game&)
//     parts.make_listed(game);                                  // makes all of them, in any order
//     parts.get<PostBox>(game).open();                          // makes it now if it isn't there yet
//
// They go in the reverse of the order in which they were made, so a part may rely to its end on those that its
// constructor asked for. Two may not ask for each other there.
#pragma once

#include "engine/base/listed.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace engine {

template <class Host>
class Parts {
public:
    Parts() = default;
    Parts(const Parts&) = delete;
    Parts& operator=(const Parts&) = delete;
    ~Parts() {
        while (!_parts.empty()) {
            _parts.pop_back();
        }
    }

    template <class T>
    T& get(Host& host) {
        static const char KEY = 0;
        auto found = std::ranges::find(_parts, &KEY, &Entry::key);
        if (found != _parts.end()) {
            return static_cast<Kept<T>&>(*found->keeper).object;
        }
        auto made = std::make_unique<Kept<T>>(host);  // may make others first
        T& object = made->object;
        _parts.push_back({&KEY, std::move(made)});
        return object;
    }
    // Those that are there from the start.
    void make_listed(Host& host);

private:
    struct Keeper {
        virtual ~Keeper() = default;
    };
    template <class T>
    struct Kept final : Keeper {
        explicit Kept(Host& host) : object(host) {}
        T object;
    };
    struct Entry {
        const char* key;
        std::unique_ptr<Keeper> keeper;
    };

    std::vector<Entry> _parts;
};

template <class Host>
class ListedPart : public Listed<ListedPart<Host>> {
public:
    using Make = void (*)(Parts<Host>&, Host&);
    explicit ListedPart(Make m) : make(m) {}

    const Make make;
};

template <class Host, class T>
class Part : public ListedPart<Host> {
public:
    Part() : ListedPart<Host>([](Parts<Host>& parts, Host& host) { parts.template get<T>(host); }) {}
};

template <class Host>
void Parts<Host>::make_listed(Host& host) {
    for (const ListedPart<Host>* part : ListedPart<Host>::all()) {
        part->make(*this, host);
    }
}

}  // namespace engine
