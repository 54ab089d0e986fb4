/*
 * Looks up a remote setting as text, with a default from the caller for the time before the
 * backend is initialized.
 */
#include "backend/config/RemoteSettingsController.h"

#include "backend/cloud/BackendManager.h"
#include "backend/config/RemoteConfigManager.h"
#include "engine/Classes.h"

template struct Registered<RemoteSettingsController>;

// Those of the last run hold until newer ones come.
std::string RemoteSettingsController::GetStringValue(std::string_view key, std::string_view otherwise) const {
  const std::string value =
      *BackendManager::IsInitialized ? BackendManager::Instance()->rcManager->GetStringValue(key) : std::string();
  // A missing key and an empty value look the same here; both give the default.
  return value.empty() ? std::string(otherwise) : value;
}
