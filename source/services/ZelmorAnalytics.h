#pragma once

#include <memory>
#include <vector>

#include "foundation/kit/ComponentAssistant.h"
#include "services/IAnalyticsIntegration.h"

// The board's own reports: whatever happens is told to each service that a scene gives it. The game has none yet, and
// reports with WrapperClass.
class ZelmorAnalytics final : public ComponentAssistant<ZelmorAnalytics> {
 public:
  void Describe(Fields& f) override;

  // With a sum, a table or keys, as the services take them. Nothing without a hub in the scene, or while it is silent.
  template <class... Details>
  static void Event(const std::string& eventName, const Details&... details) {
    if (!main || !main->log) return;
    for (const auto& integration : main->integrations) integration->Event(eventName, details...);
  }

  bool log = true;
  std::vector<std::unique_ptr<IAnalyticsIntegration>> integrations;
};
