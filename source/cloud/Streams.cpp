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
  for (const auto& [name, wish] : wishes) {
    Forget(stream, name);
    if (name.size() > Limits::name || stream.listeners.size() >= Limits::registered)
      throw Refusal{413, "nobody listens to so much"};
    const auto& [path, query] = wish;
    listening[path].emplace(stream.id, name);
    stream.listeners[name] = {.path = path, .query = query, .isDue = true};
  }
  ForgetTexts();
  TellNow(stream);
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

void Streams::Changed(const std::set<std::string>& paths) {
  ForgetTexts();
  Names names;
  for (const std::string& path : paths) names.merge(Listening(path));
  for (const auto& [id, name] : names)
    if (!std::exchange(streams[id]->listeners[name].isDue, true))
      news.Add(id, {}, [this, id, name](std::size_t effort) { return TellLater(id, name, effort); });
}

bool Streams::TellLater(const std::string& id, const std::string& name, std::size_t effort) {
  Stream* stream = Find(id);
  if (!stream || !stream->listeners.contains(name) || !stream->listeners[name].isDue) return true;
  const Tree::Limit limit(tree, effort);
  if (Tell(*stream, name)) return true;
  if (effort < Limits::request) return false;
  stream->listeners[name].isDue = false;
  return true;
}

// More than that would hold up everybody.
void Streams::TellNow(Stream& stream) {
  const Tree::Limit limit(tree, Limits::read);
  for (const auto& [name, listener] : stream.listeners)
    if (listener.isDue && !Tell(stream, name)) return CutOff(stream);
}

// False when it costs more than is allowed. A listener whose value can't be told keeps what it has.
bool Streams::Tell(Stream& stream, const std::string& name) {
  if (stream.isCutOff) return true;
  Stream::Listener& listener = stream.listeners[name];
  try {
    const std::string& text = TextFor(listener);
    const std::size_t hash = std::hash<std::string>()(text);
    if (std::exchange(listener.last, hash) != hash)
      Send(stream, "value", "{\"listener\":" + nlohmann::json(name).dump() + ",\"value\":" + text + "}");
  } catch (const Refusal& refusal) {
    if (refusal.status == 413) return false;
    if (refusal.status == 503) CutOff(stream);  // the store is away: later the game begins anew
    Log::Warning("[Streams] " + refusal.reason);
  } catch (const std::exception& fault) {
    Log::Error("[Streams] " + std::string(fault.what()));
  }
  listener.isDue = false;
  return true;
}

const std::string& Streams::TextFor(const Stream::Listener& listener) {
  constexpr std::size_t mostBytes = 16 << 20;
  const std::string key = listener.path + " " + listener.query.Text();
  if (const auto known = texts.find(key); known != texts.end()) return known->second;
  std::string text = listener.query.IsEmpty() ? tree.Read(listener.path).dump()
                                              : tree.Read(listener.path, listener.query).dump();
  if ((textBytes += text.size()) > mostBytes) ForgetTexts();
  return texts[key] = std::move(text);
}

void Streams::ForgetTexts() {
  texts.clear();
  textBytes = 0;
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
