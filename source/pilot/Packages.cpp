#include "pilot/Packages.h"

#include <string>

#include "backend/bundles/AssetBundleManager.h"
#include "engine/Files.h"
#include "engine/Preferences.h"
#include "shell/Core.h"
#include "vaza/rooms/ClientRoomData.h"

void Packages::Open() {
  for (const std::string name :
       {"rooms_data", "decor_data_3", "decor_3", "client_3", "decor_data_12", "decor_12", "client_12"}) {
    const std::string path = Files::Built() + "/bundles/" + name;
    AssetBundle& bundle = AssetBundleManager::Instance()->kept[{path, "1"}];
    bundle = AssetBundle::Read(name, Files::Read(path).value_or(""));
    Core::Instance()->LoadBundleData(path, "1", bundle);
    Preferences::SetText(name, path);
  }
  for (const char* hash : {"decor_hash_3", "client_hash_3", "decor_hash_12", "client_hash_12"})
    Preferences::SetText(hash, "1");
  ClientRoomData::Instance().LoadExtensionAsset({});
}
