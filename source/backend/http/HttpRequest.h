#pragma once

#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/DateTime.h"

// What is asked of a server. With `onProgress` it's a download, whose time-out counts from the last byte that came.
struct HttpRequest {
  std::string address;
  std::string method = "GET";
  std::string body;
  std::string contentType;
  std::string token;           // of whoever asks
  float timeOut = 0;           // in seconds; 0 is none
  bool inOrder = false;        // a write waits for all such before it, a read only for writes
  bool onlyAsks = false;       // a POST that changes nothing, so it waits as a read does
  Callback<float> onProgress;  // from 0 to 1, each frame while the answer comes in
  bool IsRead() const { return onlyAsks || method == "GET"; }
};

// What came back.
struct HttpAnswer {
  std::string error;  // why no answer came; empty when there is one
  int status = 0;
  std::string body;
  std::string location;    // where it sends on
  DateTime date = {};      // by the server's clock; unset if it told none
  std::string place = {};  // the server's end of the connection, as in "192.168.1.5:8080"
  bool HasFailed() const { return !error.empty() || status >= 400; }
  // Nearly all answers of the cloud are JSON objects. Another one is none of it: a network that first wants a
  // sign-in of its own answers everything with its page.
  bool HoldsObject() const;
};

// A text as one part of an address: "a/b c" becomes "a%2Fb%20c".
std::string EscapeForAddress(std::string_view text);
