#include "cloud/Rights.h"

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <set>

#include "cloud/Refusal.h"
#include "cloud/TreePath.h"

namespace {

using Segments = std::vector<std::string_view>;

enum class Writers {
  Nobody,   // but the cloud itself
  Named,    // below a node with the writer's id
  Anybody,  // who is signed in
};

// Shared branches that players read. What features do for others than the caller goes by functions.
struct Branch {
  const char* path;
  Writers writers;
};
constexpr std::array branches{
    Branch{"content", Writers::Nobody},    Branch{"config", Writers::Nobody},
    Branch{"trackLevel", Writers::Nobody}, Branch{"localization", Writers::Nobody},
    Branch{"tournament", Writers::Named},  Branch{"team", Writers::Named},
    Branch{"freeDecor", Writers::Named},   Branch{"dreamVazaFeed", Writers::Named},
    Branch{"__WARNING__", Writers::Named},
};

const Branch* FindBranch(const Segments& path) {
  const auto found = std::find_if(branches.begin(), branches.end(),
                                  [&](const Branch& branch) { return !path.empty() && path[0] == branch.path; });
  return found == branches.end() ? nullptr : &*found;
}

bool IsPlayer(const Segments& path) { return path.size() > 1 && path[0] == "users"; }

bool StartsWith(const Segments& path, std::initializer_list<std::string_view> below) {
  return path.size() >= 2 + below.size() && std::equal(below.begin(), below.end(), path.begin() + 2);
}

bool MayWrite(const std::string& caller, const Segments& path) {
  if (IsPlayer(path)) return path[1] == caller || (path.size() == 4 && StartsWith(path, {"social", "a"}));
  const Branch* branch = FindBranch(path);
  if (!branch || branch->writers == Writers::Nobody) return false;
  return branch->writers == Writers::Anybody || std::find(path.begin() + 1, path.end(), caller) != path.end();
}

// "users/ID/social/g/MAIL" of a mail to another player; empty for all else.
std::string MailOf(const std::string& caller, const Segments& path) {
  if (!IsPlayer(path) || path[1] == caller || path.size() < 5 || !StartsWith(path, {"social", "g"})) return {};
  std::string mail;
  for (int i = 0; i < 5; ++i) mail = TreePath::Join(mail, path[i]);
  return mail;
}

void CheckCaller(const std::string& caller) {
  if (caller.empty()) throw Refusal{401, "nobody is signed in"};
}

}  // namespace

void Rights::CheckRead(const std::string& caller, const std::string& path) {
  CheckCaller(caller);
  const Segments segments = TreePath::Split(path);
  const bool isFree =
      IsPlayer(segments) ? segments[1] == caller || StartsWith(segments, {"public"}) : FindBranch(segments) != nullptr;
  if (!isFree) throw Refusal{403, "this is not yours to read"};
}

void Rights::CheckedWrite(const std::string& caller, Tree& tree, const Tree::Values& values, std::int64_t now) {
  CheckCaller(caller);
  std::set<std::string> mails;
  for (const auto& [path, value] : values) {
    const Segments segments = TreePath::Split(path);
    if (const std::string mail = MailOf(caller, segments); !mail.empty())
      mails.insert(mail);
    else if (!MayWrite(caller, segments))
      throw Refusal{403, "this is not yours to write"};
  }
  for (const std::string& mail : mails)
    if (tree.Has(mail)) throw Refusal{403, "a mail can't be changed once it was sent"};
  tree.Write(values, now);
  for (const std::string& mail : mails)
    if (tree.Read(mail + "/a") != caller) throw Refusal{403, "a mail has to name its sender"};
}
