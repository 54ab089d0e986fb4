#pragma once

#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <vector>

struct PasswordCheck;

// What a game asks, as it came over the wire.
struct Request {
  Request() = default;
  // Takes an address such as "/tree/users/ab%2Fc.json?auth=T" apart. Each segment is decoded by itself,
  // so none can become two; throws a Refusal for what is no address.
  Request(std::string method, std::string_view address);

  // The body as JSON; throws a Refusal when it is none. An empty one is null.
  nlohmann::json Json() const;
  // The segments from the given one on, joined.
  std::string PathFrom(std::size_t first) const;
  // From the cloud's own machine.
  bool IsFromHere() const { return sender.empty() || sender.starts_with("127."); }

  std::string method;
  std::vector<std::string> path;
  std::map<std::string, std::string> parameters;
  std::string token;
  std::string stream;  // which stream is the caller's, if it has one
  int turn = 0;        // number of a write within that stream; 0 is none
  std::string body;
  std::string sender;                    // the address from which it came
  bool isByProxy = false;                // which may stand open to everybody
  std::string scheme = "http://";        // or "https://", which a proxy turns into that
  std::string host;                      // the cloud's address, as the sender knows it
  std::string place;                     // the same, as numbers: where the sender's connection ends
  std::string languages;                 // that the sender reads, as in "de-AT,en;q=0.5"
  std::shared_ptr<PasswordCheck> check;  // that was run for it
};

// Reads JSON that came from outside; throws a Refusal when it is none or goes too deep.
nlohmann::json ReadJson(std::string_view text);

// A parameter of any address; empty when there is none, or when it can't be read.
std::string ParameterOf(const std::string& address, const char* name);
