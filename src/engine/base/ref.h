// Weak handles. Whoever may outlive an object holds a Ref to it, which reads as null once the object was freed.
//
//     Ref<Actor> target = &monster;
//     ...
//     if (Actor* m = target.get()) m->hit();
//
// Every tracked object also has an `id` that no other object gets, not even after it is gone.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <utility>

namespace engine {

class Tracked {
public:
    Tracked() : _id(++_last_id) {}
    Tracked(const Tracked&) : Tracked() {}
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked() { forget(); }

    uint64_t id() const { return _id; }

protected:
    // From now on every Ref to this object reads as null; the memory may go later.
    void forget() {
        if (_mark) {
            _mark->alive = false;
            drop(std::exchange(_mark, nullptr));
        }
        _forgotten = true;
    }

private:
    template <class T>
    friend class Ref;

    struct Mark {
        uint32_t users = 1;
        bool alive = true;
    };
    Mark* mark() const {
        if (!_mark && !_forgotten) {
            _mark = new Mark;
        }
        return _mark;
    }
    static void drop(Mark* m) {
        if (--m->users == 0) {
            delete m;
        }
    }

    mutable Mark* _mark = nullptr;
    bool _forgotten = false;
    uint64_t _id;
    static inline uint64_t _last_id = 0;
};

template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) { hold(object); }
    Ref(const Ref& o) : _object(o._object), _mark(o._mark) { share(); }
    Ref(Ref&& o) noexcept : _object(std::exchange(o._object, nullptr)), _mark(std::exchange(o._mark, nullptr)) {}
    template <std::derived_from<T> U>
    Ref(const Ref<U>& o) {
        hold(o.get());
    }
    ~Ref() { drop(); }
    Ref& operator=(Ref o) noexcept {
        std::swap(_object, o._object);
        std::swap(_mark, o._mark);
        return *this;
    }

    T* get() const { return _mark && _mark->alive ? _object : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get(); }
    bool operator==(const Ref& o) const { return get() == o.get(); }
    bool operator==(const T* o) const { return get() == o; }

private:
    void hold(T* object) {
        if (object && (_mark = object->mark())) {
            _object = object;
            share();
        }
    }
    void share() {
        if (_mark) {
            ++_mark->users;
        }
    }
    void drop() {
        if (_mark) {
            Tracked::drop(_mark);
        }
    }

    T* _object = nullptr;
    Tracked::Mark* _mark = nullptr;
};

}  // namespace engine
