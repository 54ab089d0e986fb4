#include "cloud/InvitationPage.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Form.h"
#include "cloud/PageTexts.h"
#include "cloud/Request.h"
#include "cloud/Tree.h"

namespace {

// Players choose their names.
std::string ForPage(const std::string& text) {
  std::string escaped;
  for (const char c : text) {
    if (std::string_view("<>&\"'").find(c) == std::string_view::npos)
      escaped += c;
    else
      escaped += "&#" + std::to_string(c) + ";";
  }
  return escaped;
}

// It stands in a line that somebody copies to a shell.
std::string IfPlain(const std::string& text, std::string_view signs) {
  const auto isPlain = [signs](unsigned char c) { return std::isalnum(c) || signs.find(c) != signs.npos; };
  return std::ranges::all_of(text, isPlain) ? text : std::string();
}

constexpr const char* style =
    "body{font:20px sans-serif;max-width:36em;margin:3em auto;padding:0 1em;color:#4a2a5c;background:#fff6e5}"
    "h1{font-size:1.5em}code{display:block;padding:1em;border-radius:1em;background:#fff;overflow-wrap:anywhere;"
    "direction:ltr}";

}  // namespace

std::string InvitationPage(const Tree& tree, const Request& request, const std::string& host, const std::string& game) {
  const PageTexts texts(request.languages);
  const auto paragraph = [&texts](const char* key) { return "<p>" + ForPage(texts.Of(key)) + "</p>"; };
  const auto link = request.parameters.find("link");
  const std::string longLink = link == request.parameters.end() ? "" : link->second;
  const std::string inviter = IfPlain(ParameterOf(longLink, "invitedby"), "-_");
  const std::string name =
      inviter.empty() ? "" : Form::Text(tree.ReadValues("users/" + inviter + "/public", {"a"}), "a");
  std::string title = texts.Of(name.empty() ? "page_invited" : "page_invited_by");
  if (const std::size_t place = title.find("{0}"); place != title.npos) title.replace(place, 3, name);

  const std::string cloud = "http://" + IfPlain(host, ".:-[]");
  const std::string invitation = inviter.empty() ? "" : " 'link=" + cloud + "/l/?link=%3Finvitedby%3D" + inviter + "'";
  std::string page = "<!doctype html><html " + texts.Attributes() +
                     "><meta charset=\"utf-8\"><meta name=\"viewport\" content=\"width=device-width\">"
                     "<title>Lorvane</title><style>" +
                     style + "</style><h1>" + ForPage(title) + "</h1>";
  if (!inviter.empty()) page += paragraph("page_friends");
  if (!game.empty())
    page += paragraph("page_game") + "<p><a href=\"" + ForPage(game) + "\">" + ForPage(game) + "</a></p>";
  return page + paragraph("page_start") + "<code>" +
         ForPage("./play cloud.address=" + cloud + " teams=on" + invitation) + "</code>" + paragraph("page_each_time");
}
