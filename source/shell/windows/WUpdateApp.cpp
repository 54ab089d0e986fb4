/*
 * Asks the player to update and decides whether the request can be put off. OnCreate compares the
 * remote min_version with this game's version and, if that is newer, takes away both the close
 * button and the back key. InitWithData may replace the text afterwards.
 */
#include "shell/windows/WUpdateApp.h"

#include <algorithm>

#include "backend/config/RemoteSettingsController.h"
#include "board/Project.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/windows/WindowController.h"

template struct Registered<WUpdateApp>;

void WUpdateApp::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("closeButton", closeButton)("descText", descText);
}

bool WUpdateApp::IsNewer(std::string_view version) {
  const auto dots = std::count(version.begin(), version.end(), '.');
  const bool isVersion = dots >= 1 && dots <= 3 && version.find_first_not_of("0123456789.") == version.npos &&
                         version.front() != '.' && version.back() != '.' && version.find("..") == version.npos;
  return isVersion && Device::CompareVersions(version, Device::Version()) > 0;
}

void WUpdateApp::OnCreate() {
  SetText(*descText, outside->translate("update_game_playstore", "Please update the game to play on."));
  const RemoteSettingsController* settings = Core::Instance()->remoteSettingsController;
  // Without settings, or with a value that is no version, the window can be closed.
  const bool isForced = settings && IsNewer(settings->GetStringValue("min_version", Device::Version()));
  closeButton->object->SetActive(!isForced);
  object->Find("Update")->SetActive(!Project::InternalAppLink().empty());  // it would lead nowhere
  Controller()->closableByPressingBack = !isForced;
}

void WUpdateApp::InitWithData(const std::any& data) {
  // The pointer form yields null for data of another type instead of throwing, and the text from
  // OnCreate stays.
  const auto* update = std::any_cast<WUpdateAppData>(&data);
  if (update && !update->descText.empty()) SetText(*descText, update->descText);
}

void WUpdateApp::OnButtonClick(std::string_view name) {
  if (name == "update") Device::OpenLink(Project::InternalAppLink());
  if (name == "close") CloseWindow();
}
