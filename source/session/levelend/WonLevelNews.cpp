#include "session/levelend/WonLevelNews.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "vaza/home/LevelStar.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<WonLevelNews>;

void WonLevelNews::Describe(Fields& f) { f("starBox", starBox)("client", client)("person", person); }

void WonLevelNews::OnFirstFrame() {
  ClientRoomData& rooms = ClientRoomData::Instance();
  if (const ClientRoomDataRow* room = rooms.Find(SaveManager::playerData().publicData.currentRoom))
    client->sprite = rooms.ClientSprite(Utilities::Replace(room->ClientSprite, "normal", "happy"));
  client->object->SetActive(client->sprite != nullptr);
  if (client->sprite == person->sprite) person->object->SetActive(false);  // at home in a season's room
  const LevelStar& stars = LevelStar::Instance();
  const int target = stars.BoxTarget();
  starBox->SetText(Utilities::GetIcon("star_gift") + " " + std::to_string(std::min(stars.BoxProgress(), target)) + "/" +
                   std::to_string(target));
}
