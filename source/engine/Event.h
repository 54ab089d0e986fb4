#pragma once

#include <cstring>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Callback.h"

// Listeners of one happening, called at once and in the order in which they came. Listeners added
// during a raise wait for the next one, removed ones are skipped, those of removed objects are
// dropped, and one that fails is logged while the next one runs.
//   lives.changed.Add(this, &LifePanel::Refresh);
template <class... Args>
class Event {
 public:
  // Added twice runs twice; one Remove takes one away.
  template <class Owner, class Class>
  void Add(Owner* owner, void (Class::*operation)(Args...)) {
    Insert(owner, Key(operation), [owner, operation](Args... args) { (owner->*operation)(args...); });
  }
  // A listener without a name of its own: only Remove(owner) takes it away.
  template <class Owner, class Code>
    requires(std::is_invocable_v<Code, Args...>)
  void Add(Owner* owner, Code code) {
    Insert(owner, {}, std::move(code));
  }

  template <class Owner, class Class>
  void Remove(Owner* owner, void (Class::*operation)(Args...)) {
    const std::string key = Key(operation);
    for (auto& listener : listeners)
      if (!listener->removed && listener->owner == owner && listener->key == key) {
        listener->removed = true;
        return Clean();
      }
  }
  void Remove(const Object* owner) {
    for (auto& listener : listeners)
      if (listener->owner == owner) listener->removed = true;
    Clean();
  }

  void Clear() {
    for (auto& listener : listeners) listener->removed = true;
    Clean();
  }

  void operator()(Args... args) {
    ++raising;
    const std::size_t count = listeners.size();
    for (std::size_t i = 0; i < count; ++i) {
      const std::shared_ptr<Listener> listener = listeners[i];
      if (listener->removed) continue;
      if (!listener->owner) listener->removed = true;
      else Guard(listener->owner, "listener", [&] { listener->call(args...); });
    }
    --raising;
    Clean();
  }

 private:
  struct Listener {
    Ref<Object> owner;
    std::string key;
    std::function<void(Args...)> call;
    bool removed = false;
  };

  // The bytes of a member pointer tell one operation from another.
  template <class Operation>
  static std::string Key(Operation operation) {
    std::string key(sizeof operation, '\0');
    std::memcpy(key.data(), &operation, sizeof operation);
    return key;
  }
  template <class Owner>
  void Insert(Owner* owner, std::string key, std::function<void(Args...)> call) {
    // Those of removed objects go before the list grows.
    if (!raising && listeners.size() == listeners.capacity())
      std::erase_if(listeners, [](auto& listener) { return !listener->owner; });
    listeners.push_back(std::make_shared<Listener>(Listener{Ref<Object>(owner), std::move(key), std::move(call)}));
  }
  void Clean() {
    if (!raising) std::erase_if(listeners, [](auto& listener) { return listener->removed; });
  }

  std::vector<std::shared_ptr<Listener>> listeners;
  int raising = 0;
};
