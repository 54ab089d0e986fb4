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
    stream.listeners[name] = {path, query};
    Note(stream, name);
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
  for (const auto& [id, name] : names) Note(*streams[id], name);
}

void Streams::Note(Stream& stream, const std::string& name) {
  if (std::exchange(stream.listeners[name].isDue, true)) return;
  news.Add(stream.id, {}, [this, id = stream.id, name](std::size_t effort) {
    Stream* listening = Find(id);
    if (!listening || !listening->listeners.contains(name)) return true;
    const Tree::Limit limit(tree, effort);
    if (Tell(*listening, name)) return true;
    if (effort == Limits::request) listening->listeners[name].isDue = false;
    return false;
  });
}

// What is too much for that is told with the others' news.
void Streams::TellNow(Stream& stream) {
  const Tree::Limit limit(tree, Limits::read);
  for (const auto& [name, listener] : stream.listeners)
    if (!Tell(stream, name)) return;
}

// False when it costs more than is allowed. A listener whose value can't be told keeps what it has.
bool Streams::Tell(Stream& stream, const std::string& name) {
  Stream::Listener& listener = stream.listeners[name];
  if (stream.isCutOff || !listener.isDue) return true;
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
  std::string text =
      listener.query.IsEmpty() ? tree.Read(listener.path).dump() : tree.Read(listener.path, listener.query).dump();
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
