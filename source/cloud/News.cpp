/*
 * Carries news as a JSON object; reading it back allows for a lacking player, but needs the other
 * three names.
 */
#include "cloud/News.h"

#include <nlohmann/json.hpp>

std::string News::ToText() const {
  return nlohmann::json{{"written", written}, {"stream", stream}, {"player", player}, {"wishes", wishes}}.dump();
}

News News::FromText(const std::string& text) {
  const nlohmann::json news = nlohmann::json::parse(text);
  return {news["written"], news["stream"], news.value("player", ""), news["wishes"]};
}
