/*
 * Keeps handlers in a list for each pair of event name and data type, and calls them in the order
 * of their places. The type in the key is what lets Trigger pass data as a bare pointer: a handler
 * is found only under the type that it casts back to.
 */
#include "foundation/EventBus.h"

#include <algorithm>
#include <exception>

#include "engine/Log.h"

RunState<EventBus> EventBus::instance;

void EventBus::Add(const Key& key, Handler handler) {
  // Copied first, as the handler is moved away before the log needs its name.
  const std::string operation = handler.operation;
  Handlers& handlers = events[key];
  const auto isSame = [&](const Handler& other) {
    return other.call && other.owner == handler.owner && other.operation == operation;
  };
  const auto found = std::find_if(handlers.places.begin(), handlers.places.end(), isSame);
  if (found != handlers.places.end()) {
    *found = std::move(handler);
  } else if (!handlers.freed.empty()) {
    // The order of calls is that of places, not of subscribing: when B leaves A, B, C and D joins,
    // the order is A, D, C.
    handlers.places[handlers.freed.back()] = std::move(handler);
    handlers.freed.pop_back();
  } else {
    handlers.places.push_back(std::move(handler));
  }
  Log::Debug("[EventBus] Event : " + key.typeName + "\nDelegate : " + operation + "\nSubscribe Success");
}

void EventBus::Remove(const Key& key, const Object* owner, const std::string& operation) {
  const auto event = events.find(key);
  if (event == events.end())
    return Log::Warning("[EventBus] Event : " + key.typeName + "\n There is no event registered with this name");

  auto& [places, freed] = event->second;
  for (std::size_t i = 0; i < places.size(); ++i)
    if (places[i].call && places[i].owner == owner && places[i].operation == operation) {
      // Emptied rather than erased, since erasing would shift the places that `freed` refers to by
      // index.
      places[i] = {};
      freed.push_back(i);
      return Log::Debug("[EventBus] Event : " + key.typeName + "\nDelegate : " + operation + "\nUnSubscribe Success");
    }
  Log::Warning("[EventBus] Delegate : " + operation + "\n This delegate is not registered in " + key.typeName +
               " Event");
}

void EventBus::Trigger(const Key& key, const void* data) {
  Log::Debug("[EventBus] Triggered Event Name : " + key.event);
  const auto event = events.find(key);
  if (event == events.end())
    return Log::Debug("[EventBus] No Event subscribed : (Event:" + key.event + ", Value:" + key.typeName + ")");

  // Handlers may subscribe and unsubscribe meanwhile: this round goes on with those of its start.
  const std::vector<Handler> places = event->second.places;
  int errors = 0;
  for (const Handler& handler : places) {
    // Skips emptied places and handlers whose object is gone. A plain function never had an owner,
    // so it must not be taken for one of the latter.
    if (!handler.call || (handler.owner.WasSet() && !handler.owner)) continue;
    try {
      handler.call(data);
    } catch (const std::exception& error) {
      Log::Error("[EventBus] Event " + key.event + " error. Error Count : " + std::to_string(++errors) +
                 ". Ex : " + error.what());
    }
  }
}
