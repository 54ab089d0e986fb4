/*
 * Rates a design by how many different pieces the player has placed, how well they match in style
 * and color, and some luck. The pieces come from the player's own record, but their attributes
 * from the furniture table. Stars puts the parts together and has to deal with an empty room
 * before it asks for any share.
 */
#include "cloud/functions/Judges.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>
#include <vector>

#include "cloud/Form.h"
#include "cloud/Tree.h"

namespace {

std::vector<nlohmann::json> PlacedPieces(const Tree& tree, const std::string& player) {
  std::map<std::string, nlohmann::json> pieces;  // copies count once
  for (const nlohmann::json& piece : tree.Read("users/" + player + "/private/db")) {
    if (Form::Number(piece, "freeDecorRoom") < 1 || !piece.contains("hasPlaced") || piece["hasPlaced"] != true)
      continue;
    const std::string id =
        std::to_string(Form::Number(piece, "categoryIdx")) + "-" + std::to_string(Form::Number(piece, "variantIdx"));
    // The key is category and variant, so filling a room with copies of one piece earns nothing
    // more.
    pieces[id] = tree.Read("furniture/" + id);
  }
  std::vector<nlohmann::json> found;
  // A piece without a row in the table is dropped, and doesn't help to fill the room either.
  for (const auto& [id, row] : pieces)
    if (row.is_object()) found.push_back(row);
  return found;
}

std::vector<std::string> Split(const std::string& text) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, ',');) parts.push_back(part);
  return parts;
}

// As in "color:blue,white".
std::vector<std::string> ValuesOf(const nlohmann::json& piece, const std::string& attribute) {
  // The colon keeps an attribute from matching a longer one that begins alike. The first match
  // wins.
  for (const nlohmann::json& text : piece["_Attribute"])
    if (text.get_ref<const std::string&>().starts_with(attribute + ":"))
      return Split(text.get<std::string>().substr(attribute.size() + 1));
  return {};
}

// How many of the pieces share one of the most frequent values of an attribute.
double Share(const std::vector<nlohmann::json>& pieces, const char* attribute, std::size_t values) {
  std::map<std::string, int> counts;
  for (const nlohmann::json& piece : pieces)
    for (const std::string& value : ValuesOf(piece, attribute)) ++counts[value];
  std::vector<std::pair<int, std::string>> order;
  // Negative counts sort the most frequent value first; equal ones go by name, so the same pieces
  // always give the same result.
  for (const auto& [value, count] : counts) order.emplace_back(-count, value);
  std::ranges::sort(order);
  std::set<std::string> best;
  for (std::size_t i = 0; i < std::min(values, order.size()); ++i) best.insert(order[i].second);
  // A piece with several of the best values still counts once, which keeps the share at 1 or less.
  const auto fits = std::ranges::count_if(pieces, [&](const nlohmann::json& piece) {
    return std::ranges::any_of(ValuesOf(piece, attribute),
                               [&](const std::string& value) { return best.contains(value); });
  });
  // Needs at least one piece, or this is 0 / 0.
  return static_cast<double>(fits) / static_cast<double>(pieces.size());
}

}  // namespace

double Judges::Stars(const Tree& tree, const std::string& player, double luck) {
  const std::vector<nlohmann::json> pieces = PlacedPieces(tree, player);
  if (pieces.empty()) return 1;
  constexpr double full = 16;
  const double filled = std::min(1.0, static_cast<double>(pieces.size()) / full);
  // With 8 pieces, half of them in the main style, all in the two main colors, and luck 0.5: -0.5
  // + 1.05 + 1.25 + 0.7 + 0.4 = 2.9.
  return std::clamp(
      -0.5 + 2.1 * filled + 2.5 * Share(pieces, "style", 1) + 0.7 * Share(pieces, "color", 2) + 0.8 * luck, 1.0, 5.0);
}
