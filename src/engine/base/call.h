// A function with an owner, for fields, lists and options: it reads as empty once the owner was freed.
//
//     Call<bool(int)> filter{this, [this](int id) { return fits(id); }};
//     if (filter) use(filter(7));
#pragma once

#include "engine/base/ref.h"

#include <functional>

namespace engine {

template <class Signature>
class Call;

template <class R, class... A>
class Call<R(A...)> {
public:
    Call() = default;
    Call(std::nullptr_t) {}
    // Without an owner it stays callable.
    template <class F>
        requires std::is_invocable_r_v<R, F&, A...> && (!std::same_as<std::decay_t<F>, Call>)
    Call(F function) : _function(std::move(function)) {}
    template <std::derived_from<Tracked> T, class F>
    Call(T* owner, F function) : _function(std::move(function)), _owner(owner), _owned(true) {}

    explicit operator bool() const { return _function && (!_owned || _owner); }
    R operator()(A... arguments) const { return _function(std::forward<A>(arguments)...); }

private:
    std::function<R(A...)> _function;
    Ref<Tracked> _owner;
    bool _owned = false;
};

}  // namespace engine
