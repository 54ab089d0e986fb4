#pragma once

#include <memory>
#include <string>

#include "engine/Xml.h"

struct LevelDesign;
struct StoredBundle;

// The levels that an event brings along: a file in a package of the content server, one after the other.
class EventLevels {
 public:
  // Reads the file out of the newest package, once that is there. Nothing changes when it can't be had: whoever asks
  // again later may have more luck.
  void Fetch(const std::string& bundle, const std::string& file, const StoredBundle& keys);
  // The text of such a file.
  void Read(const std::string& text);

  int Count() const;
  bool AreReady() const { return Count() > 0; }
  // Throws when there is no such level or it can't be read, and says why.
  std::shared_ptr<LevelDesign> Design(int index) const;

 private:
  // What arrives late still finds its place, also when the event has moved.
  struct Content {
    XmlDocument document{"leveling"};
    bool isFetching = false;
  };
  static void Take(Content& content, const std::string& text);
  std::shared_ptr<Content> content = std::make_shared<Content>();
};
