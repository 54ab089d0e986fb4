#pragma once

#include <string>

#include "cloud/Work.h"

// What the cloud writes only when somebody first reads a branch of the tree, so that a cloud whose players never
// come there stays without it. One object for each:
//   const OnFirstRead teams("team", [](const Work& work) { ... });
class OnFirstRead {
 public:
  using Run = void (*)(const Work&);
  OnFirstRead(const char* branch, Run run);

  // For the cloud: what is still to be done before that path is read; none for most.
  static const OnFirstRead* Find(const Tree& tree, const std::string& path);
  void Do(const Work& work) const;

 private:
  const std::string branch;
  const Run run;
};
