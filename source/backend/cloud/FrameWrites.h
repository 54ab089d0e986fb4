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
// The way of a change, such as coins that were spent:
//
// 1. A feature changes the member of the record and calls SaveManager::SaveGame, which waits for the frame's end.
// 2. BeforeSave has RecordMirror compare all members with what the cloud was told, and say how much of a deed it was.
//    By its deeds a record is known to be newer than another device's (Works.h).
// 3. HeldWrites keeps what has changed in the record itself, until the cloud is known to have it.
// 4. Close makes one write of it, with all that earlier frames have on the way. KnownWrites gives it a name, and tells
//    which writes it may follow.
// 5. The record is saved. Once it's on the disk, Send gives the write to the cloud. If the one before isn't answered
//    yet, the last that has come until then goes next.
// 6. The cloud takes it, and it's held no longer. Without an answer it's sent again, if need be by the next run.
// 7. Or the cloud refuses it, since another device has written there (cloud/functions/Records.cpp). AccountRecord
//    reads the cloud's copy then, and RecordChoice says whose game goes on. If each has what the other lacks, the
//    player is asked (TwoGames.h).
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
  void SendInTurn(const std::shared_ptr<Changes>& last);
  void Send(const std::shared_ptr<Changes>& changes);
  void SendAlone(const HeldWrites::Ticket& ticket);
  void OnSent(const Failure& failure);

  std::optional<SaveManager::Together> frame;
  std::shared_ptr<Changes> changes;              // of this frame
  std::deque<std::shared_ptr<Changes>> leaving;  // of frames before, in order, until they are saved
  std::weak_ptr<Changes> sent;                   // while its answer is awaited
  std::shared_ptr<Changes> next;                 // to be sent
  HeldWrites::Tickets onTheWay;                  // which the cloud may not have yet
  float retryPause = 1;                          // seconds before what is held is sent again
  bool isRetryDue = false;
};
