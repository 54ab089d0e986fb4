/*
 * Builds the page from the request: the inviter comes from within the `link` parameter, the name
 * from the tree. Inviter and host pass IfPlain, which empties a text with any other sign, so all
 * that follows has to work without an inviter.
 */
#include "cloud/InvitationPage.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Form.h"
#include "cloud/PageTexts.h"
#include "cloud/Request.h"
#include "cloud/Tree.h"

namespace {

// It stands in a line that somebody copies to a shell.
std::string IfPlain(const std::string& text, std::string_view signs) {
  // Taken as unsigned, since isalnum is undefined for negative values.
  const auto isPlain = [signs](unsigned char c) { return std::isalnum(c) || signs.find(c) != signs.npos; };
  return std::ranges::all_of(text, isPlain) ? text : std::string();
}

}  // namespace

std::string InvitationPage(const Tree& tree, const Request& request, const std::string& host, const std::string& game) {
  const PageTexts texts(request.languages);
  const auto link = request.parameters.find("link");
  const std::string longLink = link == request.parameters.end() ? "" : link->second;
  // With neither slash nor quote it stays one step of the path below and can't end the quotes in
  // the shell line.
  const std::string inviter = IfPlain(ParameterOf(longLink, "invitedby"), "-_");
  const std::string name =
      inviter.empty() ? "" : Form::Text(tree.ReadValues("users/" + inviter + "/public", {"a"}), "a");
  std::string title = texts.Of(name.empty() ? "page_invited" : "page_invited_by");
  if (const std::size_t place = title.find("{0}"); place != title.npos) title.replace(place, 3, name);

  const std::string cloud = request.scheme + IfPlain(host, ".:-[]");
  // The inner ?invitedby= is encoded, as it's the value of the outer `link`.
  const std::string invitation = inviter.empty() ? "" : " 'link=" + cloud + "/l/?link=%3Finvitedby%3D" + inviter + "'";
  std::string page = inviter.empty() ? "" : texts.Paragraph("page_friends");
  if (!game.empty()) {
    const std::string place = PageTexts::Escaped(game);
    page += texts.Paragraph("page_game") + "<p><a href=\"" + place + "\">" + place + "</a></p>";
  }
  return texts.Page(title, page + texts.Paragraph("page_start") + "<code>" +
                               PageTexts::Escaped("./play cloud.address=" + cloud + " teams=on" + invitation) +
                               "</code>" + texts.Paragraph("page_each_time"));
}
