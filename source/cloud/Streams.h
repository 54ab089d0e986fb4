#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "cloud/Query.h"
#include "cloud/Tree.h"

// The open ends of games that listen: one for each game, with all that it wants to hear of.
class Streams {
 public:
  struct Stream {
    std::string id;
    std::string owner;           // who was signed in at the last registration
    std::string waiting;         // text that still has to go out
    int events = 0;              // sent so far
    int turn = 0;                // of the last write
    std::function<void()> wake;  // called when there is text again
    struct Listener {
      std::string path;
      Query query;
      std::string last;  // what was told last
    };
    std::map<std::string, Listener> listeners;  // by the name that the game gave
    Tree::Values atEnd;                         // written when the game has gone
  };

  explicit Streams(const Tree& tree) : tree(tree) {}

  std::shared_ptr<Stream> Open(std::int64_t now);
  // None when there is no such stream. Its id is known to its game only.
  Stream* Find(const std::string& id);
  void Close(const std::string& id);
  bool IsEmpty() const { return streams.empty(); }

  // Tells the present value at once, and each new one.
  void Listen(Stream& stream, const std::string& name, std::string path, Query query);
  // Something was written: tells all who listen there.
  void Changed(const Tree::Values& values);

 private:
  void Tell(Stream& stream, const std::string& name, Stream::Listener& listener) const;
  static void Send(Stream& stream, const char* event, const std::string& json);

  const Tree& tree;
  std::map<std::string, std::shared_ptr<Stream>> streams;
};
