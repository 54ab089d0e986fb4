#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "backend/http/HttpRequest.h"
#include "engine/RunState.h"
#include "foundation/Singleton.h"

// Carries all requests of the game, and the one stream of events, on the game's own thread. An answer
// never comes inside the call, but in a later frame.
//
// A frame with a fixed step waits for all requests, and for all events that they caused: the same script then gives the
// same run, however quick the machine is.
class HttpClient final : public Singleton<HttpClient> {
 public:
  HttpClient();
  ~HttpClient() override;
  void OnFrame() override;
  // While the window is hidden requests go on; their answers wait for the next frame.
  static void GoOn() { Instance()->Perform(); }
  // With a fixed step, until all that was sent is answered.
  void Wait();

  // Answered exactly once, unless the game ends before.
  void Send(HttpRequest request, Callback<const HttpAnswer&> onAnswer);
  // The seconds for which the last of those that aren't answered yet has waited. Without any it's an endless time.
  float NewestWait() const;

  // --- The stream of events
  // `onEvent` gets the name and the data of each; `onEnd` comes when the stream can't be opened or ends.
  void OpenStream(HttpRequest request, Callback<std::string, std::string> onEvent, Callback<> onEnd);
  void CloseStream();
  // The stream's id for the server, which then tells how many events a request caused.
  void SetStreamId(std::string id);

  // --- For tests: what the network does to a request, also to that of the stream.
  struct Trouble {
    float delay = 0;      // seconds until the answer is here
    bool isLost = false;  // it never reaches the server
    bool answerIsLost = false;
    std::optional<std::string> answer = {};  // comes in place of the server's, and of an event's data
  };
  static RunState<std::function<Trouble(const HttpRequest&)>> trouble;

 private:
  struct Transfer;
  struct State;

  void Start(Transfer& transfer);
  void Perform();
  void TakeResults();
  bool HasToWait() const;
  void ReadEvents();
  void DeliverEvents();
  void Deliver();

  const std::unique_ptr<State> state;
};
