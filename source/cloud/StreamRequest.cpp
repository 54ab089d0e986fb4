/*
 * Sorts a JSON body into names to forget, values for the end and listeners, with the paths cleaned
 * on the way.
 */
#include "cloud/StreamRequest.h"

#include <nlohmann/json.hpp>

#include "cloud/Refusal.h"
#include "cloud/TreePath.h"

StreamRequest::StreamRequest(const nlohmann::json& body) {
  const auto part = [&body](const char* name) -> const nlohmann::json& {
    // Static, as the reference outlives the call; a missing part is null, and loops over null do
    // nothing.
    static const nlohmann::json none;
    const auto found = body.is_object() ? body.find(name) : body.end();
    return found == body.end() ? none : *found;
  };
  for (const nlohmann::json& name : part("forget"))
    if (name.is_string()) forget.push_back(name);
  for (const auto& [path, value] : part("atEnd").items()) atEnd[TreePath::Clean(path)] = value;
  for (const auto& [name, wish] : part("listen").items()) {
    if (!wish.is_object() || !wish.contains("path") || !wish["path"].is_string())
      throw Refusal{400, "who listens says to which path"};
    std::map<std::string, std::string> parameters;
    // Dumped values stay JSON, so a text keeps its quotes; the path is among them.
    for (const auto& [key, value] : wish.items()) parameters[key] = value.dump();
    listen[name] = {TreePath::Clean(wish["path"].get<std::string>()), Query(parameters)};
  }
}
