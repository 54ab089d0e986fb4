#pragma once

#include "backend/cloud/Snapshot.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Tween.h"

// Tells when the connection to the cloud comes and goes. A loss counts only after two seconds.
class ConnectionManager final : public Component {
 public:
  void OnFirstFrame() override;

  bool IsConnected() const;
  Event<bool> BackendConnectionChanged;

 private:
  Routine<> Watch();
  void OnValue(Snapshot value);

  bool connected = false;
  double disconnectTime = 0;
  Tween tellingLoss;
};

ConnectionManager& Connections();
