#include "cloud/InvitationPage.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Form.h"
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
    "h1{font-size:1.5em}code{display:block;padding:1em;border-radius:1em;background:#fff;overflow-wrap:anywhere}";

}  // namespace

std::string InvitationPage(const Tree& tree, const Request& request) {
  const auto link = request.parameters.find("link");
  const std::string longLink = link == request.parameters.end() ? "" : link->second;
  const std::string inviter = IfPlain(ParameterOf(longLink, "invitedby"), "-_");
  const std::string name =
      inviter.empty() ? "" : Form::Text(tree.ReadValues("users/" + inviter + "/public", {"a"}), "a");
  const std::string cloud = "http://" + IfPlain(request.host, ".:-[]");
  const std::string invitation = inviter.empty() ? "" : " 'link=" + cloud + "/l/?link=%3Finvitedby%3D" + inviter + "'";
  return "<!doctype html><meta charset=\"utf-8\"><meta name=\"viewport\" content=\"width=device-width\">"
         "<title>Lorvane</title><style>" +
         std::string(style) + "</style><h1>" + ForPage(name.empty() ? "You are" : name + " has") +
         (name.empty() ? " invited to Lorvane" : " invited you to Lorvane") +
         "</h1><p>Start the game with this line, and you find each other among your friends:</p><code>" +
         ForPage("./play cloud.address=" + cloud + " teams=on" + invitation) + "</code>";
}
