/*
 * Takes an address apart into decoded path segments and parameters, and turns bodies into JSON.
 * Whatever can't be read ends in a Refusal; only ParameterOf catches it and answers with an empty
 * text. Splitting comes before decoding, so an encoded sign never acts as a separator.
 */
#include "cloud/Request.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Refusal.h"
#include "cloud/TreePath.h"

namespace {

int Digit(char c) {
  constexpr std::string_view digits = "0123456789abcdef";
  // Setting this bit makes capitals small and leaves digits as they are: "F" is found at 15.
  const std::size_t at = digits.find(static_cast<char>(c | 0x20));
  return at == digits.npos ? -1 : static_cast<int>(at);
}

std::string Decode(std::string_view text) {
  std::string decoded;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '%') {
      decoded += text[i];
      continue;
    }
    // Both digits have to be there: "%2" at the end is refused, while "%41" gives 4 * 16 + 1 = 65,
    // an "A".
    const int high = i + 2 < text.size() ? Digit(text[i + 1]) : -1;
    const int low = high < 0 ? -1 : Digit(text[i + 2]);
    if (low < 0) throw Refusal{400, "the address holds a % that begins no character"};
    decoded += static_cast<char>(high * 16 + low);
    i += 2;
  }
  return decoded;
}

// Before it's parsed: a parser that is asked after each value takes ever longer for large objects.
int DepthOf(std::string_view json) {
  int depth = 0, deepest = 0;
  bool isText = false;
  for (std::size_t i = 0; i < json.size(); ++i) {
    const char c = json[i];
    if (isText) {
      // The escaped character is skipped, so an escaped quote doesn't end the text.
      if (c == '\\') ++i;
      isText = c != '"';
    } else if (c == '"') {
      isText = true;
    } else if (c == '{' || c == '[') {
      deepest = std::max(deepest, ++depth);
    } else if (c == '}' || c == ']') {
      --depth;
    }
  }
  return deepest;
}

}  // namespace

Request::Request(std::string method, std::string_view address) : method(std::move(method)) {
  const std::size_t end = std::min(address.find('?'), address.size());
  // One byte takes up to three characters when encoded.
  if (end > TreePath::longest * 3) throw Refusal{414, "the address is too long"};
  for (std::string_view segment : TreePath::Split(address.substr(0, end))) {
    path.push_back(Decode(segment));
    const std::string& decoded = path.back();
    // Judged after decoding, since "%2F" and "%2E%2E" would otherwise pass and change the path
    // that PathFrom joins.
    if (decoded.find('/') != decoded.npos || decoded == "." || decoded == "..")
      throw Refusal{400, "a segment of the path is no plain name"};
  }
  for (address.remove_prefix(std::min(end + 1, address.size())); !address.empty();) {
    const std::string_view pair = address.substr(0, address.find('&'));
    const std::size_t sign = std::min(pair.find('='), pair.size());
    // A name without "=" gets an empty value, and of a repeated name the last value stays.
    parameters[Decode(pair.substr(0, sign))] = Decode(pair.substr(std::min(sign + 1, pair.size())));
    address.remove_prefix(std::min(pair.size() + 1, address.size()));
  }
  if (const auto auth = parameters.find("auth"); auth != parameters.end()) token = auth->second;
}

nlohmann::json Request::Json() const { return body.empty() ? nlohmann::json() : ReadJson(body); }

std::string Request::PathFrom(std::size_t first) const {
  std::string joined;
  for (std::size_t i = first; i < path.size(); ++i) joined = TreePath::Join(joined, path[i]);
  return joined;
}

nlohmann::json ReadJson(std::string_view text) {
  if (DepthOf(text) > static_cast<int>(TreePath::deepest)) throw Refusal{400, "the JSON is too deep"};
  try {
    return nlohmann::json::parse(text);
  } catch (const nlohmann::json::exception& fault) {
    throw Refusal{400, fault.what()};
  }
}

std::string ParameterOf(const std::string& address, const char* name) {
  try {
    // The path is left out, so one that would be refused doesn't hide the parameter.
    return Request("GET", "/" + address.substr(std::min(address.find('?'), address.size()))).parameters[name];
  } catch (const Refusal&) {
    return {};
  }
}
