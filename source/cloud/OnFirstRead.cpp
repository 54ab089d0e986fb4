/*
 * Each object enters itself in a register, and a mark under "read/" in the tree tells that its
 * branch has had its turn. Find gives the object for a branch without a mark; Do sets the mark and
 * then runs the object's work.
 */
#include "cloud/OnFirstRead.h"

#include <nlohmann/json.hpp>
#include <vector>

#include "cloud/TreePath.h"

namespace {

// Made at its first use, as objects of other files may enter themselves before this file's own
// statics are built.
std::vector<const OnFirstRead*>& AllOnFirstRead() {
  static std::vector<const OnFirstRead*> all;
  return all;
}

std::string Mark(const std::string& branch) { return "read/" + branch; }

}  // namespace

OnFirstRead::OnFirstRead(const char* branch, Run run) : branch(branch), run(run) { AllOnFirstRead().push_back(this); }

const OnFirstRead* OnFirstRead::Find(const Tree& tree, const std::string& path) {
  for (const OnFirstRead* each : AllOnFirstRead())
    if (TreePath::IsWithin(path, each->branch) && !tree.Has(Mark(each->branch))) return each;
  return nullptr;
}

void OnFirstRead::Do(const Work& work) const {
  if (work.tree.Has(Mark(branch))) return;  // another cloud was first
  work.Write({{Mark(branch), true}});
  run(work);
}
