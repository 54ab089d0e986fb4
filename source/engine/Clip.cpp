/*
 * Reads clips from text files, keeps them by file and works out the value of a track at a given
 * time. Parse goes line by line: a name in brackets begins a clip, and the lines after it add to
 * that one. The small readers take their part off the front of the text and throw on what they
 * can't read. Parse adds file and line to the error and Find logs it, so one bad line leaves the
 * whole file without clips.
 */
#include "engine/Clip.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/Resources.h"

using types::Trim;

namespace {

// What stands before the separator; the text goes on after it.
std::string_view Take(std::string_view& text, char separator) {
  // From "0 1, 0.3 1.2" and a comma it returns "0 1" and leaves " 0.3 1.2". Without a separator
  // the whole text is the part and nothing is left, which ends the callers' loops.
  const std::size_t end = text.find(separator);
  const std::string_view part = text.substr(0, end);
  text = end == std::string_view::npos ? std::string_view() : text.substr(end + 1);
  return Trim(part);
}

[[noreturn]] void Refuse(std::string_view what, std::string_view text) {
  throw std::runtime_error(std::string(what) + " \"" + std::string(text) + "\"");
}

template <class T>
T Read(std::string_view text, const char* what) {
  T value{};
  // The cast is unchecked: T has to be a type that a ScalarType describes.
  if (!static_cast<const ScalarType&>(TypeOf<T>()).Read(&value, text)) Refuse(what, text);
  return value;
}

// "0.3 12 OutBack"
Clip::Key ReadKey(std::string_view text) {
  Clip::Key key{Read<float>(Take(text, ' '), "no time:"), 0};
  text = Trim(text);
  key.value = Read<float>(Take(text, ' '), "no value:");
  text = Trim(text);
  if (!text.empty()) key.ease = Read<Ease>(text, "no ease:");
  return key;
}

// "Icon.scale: 0 1, 0.3 1.2 OutBack"
Clip::Track ReadTrack(std::string_view name, std::string_view keys) {
  Clip::Track track;
  // The last dot counts, so the path may hold dots itself. A bare "scale" has no path and moves
  // the object itself.
  const std::size_t dot = name.rfind('.');
  if (dot != std::string_view::npos) track.path = name.substr(0, dot);
  track.property = Read<Clip::Property>(dot == std::string_view::npos ? name : name.substr(dot + 1), "no property:");
  while (!keys.empty()) track.keys.push_back(ReadKey(Take(keys, ',')));
  // Track::At and SetLength rely on at least one key.
  if (track.keys.empty()) Refuse("no keys for", name);
  return track;
}

void ReadCalls(std::string_view text, Clip& clip) {
  while (!text.empty()) {
    // Commas split the calls before anything else is read, so an operation's arguments can't hold
    // one.
    std::string_view call = Take(text, ',');
    const float time = Read<float>(Take(call, ' '), "no time:");
    clip.calls.push_back({time, std::string(Trim(call))});
  }
}

void ReadLine(std::string_view line, Clip& clip) {
  if (line == "loop") {
    clip.loops = true;
    return;
  }
  std::string_view rest = line;
  const std::string_view name = Take(rest, ':');
  rest = Trim(rest);
  // A line without a colon ends up here too, as nothing is left after its name.
  if (rest.empty()) Refuse("can't read", line);
  if (name == "length")
    clip.length = Read<float>(rest, "no length:");
  else if (name == "call")
    ReadCalls(rest, clip);
  else
    clip.tracks.push_back(ReadTrack(name, rest));
}

// A clip without a length ends with its last key or call.
void SetLength(Clip& clip) {
  if (clip.length > 0) return;
  // Takes the last key for the latest, so keys have to be written in order of time. With last keys
  // at 0.3 and a call at 0.5 the clip lasts 0.5.
  for (const Clip::Track& track : clip.tracks) clip.length = std::max(clip.length, track.keys.back().time);
  for (const Clip::Call& call : clip.calls) clip.length = std::max(clip.length, call.time);
}

}  // namespace

std::vector<Clip> Clip::Parse(std::string_view file, std::string_view text) {
  std::vector<Clip> clips;
  for (int number = 1; !text.empty(); ++number) try {
      const std::string_view line = Take(text, '\n');
      if (line.empty() || line.front() == '#') continue;
      if (line.front() == '[')
        clips.push_back({std::string(file) + "/" + std::string(line.substr(1, line.find(']') - 1))});
      else if (clips.empty())
        Refuse("no clip begun before", line);
      else
        ReadLine(line, clips.back());
    } catch (const std::exception& error) {
      throw std::runtime_error("clips/" + std::string(file) + " line " + std::to_string(number) + ": " + error.what());
    }
  // Waits for the end of the text, since later lines may still add keys or calls.
  for (Clip& clip : clips) SetLength(clip);
  return clips;
}

const Clip* Clip::Find(std::string_view name) {
  // Read once and kept as long as the program lives.
  static std::map<std::string, std::vector<Clip>, std::less<>> files;
  const std::string file(name.substr(0, name.rfind('/')));
  auto found = files.find(file);
  if (found == files.end()) {
    // The entry stands before the file is read: a missing or faulty file stays known as empty and
    // is not tried again. Lists don't change after this, so the pointers handed out stay good.
    found = files.try_emplace(file).first;
    try {
      if (const auto text = Resources::Text("clips/" + file)) found->second = Parse(file, *text);
    } catch (const std::exception& error) {
      Log::Error(std::string("[Clip] ") + error.what());
    }
  }
  for (const Clip& clip : found->second)
    if (clip.name == name) return &clip;
  return nullptr;
}

float Clip::Track::At(float time) const {
  // The first key later than the time. Before the first key and after the last, the nearest value
  // holds. In between, with keys 0 1 and 0.3 1.2 and a linear ease, time 0.15 is halfway and gives
  // 1.1. As the next key is truly later, the division below can't be by zero.
  const auto next = std::find_if(keys.begin(), keys.end(), [time](const Key& key) { return key.time > time; });
  if (next == keys.begin()) return next->value;
  const Key& last = *std::prev(next);
  if (next == keys.end()) return last.value;
  // On or off has no halfway: the earlier key holds until the next is reached.
  if (property == Property::active) return last.value;
  return Lerp(last.value, next->value, Eased(next->ease, (time - last.time) / (next->time - last.time)));
}
