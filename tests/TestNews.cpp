/*
 * Hands the announcements small JSON texts and reads off which keys come up, in which order and on
 * which day. Reader builds the records and closes one piece of news after another, as a player on
 * a visit would.
 */
#include "GameFixture.h"
#include "LogLines.h"
#include "engine/Clock.h"
#include "engine/Templates.h"
#include "events/announcements/AnnouncementManager.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"

namespace {

struct Reader : Game {
  Reader() {
    Core::Instance()->Init();
    outside->now = Clock::UtcNow;
    Clock::SetUtcNow(DateTime(2026, 3, 17, 12));
    for (const char* card : {"Windows/News/Card", "Windows/News/Other"})
      Templates::Add(card, SceneObject::Make("Card"));
  }
  // Gives one member without the outer braces; callers join several with commas and wrap them.
  // What is passed as more has to begin with a comma itself.
  static std::string Record(const std::string& key, const std::string& more = "", const std::string& window = "Card",
                            const std::string& version = "1.0") {
    return "\"" + key + R"(":{"startDate":"2026-03-17T00:00:00Z","endDate":"2026-03-24T00:00:00Z","prefabName":")" +
           window + R"(","minVersionGooglePlay":")" + version + "\"" + more + "}";
  }
  // All that come up in one visit.
  static std::string Read() {
    std::string read;
    // Ends only because Close() makes the current piece count as seen. Each key is followed by a
    // blank, hence "once daily ".
    while (Announcements().ShouldShowAnyAnnouncement()) {
      read += Announcements().CurrentKey() + " ";
      Announcements().Close();
    }
    return read;
  }
};

}  // namespace

TEST_CASE_FIXTURE(Reader, "news come one after another while they run, once or each day") {
  Announcements().AssignAnnouncements("{" + Record("once") + "," + Record("daily", R"(,"showDaily":true)") + "," +
                                      Record("far", R"(,"requirement":"game_level:>= 30")") + "," +
                                      Record("unseen", "", "None") + "}");
  CHECK(Read() == "once daily ");
  CHECK(Read().empty());
  SaveManager::publicData().currentLevelPlayed = 30;
  Clock::SetUtcNow(DateTime(2026, 3, 18));
  CHECK(Read() == "daily far ");
  // This is the very moment of endDate, which no longer belongs to the run.
  Clock::SetUtcNow(DateTime(2026, 3, 24));
  CHECK(Read().empty());
}

TEST_CASE_FIXTURE(Reader, "one piece of news that can't be read doesn't keep the others back") {
  const LogLines log(Log::Level::Error);
  Announcements().AssignAnnouncements("{" + Record("version", "", "Card", "soon") + "," +
                                      Record("requirement", R"(,"requirement":"game_level:about 3")") + "," +
                                      Record("good") + "}");
  // One error for each unreadable record, and already at assigning, before anything is read.
  CHECK(log.lines.size() == 2);
  CHECK(Read() == "good ");
  Announcements().AssignAnnouncements("[");
  CHECK(log.lines.size() == 3);
}
