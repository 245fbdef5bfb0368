// Keeps one object of each class that is built on the whole game: see game_host.h. They go in the reverse of the order
// in which they were made, so a part may rely to its end on those that its constructor asked for.
#pragma once

#include "engine/base/listed.h"

#include <memory>
#include <vector>

namespace velkor {

struct GameHost;

class GameParts {
public:
    GameParts() = default;
    GameParts(const GameParts&) = delete;
    GameParts& operator=(const GameParts&) = delete;
    ~GameParts();

    template <class T>
    T& get(GameHost& game) {
        static const char KEY = 0;
        if (void* made = find(&KEY)) {
            return *static_cast<T*>(made);
        }
        auto part = std::make_unique<Kept<T>>(game);
        T& object = part->object;
        keep(&KEY, &object, std::move(part));
        return object;
    }
    // Those that are there from the start.
    void make_listed(GameHost& game);

private:
    struct Keeper {
        virtual ~Keeper() = default;
    };
    template <class T>
    struct Kept final : Keeper {
        explicit Kept(GameHost& game) : object(game) {}
        T object;
    };
    struct Part {
        const void* key;
        void* object;
        std::unique_ptr<Keeper> keeper;
    };

    void* find(const void* key) const;
    void keep(const void* key, void* object, std::unique_ptr<Keeper> keeper);

    std::vector<Part> _parts;
};

class ListedPart : public engine::Listed<ListedPart> {
public:
    using Make = void (*)(GameParts&, GameHost&);
    explicit ListedPart(Make m) : make(m) {}

    const Make make;
};

// A constant of some .cpp file: this class is made when the game starts.
template <class T>
class GamePart : public ListedPart {
public:
    GamePart() : ListedPart([](GameParts& parts, GameHost& game) { parts.get<T>(game); }) {}
};

}  // namespace velkor
