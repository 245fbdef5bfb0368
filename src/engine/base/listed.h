// A list that every file adds its own part to, so that nobody has to edit a common one.
//
//     struct ItemUse : Listed<ItemUse> {
//         ItemUse(std::string_view kind, void (*use)(GameHost&)) : kind(kind), use(use) {}
//         std::string_view kind;
//         void (*use)(GameHost&);
//     };
//     const ItemUse OPEN_BOX{"box", open_box};                   // in any .cpp file
//     for (const ItemUse* use : ItemUse::all()) ...
//
// Parts are constants of files, and there before the program begins. Their order is nobody's choice: whoever needs one
// sorts by something that the part says of itself. In a static library the linker drops files that only add to a list.
#pragma once

#include <vector>

namespace engine {

template <class T>
class Listed {
public:
    static const std::vector<const T*>& all() { return list(); }

private:
    friend T;
    Listed() { list().push_back(static_cast<const T*>(this)); }
    Listed(const Listed&) = delete;
    Listed& operator=(const Listed&) = delete;
    ~Listed() { std::erase(list(), static_cast<const T*>(this)); }

    static std::vector<const T*>& list() {
        static std::vector<const T*> parts;
        return parts;
    }
};

}  // namespace engine
