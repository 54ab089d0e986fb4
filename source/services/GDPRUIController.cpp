/*
 * Stops the clock when the dialog is created and lets it run again in Accept; the two page buttons
 * open their pages without touching it.
 */
#include "services/GDPRUIController.h"

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"
#include "shell/language/LocalizationTable.h"

template struct Registered<GDPRUIController>;

void GDPRUIController::Describe(Fields& f) {
  f.Operation<&GDPRUIController::ShowTOS>("ShowTOS", this);
  f.Operation<&GDPRUIController::ShowPrivacyPolicy>("ShowPrivacyPolicy", this);
  f.Operation<&GDPRUIController::Accept>("Accept", this);
}

void GDPRUIController::OnCreate() { Clock::SetSpeed(0); }

// The publisher's pages, where there is a site of theirs, else those that came with the game.
static void ShowPage(const char* ofSite, const char* own) {
  const std::string site = Setup::Text("publisher.address");
  // With "terms" and the language "EN" the own page is "terms.EN.html"; the site's page gets no
  // language.
  site.empty() ? Device::OpenPage(own + ("." + LocalizationTable::Instance()->CurrentLanguage()) + ".html")
               : Device::OpenLink(site + "/" + ofSite);
}
void GDPRUIController::ShowTOS() { ShowPage("tos.php", "terms"); }
void GDPRUIController::ShowPrivacyPolicy() { ShowPage("pp.php", "privacy"); }

void GDPRUIController::Accept() {
  // Once the object is doomed, another tap must not raise GDPRAccept a second time.
  if (object->IsDoomed()) return;
  GDPRAccept();
  Clock::SetSpeed(1);
  object->Destroy();
}
