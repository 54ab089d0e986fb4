/*
 * Registers the common room data and the bundles of rooms 3 and 12 straight from the build folder,
 * then has ClientRoomData load its extension once all of them are in place.
 */
#include "pilot/Packages.h"

#include <string>
#include <vector>

#include "backend/bundles/AssetBundleManager.h"
#include "engine/Files.h"
#include "engine/Preferences.h"
#include "shell/Core.h"
#include "vaza/rooms/ClientRoomData.h"

void Packages::Open() {
  std::vector<std::string> names{"rooms_data"};
  for (const std::string room : {"3", "12"}) {
    for (const char* kind : {"decor_data_", "decor_", "client_"}) names.push_back(kind + room);
    for (const char* hash : {"decor_hash_", "client_hash_"}) Preferences::SetText(hash + room, "1");
  }
  for (const std::string& name : names) {
    const std::string path = Files::Built() + "/bundles/" + name;
    AssetBundle& bundle = AssetBundleManager::Instance()->kept[{path, "1"}];
    // A file that can't be read is passed on as an empty text.
    bundle = AssetBundle::Read(name, Files::Read(path).value_or(""));
    Core::Instance()->LoadBundleData(path, "1", bundle);
    Preferences::SetText(name, path);
  }
  ClientRoomData::Instance().LoadExtensionAsset({});
}
