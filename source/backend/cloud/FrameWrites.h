#pragma once

#include <deque>
#include <memory>
#include <optional>

#include "backend/cloud/Failure.h"
#include "backend/cloud/HeldWrites.h"
#include "engine/Callback.h"
#include "engine/Component.h"
#include "foundation/SaveManager.h"

// What changes within a frame belongs together. It's one save of this device and, once that is on the disk,
// one write to the cloud: whatever ends the game, both have all of it or nothing.
//
// Each save finds by itself which members of the player's private and public part the cloud doesn't know yet. Each
// write has a name, by which the cloud refuses it when another device has gone on with the record (KnownWrites.h).
class FrameWrites final : public Component {
 public:
  void OnCreate() override;
  void OnLateFrame() override;
  void OnPause(bool paused) override;
  void OnQuit() override { frame.reset(); }

  // The cloud gets these with what else this frame changes.
  void Add(const HeldWrites::Tickets& tickets, Callback<Failure> onComplete);
  // What hasn't gone out yet never will: another record counts.
  void Clear();

 private:
  struct Changes;
  void EndFrame();
  void BeforeSave();
  std::shared_ptr<Changes> Close();
  static void Name(Changes& closed);
  void SendUntil(const std::shared_ptr<Changes>& last);
  void Send(const std::shared_ptr<Changes>& changes);
  void SendAlone(const HeldWrites::Ticket& ticket);
  void OnSent(const Failure& failure);

  std::optional<SaveManager::Together> frame;
  std::shared_ptr<Changes> changes;              // of this frame
  std::deque<std::shared_ptr<Changes>> leaving;  // of frames before, in order, until they are saved
  HeldWrites::Tickets onTheWay;                  // which the cloud may not have yet
  float retryPause = 1;                          // seconds before what is held is sent again
  bool isRetryDue = false;
};
