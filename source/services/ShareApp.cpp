/*
 * Puts a message on the clipboard and opens a note that tells the player to paste it. Texts and
 * pictures both end in Share, which lets one note through at a time. WithLink merely builds a
 * message and shows nothing.
 */
#include "services/ShareApp.h"

#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Log.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/language/LocalizationTable.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

template struct Registered<ShareApp>;

void ShareApp::ShareText(const std::string& subject, const std::string& message) {
  Log::Debug("Subject : " + subject);
  Log::Debug("Message : " + message);
  Share(message, outside->translate("share_copied", "The text is copied: paste it wherever you like."));
}

void ShareApp::ShareImage(const std::string& path, const std::string&, const std::string& message) {
  Log::Debug("Message : " + path);
  const std::string note = outside->translate(
      "share_picture", "Your picture is kept in\n{0}\nA message to send with it is copied: just paste it.");
  // The note names just the folder: "a/b/c.png" gives "a/b". A path without a slash stays whole,
  // as rfind then returns npos.
  Share(message, Utilities::Replace(note, "{0}", path.substr(0, path.rfind('/'))));
}

std::string ShareApp::WithLink(const std::string& message, const std::string& link) {
  const std::string text = LocalizationTable::Written(message);
  return link.empty() ? text : text + "\n" + link;
}

void ShareApp::Share(const std::string& message, const std::string& note) {
  // A dropped call leaves the clipboard alone, so it still holds the text that the open note
  // speaks of.
  if (isProcessing) return;
  isProcessing = true;
  Device::SetClipboard(message);
  Windows().ShowInfo({.message = note}, {this, [this] { isProcessing = false; }});
}
