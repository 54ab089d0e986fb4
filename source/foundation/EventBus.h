#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <typeindex>
#include <vector>

#include "engine/Classes.h"
#include "engine/Copier.h"
#include "engine/Fields.h"
#include "engine/RunState.h"

// Carries happenings between features that don't know each other. An event is a name together with
// the type of what it carries; every handler gets a copy of its own, at once and in turn.
//   EventBus::Instance().Subscribe<&PointsManager::OnAdd>(EventBusType::ADD_CURRENCY_POINTS, this);
//   EventBus::Instance().TriggerEvent(EventBusType::ADD_CURRENCY_POINTS, EventBusData::PointsManagerAddData{5});
class EventBus {
 public:
  static EventBus& Instance() { return *instance; }

  // A member operation with one parameter, and its object. Subscribed twice it is still called once,
  // and no more once the object is gone.
  template <auto operation, class Owner>
  void Subscribe(std::string_view event, Owner* owner) {
    using Data = typename Parameter<decltype(operation)>::Type;
    Add(KeyOf<Data>(event), {owner, OperationName<operation>(), [owner](const void* data) {
                               (owner->*operation)(CopyRecord(*static_cast<const Data*>(data)));
                             }});
  }
  template <auto operation, class Owner>
  void Unsubscribe(std::string_view event, Owner* owner) {
    Remove(KeyOf<typename Parameter<decltype(operation)>::Type>(event), owner, OperationName<operation>());
  }
  // A function without an object.
  template <auto function>
  void Subscribe(std::string_view event) {
    using Data = typename Parameter<decltype(function)>::Type;
    Add(KeyOf<Data>(event), {nullptr, OperationName<function>(),
                             [](const void* data) { function(CopyRecord(*static_cast<const Data*>(data))); }});
  }
  template <auto function>
  void Unsubscribe(std::string_view event) {
    Remove(KeyOf<typename Parameter<decltype(function)>::Type>(event), nullptr, OperationName<function>());
  }

  // One handler that fails is logged, and the next one runs.
  template <class Data>
  void TriggerEvent(std::string_view event, const Data& data) {
    Trigger(KeyOf<Data>(event), &data);
  }

 private:
  struct Key {
    std::string event;
    std::type_index type;
    std::string typeName;  // for the log
    bool operator<(const Key& other) const { return std::tie(event, type) < std::tie(other.event, other.type); }
  };
  struct Handler {
    Ref<Object> owner;  // never set for a function
    std::string operation;
    std::function<void(const void*)> call;
  };
  // A new handler takes the place of the one that left last.
  struct Handlers {
    std::vector<Handler> places;
    std::vector<std::size_t> freed;
  };

  template <class Operation>
  struct Parameter;
  template <class Result, class Class, class P>
  struct Parameter<Result (Class::*)(P)> {
    using Type = std::remove_cvref_t<P>;
  };
  template <class Result, class P>
  struct Parameter<Result (*)(P)> {
    using Type = std::remove_cvref_t<P>;
  };

  template <class Data>
  static Key KeyOf(std::string_view event) {
    return {std::string(event), typeid(Data), std::string(ClassName<Data>())};
  }
  // As written in the code: "PointsManager::OnAdd".
  template <auto operation>
  static std::string OperationName() {
    constexpr std::string_view text = __PRETTY_FUNCTION__;
    constexpr std::size_t start = text.rfind("operation = &") + 13;
    return std::string(text.substr(start, text.size() - start - 1));
  }

  void Add(const Key& key, Handler handler);
  void Remove(const Key& key, const Object* owner, const std::string& operation);
  void Trigger(const Key& key, const void* data);

  std::map<Key, Handlers> events;

  static RunState<EventBus> instance;
};
