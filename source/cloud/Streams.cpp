#include "cloud/Streams.h"

#include <nlohmann/json.hpp>

#include "cloud/Limits.h"
#include "cloud/Refusal.h"
#include "cloud/TreePath.h"
#include "engine/Log.h"

std::shared_ptr<Streams::Stream> Streams::Open(const std::string& id, std::int64_t now, bool asksPasswords) {
  auto stream = std::make_shared<Stream>();
  stream->id = id;
  streams[id] = stream;
  Send(*stream, "open", nlohmann::json{{"stream", stream->id}, {"time", now}, {"asksPasswords", asksPasswords}}.dump());
  return stream;
}

Streams::Stream* Streams::Find(const std::string& id) {
  const auto found = streams.find(id);
  return found == streams.end() ? nullptr : found->second.get();
}

void Streams::Close(const std::string& id) {
  const auto stream = streams.find(id);
  if (stream == streams.end()) return;
  while (!stream->second->listeners.empty()) Forget(*stream->second, stream->second->listeners.begin()->first);
  CutOff(*stream->second);
  streams.erase(stream);
}

void Streams::CutOffAll() {
  for (const auto& [id, stream] : streams) CutOff(*stream);
}

void Streams::Listen(Stream& stream, const Wishes& wishes) {
  Round round;
  for (const auto& [name, wish] : wishes) {
    Forget(stream, name);
    if (name.size() > Limits::name || stream.listeners.size() >= Limits::registered)
      throw Refusal{413, "nobody listens to so much"};
    const auto& [path, query] = wish;
    listening[path].emplace(stream.id, name);
    stream.listeners[name] = {path, query, {}};
    Tell(stream, name, round);
  }
}

void Streams::Forget(Stream& stream, const std::string& name) {
  const auto listener = stream.listeners.find(name);
  if (listener == stream.listeners.end()) return;
  const auto place = listening.find(listener->second.path);
  place->second.erase({stream.id, name});
  if (place->second.empty()) listening.erase(place);
  stream.listeners.erase(listener);
}

// Listeners at the node, below it and above it.
Streams::Names Streams::Listening(const std::string& path) const {
  Names names;
  const auto add = [&names](const Names& more) { names.insert(more.begin(), more.end()); };
  for (std::size_t depth = 0; depth <= TreePath::Split(path).size(); ++depth)
    if (const auto found = listening.find(TreePath::First(path, depth)); found != listening.end()) add(found->second);
  for (auto below = listening.lower_bound(path + "/"); below != listening.end() && below->first < path + "0"; ++below)
    add(below->second);
  return names;
}

// A listener whose value can't be told keeps what it has: nobody else's request may suffer for it.
void Streams::Changed(const std::set<std::string>& paths) {
  Names names;
  for (const std::string& path : paths) names.merge(Listening(path));
  Round round;
  for (const auto& [id, name] : names) try {
      Tell(*streams[id], name, round);
    } catch (const Refusal& refusal) {
      if (refusal.status == 503) CutOff(*streams[id]);  // the store is away: later the game begins anew
      Log::Warning("[Streams] " + refusal.reason);
    } catch (const std::exception& fault) {
      Log::Error("[Streams] " + std::string(fault.what()));
    }
}

void Streams::Tell(Stream& stream, const std::string& name, Round& round) const {
  if (stream.isCutOff) return;
  Stream::Listener& listener = stream.listeners[name];
  std::string& text = round.texts[listener.path + " " + listener.query.Text()];
  if (text.empty()) {
    const auto take = [&](const auto& node) {
      round.costs[stream.id] += CountValues(node);
      text = node.dump();
    };
    listener.query.IsEmpty() ? take(tree.Read(listener.path)) : take(tree.Read(listener.path, listener.query));
    if (round.costs[stream.id] > Limits::read) return CutOff(stream);
  }
  const std::size_t hash = std::hash<std::string>()(text);
  if (std::exchange(listener.last, hash) == hash) return;
  Send(stream, "value", "{\"listener\":" + nlohmann::json(name).dump() + ",\"value\":" + text + "}");
}

void Streams::Send(Stream& stream, const char* event, const std::string& json) {
  stream.waiting += std::string("event: ") + event + "\ndata: " + json + "\n\n";
  ++stream.events;
  if (stream.waiting.size() > Limits::unread) return CutOff(stream);
  if (stream.wake) stream.wake();
}

void Streams::CutOff(Stream& stream) {
  stream.isCutOff = true;
  stream.waiting.clear();
  if (stream.wake) stream.wake();
}
