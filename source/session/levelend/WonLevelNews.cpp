/*
 * Fills its part of the won level's screen once, at creation: the room's client with a happy face,
 * and a line with the weekend stage or the star box. Rooms, stars and stages are only read.
 */
#include "session/levelend/WonLevelNews.h"

#include <algorithm>

#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "events/weekend/WeeklyEvent.h"
#include "foundation/DataTexts.h"
#include "foundation/EventRecords.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/language/RightToLeft.h"
#include "vaza/home/LevelStar.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<WonLevelNews>;

void WonLevelNews::Describe(Fields& f) { f("starBox", starBox)("client", client)("person", person); }

// OnFirstFrame would be too late: it's drawn before that.
void WonLevelNews::OnCreate() {
  ClientRoomData& rooms = ClientRoomData::Instance();
  // The happy picture differs from the usual one in its name: "a_normal" becomes "a_happy". An
  // unknown room leaves the sprite as it was.
  if (const ClientRoomDataRow* room = rooms.Find(CurrentRoom()))
    client->sprite = rooms.ClientSprite(Utilities::Replace(room->ClientSprite, "normal", "happy"));
  client->object->SetActive(client->sprite != nullptr);
  // Two images with the same sprite would show one person twice.
  if (client->sprite == person->sprite) person->object->SetActive(false);  // at home in a season's room
  starBox->SetText(Progress());
}

// Stages of the weekend bring no stars.
std::string WonLevelNews::Progress() {
  if (LevelData::Instance()->CurrentLevelType == BuildConfig::LevelType::WeeklyEvent)
    return Utilities::InReadingOrder(
        {outside->translate("stage", "Stage"), " ", std::to_string(WeeklyEvent::Progress().currentLevel)});
  const LevelStar& stars = LevelStar::Instance();
  const int target = stars.BoxTarget();
  // Held at the target, so 23 stars in a box for 20 read 20/20.
  return Utilities::GetIcon("star_gift") + " " + std::to_string(std::min(stars.BoxProgress(), target)) + "/" +
         std::to_string(target);
}
