#include "cloud/Streams.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/TreePath.h"
#include "engine/Vault.h"

std::shared_ptr<Streams::Stream> Streams::Open(std::int64_t now) {
  auto stream = std::make_shared<Stream>();
  stream->id = Vault::RandomId();
  streams[stream->id] = stream;
  Send(*stream, "open", nlohmann::json{{"stream", stream->id}, {"time", now}}.dump());
  return stream;
}

Streams::Stream* Streams::Find(const std::string& id) {
  const auto found = streams.find(id);
  return found == streams.end() ? nullptr : found->second.get();
}

void Streams::Close(const std::string& id) { streams.erase(id); }

void Streams::Listen(Stream& stream, const std::string& name, std::string path, Query query) {
  Stream::Listener& listener = stream.listeners[name];
  listener = {std::move(path), std::move(query), {}};
  Tell(stream, name, listener);
}

void Streams::Changed(const Tree::Values& values) {
  for (const auto& [id, stream] : streams)
    for (auto& [name, listener] : stream->listeners)
      if (std::any_of(values.begin(), values.end(), [&listener = listener](const auto& value) {
            return TreePath::IsWithin(value.first, listener.path) || TreePath::IsWithin(listener.path, value.first);
          }))
        Tell(*stream, name, listener);
}

void Streams::Tell(Stream& stream, const std::string& name, Stream::Listener& listener) const {
  const nlohmann::json node = tree.Read(listener.path);
  std::string value = listener.query.IsEmpty() ? node.dump() : listener.query.Choose(node).dump();
  if (value == listener.last) return;
  Send(stream, "value", "{\"listener\":" + nlohmann::json(name).dump() + ",\"value\":" + value + "}");
  listener.last = std::move(value);
}

void Streams::Send(Stream& stream, const char* event, const std::string& json) {
  stream.waiting += std::string("event: ") + event + "\ndata: " + json + "\n\n";
  ++stream.events;
  if (stream.wake) stream.wake();
}
