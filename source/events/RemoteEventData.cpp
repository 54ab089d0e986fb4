#include "events/RemoteEventData.h"

#include "engine/Fields.h"
#include "shell/Settings.h"

const std::string& EventVersions::ForThisStore() const {
  const auto& store = Settings::Get().targetPlatform;
  return store == TargetPlatform::Amazon ? Amazon : store == TargetPlatform::GooglePlay ? GooglePlay : Huawei;
}

void WeeklyReward::Describe(Fields& f) { f("target", target)("rewardString", rewardString); }

void RemoteEventData::Describe(Fields& f) {
  f("version", version);
  f("canVivuzuDedidu", canVivuzuDedidu);
  f("minVersionVivuzuDediduAmazon", minVersionVivuzuDedidu.Amazon);
  f("minVersionVivuzuDediduGooglePlay", minVersionVivuzuDedidu.GooglePlay);
  f("minVersionVivuzuDediduHuawei", minVersionVivuzuDedidu.Huawei);
  f("minVersionVivuzuDediduIos", minVersionVivuzuDedidu.Ios);
  f("canDivevidUzaziruvu", canDivevidUzaziruvu);
  f("minVersionDivevidUzaziruvuAmazon", minVersionDivevidUzaziruvu.Amazon);
  f("minVersionDivevidUzaziruvuGooglePlay", minVersionDivevidUzaziruvu.GooglePlay);
  f("minVersionDivevidUzaziruvuHuawei", minVersionDivevidUzaziruvu.Huawei);
  f("minVersionDivevidUzaziruvuIos", minVersionDivevidUzaziruvu.Ios);
  f("canWeeklyEvent", canWeeklyEvent);
  f("minVersionWeeklyEventAmazon", minVersionWeeklyEvent.Amazon);
  f("minVersionWeeklyEventGooglePlay", minVersionWeeklyEvent.GooglePlay);
  f("minVersionWeeklyEventHuawei", minVersionWeeklyEvent.Huawei);
  f("minVersionWeeklyEventIos", minVersionWeeklyEvent.Ios);
  f("WERewards", WERewards);
  f("canLevelOfTheDay", canLevelOfTheDay);
  f("minVersionLevelOfTheDayAmazon", minVersionLevelOfTheDay.Amazon);
  f("minVersionLevelOfTheDayGooglePlay", minVersionLevelOfTheDay.GooglePlay);
  f("minVersionLevelOfTheDayHuawei", minVersionLevelOfTheDay.Huawei);
  f("minVersionLevelOfTheDayIos", minVersionLevelOfTheDay.Ios);
  f("LOTDRewards", LOTDRewards);
  f("canMovesCollector", canMovesCollector);
  f("minVersionMovesCollectorAmazon", minVersionMovesCollector.Amazon);
  f("minVersionMovesCollectorGooglePlay", minVersionMovesCollector.GooglePlay);
  f("minVersionMovesCollectorHuawei", minVersionMovesCollector.Huawei);
  f("minVersionMovesCollectorIos", minVersionMovesCollector.Ios);
  f("MCTarget", MCTarget)("MCReward", MCReward)("debug", debug)("weeklySet", weeklySet);
}
