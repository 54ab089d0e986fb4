/*
 * Answers the function "Claim", which takes a mark in the tree, lets the mark's kind find the data
 * for the game, and writes the game's values along with it. Claim objects enter their kinds in one
 * map, which Find searches by the form of the mark. An id that has an answer already gets it
 * before the mark is looked at, so asking again doesn't fail on a mark that the same claim took.
 */
#include "cloud/Claim.h"

#include <map>

#include "cloud/EachDay.h"
#include "cloud/Forget.h"
#include "cloud/FunctionResult.h"
#include "cloud/Refusal.h"
#include "cloud/TreePath.h"

namespace {

struct ClaimKind {
  Claim::Mark mark;
  Claim::Run run;
};
// By the form of their marks.
std::map<std::string, ClaimKind>& AllClaims() {
  // Made at the first use, since Claim objects of other files may be constructed before anything
  // in this one.
  static std::map<std::string, ClaimKind> all;
  return all;
}

const ClaimKind& Find(const std::string& mark, const std::string& player, std::vector<std::string>& names) {
  for (const auto& [marks, kind] : AllClaims())
    if (TreePath::Fits(mark, marks, player, &names)) return kind;
  throw Refusal{404, "there is nothing to claim"};
}

nlohmann::json Take(const Function::Call& call, const std::string& mark) {
  std::vector<std::string> names;
  const ClaimKind& kind = Find(mark, call.caller, names);
  const nlohmann::json node = call.tree.Read(mark);
  // A taken mark is gone with one kind and true with the other; any other value of the second kind
  // can still be taken.
  if (kind.mark == Claim::Removes ? node.is_null() : node == true) throw Refusal{409, "this was taken already"};
  const nlohmann::json data = kind.run ? kind.run({call, call.caller, mark, names}) : nlohmann::json();
  call.Write({{mark, kind.mark == Claim::Removes ? nlohmann::json() : nlohmann::json(true)}});
  return data;
}

// Answers are kept by half years: each goes as a whole, with the next but one.
constexpr std::int64_t halfAYear = 183 * std::int64_t{86'400'000};
std::string AnswersOf(std::int64_t time) { return "claimed/" + std::to_string(time / halfAYear); }

const EachDay forgetAnswers("claims", [](const EachDay::Call& call) {
  // In half year 110 those up to 108 go. 109 and 110 stay: the two that a claim searches.
  for (const std::string& half : call.tree.Names("claimed"))
    if (std::stoll(half) < call.now / halfAYear - 1) {
      Forget::Old(call, "claimed/" + half);
      Forget::Old(call, "claims");  // where older clouds kept them
    }
});

const Function claim("Claim", [](const Function::Call& call) -> Function::Result {
  const std::string id = call.Text("id"), mark = TreePath::Clean(call.Text("mark"));
  if (id.empty() || id.size() > 64 || id.find('/') != id.npos) throw Refusal{400, "a claim needs a plain id"};
  const std::string place = TreePath::Clean("/" + call.caller + "/" + id);
  for (const std::string& answers : {AnswersOf(call.now), AnswersOf(call.now - halfAYear), std::string("claims")}) {
    const nlohmann::json known = call.tree.Read(TreePath::Join(answers, place));
    if (known.is_null()) continue;
    // Without this, a game that used an id twice would get the data of another prize.
    if (known["mark"] != mark) throw Refusal{409, "this id belongs to another claim"};
    return {.data = nlohmann::json::parse(known["data"].get_ref<const std::string&>())};
  }
  const nlohmann::json data = Take(call, mark);
  if (const auto values = call.arguments.find("values"); values != call.arguments.end()) {
    if (!values->is_object()) throw Refusal{400, "the values of a claim are an object by path"};
    Tree::Values cleaned;
    for (const auto& [path, value] : values->items()) cleaned[TreePath::Clean(path)] = value;
    call.WriteFor(call.caller, cleaned);
  }
  // As a text: the tree keeps no nulls.
  call.Write({{TreePath::Join(AnswersOf(call.now), place), {{"mark", mark}, {"data", data.dump()}}}});
  return {.data = data};
});

}  // namespace

Claim::Claim(const char* marks, Mark mark, Run run) { AllClaims()[marks] = {mark, run}; }
