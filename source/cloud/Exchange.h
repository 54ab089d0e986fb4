#pragma once

#include <chrono>
#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <string>

#include "cloud/Cloud.h"
#include "cloud/Limits.h"
#include "cloud/Request.h"
#include "cloud/Streams.h"

struct MHD_Connection;

// One request on its way in, and its answer.
struct Exchange {
  // By its turn a client may have been let go: then there is none.
  using Waiting = std::weak_ptr<Exchange>;
  static std::shared_ptr<Exchange> Find(const Waiting& waiting);
  // What can't be done is answered, too.
  void Try(const std::function<void()>& act);

  const std::string address;
  MHD_Connection* const connection;
  const int socket;
  const std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
  bool hasBegun = false;
  std::size_t parts = 0;  // of the body, so far
  std::size_t largestBody = Limits::strangersBody;
  Request request = {};
  std::optional<Answer> answer = {};
  std::shared_ptr<Streams::Stream> stream = {};  // in place of an answer
  std::list<Exchange*>::iterator place = {};     // among those that are arriving
  bool isArriving = true;
  bool isWaiting = false;  // for its turn
};
