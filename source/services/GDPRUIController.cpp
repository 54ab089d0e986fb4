#include "services/GDPRUIController.h"

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"

template struct Registered<GDPRUIController>;

void GDPRUIController::Describe(Fields& f) {
  f.Operation<&GDPRUIController::ShowTOS>("ShowTOS", this);
  f.Operation<&GDPRUIController::ShowPrivacyPolicy>("ShowPrivacyPolicy", this);
  f.Operation<&GDPRUIController::Accept>("Accept", this);
}

void GDPRUIController::OnCreate() { Clock::SetSpeed(0); }

void GDPRUIController::ShowTOS() { Device::OpenLink(Setup::Text("publisher.address") + "/tos.php"); }
void GDPRUIController::ShowPrivacyPolicy() { Device::OpenLink(Setup::Text("publisher.address") + "/pp.php"); }

void GDPRUIController::Accept() {
  if (object->IsDoomed()) return;
  GDPRAccept();
  Clock::SetSpeed(1);
  object->Destroy();
}
