#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

// A service that hears of what happens on the board (ZelmorAnalytics.h). One that knows neither sums nor tables gets
// the event alone.
class IAnalyticsIntegration {
 public:
  using Segmentation = std::map<std::string, std::string>;

  virtual ~IAnalyticsIntegration() = default;
  virtual void Initialize() {}
  virtual std::string GetName() const = 0;

  virtual void Event(const std::string& eventName) = 0;
  virtual void Event(const std::string& eventName, float /*sum*/) { Event(eventName); }
  virtual void Event(const std::string& eventName, const std::optional<Segmentation>& /*segmentation*/) {
    Event(eventName);
  }
  // Each key with its value: "level:5".
  virtual void Event(const std::string& eventName, const std::vector<std::string>& keys) {
    Event(eventName, KeysToSementation(keys));
  }
  virtual void Event(const std::string& eventName, float /*sum*/, const std::vector<std::string>& keys) {
    Event(eventName, KeysToSementation(keys));
  }

  // None when a key has no value or comes twice.
  static std::optional<Segmentation> KeysToSementation(const std::vector<std::string>& keys);
};
