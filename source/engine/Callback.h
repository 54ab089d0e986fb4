#pragma once

#include <functional>
#include <type_traits>
#include <utility>

#include "engine/Ref.h"

// Runs code on behalf of an object: a dead reference used inside ends it with a logged error.
void Guard(const Object* owner, const char* what, const std::function<void()>& run);

// Something to call later (a web answer, an ad, a tween's end) on behalf of an owner. It does
// nothing once the owner is gone, so `this` may be captured without worry:
//   Fetch(path, {this, [this](bool ok) { Show(ok); }});
//   Fetch(path, {this, &WShop::OnFetched});
template <class... Args>
class Callback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}
  template <class Owner, class Code>
    requires(std::is_invocable_v<Code, Args...>)
  Callback(Owner* owner, Code code) : owner(owner), call(std::move(code)) {}
  template <class Owner, class Class>
  Callback(Owner* owner, void (Class::*operation)(Args...))
      : owner(owner), call([owner, operation](Args... args) { (owner->*operation)(std::forward<Args>(args)...); }) {}
  // Code that belongs to no object: no captures.
  template <class Code>
    requires(std::is_invocable_v<Code, Args...> && std::is_empty_v<Code>)
  Callback(Code code) : call(code) {}

  explicit operator bool() const { return call != nullptr; }
  // False once the owner is gone.
  bool IsHeard() const { return call && (!owner.WasSet() || owner); }

  void operator()(Args... args) const {
    if (!IsHeard()) return;
    Guard(owner, "callback", [&] { call(std::forward<Args>(args)...); });
  }

 private:
  Ref<Object> owner;
  std::function<void(Args...)> call;
};
