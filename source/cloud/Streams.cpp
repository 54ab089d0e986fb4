/*
 * Tells open streams, as server-sent events, when a value they listen to has changed. Changed only
 * numbers the changed paths; TellSome later finds the listeners there, Note and Plan queue them in
 * news, and Tell and SendNews put the text into the stream's waiting buffer. A listener is behind
 * when its known is lower than a change's newest. The set listening repeats the listeners of all
 * streams in order of path, so Listen and Forget must change both together. Costly work is split
 * by effort and time, so that one busy place doesn't hold up the rest.
 */
#include "cloud/Streams.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Limits.h"
#include "cloud/Refusal.h"
#include "cloud/Rights.h"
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

void Streams::Listen(Stream& stream, const std::string& player, const Wishes& wishes) {
  if (!wishes.empty()) stream.player = player;
  for (const auto& [name, wish] : wishes) {
    // The old listener of that name goes before the limits are checked, so replacing one needs no
    // spare place.
    Forget(stream, name);
    if (name.size() > Limits::name || stream.listeners.size() >= Limits::registered)
      throw Refusal{413, "nobody listens to so much"};
    const auto& [path, query] = wish;
    const std::size_t bytes = name.size() + path.size() + query.Text().size();
    if (stream.listeningBytes + bytes > Limits::listening) throw Refusal{413, "nobody listens to so much"};
    stream.listeningBytes += bytes;
    listening.insert({path, stream.id, name});
    stream.listeners[name] = {path, query};
    Note(stream, name);
  }
  ForgetTexts();
}

void Streams::Forget(Stream& stream, const std::string& name) {
  const auto listener = stream.listeners.find(name);
  if (listener == stream.listeners.end()) return;
  const auto& [path, query, last, known, isDue, restsUntil] = listener->second;
  stream.listeningBytes -= name.size() + path.size() + query.Text().size();
  listening.erase({path, stream.id, name});
  // Comes last, because Close passes this entry's own key as name, which ends with it.
  stream.listeners.erase(listener);
}

void Streams::Changed(const std::set<std::string>& paths) {
  ForgetTexts();
  // A path that changes again before it is looked up keeps one entry with a higher number.
  for (const std::string& path : paths) changes[path].newest = ++changeCount;
}

// Since it was told, at its node, above it or below it; as far as that isn't looked up yet.
bool Streams::HasChanged(const Stream::Listener& listener) const {
  const std::string& path = listener.path;
  const auto isNew = [&](const auto& change) { return change.second.newest > listener.known; };
  for (std::size_t depth = 0; depth <= TreePath::Split(path).size(); ++depth)
    if (const auto found = changes.find(TreePath::First(path, depth)); found != changes.end() && isNew(*found))
      return true;
  // Among many there will be one, and if not, what is told again is noticed.
  constexpr std::size_t many = 20;
  std::size_t count = 0;
  return std::any_of(changes.lower_bound(path + "/"), changes.lower_bound(path + "0"),  // '0' follows '/'
                     [&](const auto& change) { return ++count > many || isNew(change); });
}

// Each change by turns: who listens to a busy place doesn't wait for all who listen to another one.
void Streams::TellSome(std::chrono::milliseconds time) {
  for (; !resting.empty() && resting.begin()->first <= Clock::now(); resting.erase(resting.begin()))
    if (const auto& [id, name] = resting.begin()->second; Stream* stream = Find(id)) Plan(*stream, name);
  for (const auto end = Clock::now() + time / 2; !changes.empty() && Clock::now() < end;) {
    // Goes on behind the path of the last turn and wraps to the first, as an unfinished change
    // stays in the map.
    auto next = changes.upper_bound(lastLookedUp);
    if (next == changes.end()) next = changes.begin();
    lastLookedUp = next->first;
    if (LookUpSome(next->first, next->second)) changes.erase(next);
  }
  news.DoSome(time);
}

// Listeners below the node, then those at it, and at each node above it. True when that was all.
bool Streams::LookUpSome(const std::string& path, Change& change) {
  constexpr std::size_t atOnce = 100;
  const std::size_t depth = TreePath::Split(path).size();
  if (!change.begun) change.begun = change.newest;
  std::size_t count = 0;
  // For "a/b" part 0 is all from "a/b/" up to "a/b0", part 1 "a/b" itself, part 2 "a" and part 3
  // the root.
  for (; change.part <= depth + 1; ++change.part, change.last = {}) {
    const std::string node = change.part ? TreePath::First(path, depth + 1 - change.part) : path;
    const Place first{change.part ? node : node + "/"}, behind{node + (change.part ? '\x01' : '0')};
    auto place = listening.upper_bound(std::max(first, change.last));
    for (; place != listening.end() && *place < behind; ++place) {
      if (++count > atOnce) return false;
      const auto& [at, id, name] = change.last = *place;
      // Close has to take a stream's places out of listening first: for a missing id this would
      // follow a null pointer.
      Stream& stream = *streams[id];
      if (stream.listeners[name].known < change.newest) Note(stream, name);
    }
  }
  change.part = 0;
  // A change that came during the round makes these differ: the entry stays, and the next call
  // starts a new round at part 0.
  return std::exchange(change.begun, 0) == change.newest;
}

int Streams::UntilNews() const {
  if (resting.empty()) return -1;
  // Rounded up, so that nobody wakes a moment too early: 0.3 ms left gives 1. A time already past
  // gives 0.
  const auto left = std::chrono::ceil<std::chrono::milliseconds>(resting.begin()->first - Clock::now());
  return static_cast<int>(std::max<std::int64_t>(left.count(), 0));
}

void Streams::Note(Stream& stream, const std::string& name) {
  // A listener that is due is already queued or resting, so several changes lead to one telling.
  if (!std::exchange(stream.listeners[name].isDue, true)) Plan(stream, name);
}

void Streams::Plan(const Stream& stream, const std::string& name) {
  // Finds stream and listener anew by id and name, since either may be gone when the turn comes;
  // true means done.
  news.Add(stream.id, stream.address, [this, id = stream.id, name](std::size_t effort) {
    Stream* listening = Find(id);
    if (!listening || !listening->listeners.contains(name)) return true;
    const Stream::Listener& listener = listening->listeners[name];
    // It stays due while it rests, so changes in the pause queue nothing more, and the value is
    // read afterwards.
    if (listener.isDue && listener.restsUntil > Clock::now()) {
      resting.emplace(listener.restsUntil, std::pair(id, name));
      return true;
    }
    const Tree::Limit limit(tree, effort);
    if (Tell(*listening, name)) return true;
    // Too much even at the full allowance: it counts as told, so another try ends at once, and the
    // old value stays until the next change.
    if (effort == Limits::request) SetKnown(listening->listeners[name]);
    return false;
  });
}

// What is too much for that is told with the others' news.
void Streams::TellNow(Stream& stream) {
  constexpr std::size_t little = 5000;  // in values: all others wait meanwhile
  const Tree::Limit limit(tree, little);
  for (const auto& [name, listener] : stream.listeners) {
    // Queued before it is tried, so one that costs too much here is still told later.
    if (HasChanged(listener)) Note(stream, name);
    if (!Tell(stream, name)) return;
  }
}

// False when it costs more than is allowed. A listener whose value can't be told keeps what it has.
bool Streams::Tell(Stream& stream, const std::string& name) {
  Stream::Listener& listener = stream.listeners[name];
  if (stream.isCutOff || !listener.isDue) return true;
  try {
    // Without the right to hear, nothing is sent, yet it counts as known and is looked at again
    // only after another change.
    if (Rights::Hears(stream.player, tree, listener.path)) SendNews(stream, name);
  } catch (const Refusal& refusal) {
    if (refusal.status == 413) return false;
    if (refusal.status == 503) CutOff(stream);  // the store is away: later the game begins anew
    Log::Warning("[Streams] " + refusal.reason);
  } catch (const std::exception& fault) {
    Log::Error("[Streams] " + std::string(fault.what()));
  }
  SetKnown(listener);
  return true;
}

void Streams::SendNews(Stream& stream, const std::string& name) {
  Stream::Listener& listener = stream.listeners[name];
  const std::string& text = TextFor(listener);
  const std::size_t hash = std::hash<std::string>()(text);
  if (std::exchange(listener.last, hash) == hash) return;
  Send(stream, "value", "{\"listener\":" + nlohmann::json(name).dump() + ",\"value\":" + text + "}");
  constexpr std::size_t aMillisecond = 50, longest = 2000;  // bytes, and milliseconds
  // A text of 10,000 bytes makes a pause of 200 ms, and from 100,000 bytes on it is 2 seconds.
  const std::chrono::milliseconds pause(std::min(text.size() / aMillisecond, longest));
  if (hasPauses) listener.restsUntil = Clock::now() + pause;
}

void Streams::SetKnown(Stream::Listener& listener) const {
  listener.isDue = false;
  listener.known = changeCount;
}

// The reference points into the cache, so it ends with the next ForgetTexts. Listeners with equal
// path and query share one text.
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
  // The blank line ends an event, so json must hold no raw line break; dump() without an indent
  // writes none.
  stream.waiting += std::string("event: ") + event + "\ndata: " + json + "\n\n";
  bytesTold += json.size();
  ++stream.events;
  if (stream.waiting.size() > Limits::unread) return CutOff(stream);
  if (stream.wake) stream.wake();
}

void Streams::CutOff(Stream& stream) {
  // The stream stays in the map until Close, so callers may go on using their reference.
  stream.isCutOff = true;
  stream.waiting.clear();
  if (stream.wake) stream.wake();
}
