/*
 * Counts what players do with branded items and sends the sums to a service, or to the report log
 * if none is set. Track and Untrack change the live counts. Upload sends a copy of them, and
 * OnDelivered subtracts that copy once it has arrived, so a failed upload loses nothing. Begin has
 * to come first: it loads the file and starts the timer, and until then Save and Upload do
 * nothing.
 */
#include "services/brand/Tavissa.h"

#include <algorithm>
#include <array>

#include "backend/cloud/BackendManager.h"
#include "backend/http/HttpClient.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/DiskWriter.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Preferences.h"
#include "engine/Setup.h"
#include "engine/Tween.h"
#include "engine/Vault.h"
#include "services/ReportLog.h"
#include "shell/Constants.h"

template struct Registered<Tavissa>;

namespace {

constexpr const char* game = "lorvane";
constexpr float sendInterval = 120;
constexpr int viewabilityThreshold = 1;  // seconds that make a look count

int Now() { return static_cast<int>(Clock::Time()); }
std::string SaveFile() { return Files::Data() + "/tavissa.save"; }

struct Category {
  std::string_view name;
  int TavissaItem::* counter;
};
// Track finds a row by its name and raises the count through the member pointer. A new category
// needs a row here and its count in TavissaItem's Describe and Subtract.
constexpr std::array categories{
    Category{"looks", &TavissaItem::looks},         Category{"uses", &TavissaItem::uses},
    Category{"purchases", &TavissaItem::purchases}, Category{"obtains", &TavissaItem::obtains},
    Category{"viewAd", &TavissaItem::adViews},      Category{"auction", &TavissaItem::auctionsRun}};

struct StoreTracking {
  std::vector<TavissaItem> items;
  std::string uid, location;
  int time = 0;
  void Describe(Fields& f) { f("items", items)("uid", uid)("location", location)("time", time); }
};

struct DynamicGameData {
  int bidReqThresh = 0;
  std::vector<std::string> clickthroughLinks;
  void Describe(Fields& f) { f("bidReqThresh", bidReqThresh)("clickthroughLinks", clickthroughLinks); }
};

// Builds one object with the items' names as keys, such as {"a":{...},"b":{...}}; no items give
// {}.
std::string ItemData(const std::vector<TavissaItem>& items) {
  std::string json;
  for (const TavissaItem& item : items)
    json += (json.empty() ? "" : ",") + Json::Quote(item.name) + ":" + Json::Write(item);
  return "{" + json + "}";
}

bool HasAgreed() { return Preferences::GetInt(Constants::PP_PASSED_GDPR) == 1; }

}  // namespace

// --- Counting

void TavissaItem::Describe(Fields& f) {
  f("name", name)("looks", looks)("threshLooks", threshLooks)("purchases", purchases)("uses", uses)("obtains", obtains);
  f("adViews", adViews)("auctionsRun", auctionsRun)("lookTime", lookTime)("useTime", useTime);
  f("totalLookTime", totalLookTime)("totalUseTime", totalUseTime);
}

// A look opened at 100 and ended at 130 adds 30 seconds and one look over the threshold. The
// exchange closes it, so a second call changes nothing.
void TavissaItem::EndLook(int now) {
  if (lookTime < 0) return;
  const int seconds = now - std::exchange(lookTime, -1);
  totalLookTime += seconds;
  threshLooks += seconds >= viewabilityThreshold;
}

void TavissaItem::EndUse(int now) {
  if (useTime >= 0) totalUseTime += now - std::exchange(useTime, -1);
}

// What was counted meanwhile stays.
void TavissaItem::Subtract(const TavissaItem& sent) {
  // With 5 looks sent and 7 counted by now, 2 remain. lookTime and useTime are left out because
  // they are moments on the clock, not sums.
  for (int TavissaItem::* count : {&TavissaItem::looks, &TavissaItem::threshLooks, &TavissaItem::purchases,
                                   &TavissaItem::uses, &TavissaItem::obtains, &TavissaItem::adViews,
                                   &TavissaItem::auctionsRun, &TavissaItem::totalLookTime, &TavissaItem::totalUseTime})
    this->*count = std::max(this->*count - sent.*count, 0);
}

TavissaItem* Tavissa::Find(const std::string& name) {
  const auto found = std::ranges::find(items, name, &TavissaItem::name);
  return found == items.end() ? nullptr : &*found;
}

void Tavissa::Track(const std::string& itemName, const std::string& category) {
  const auto kind = std::ranges::find(categories, category, &Category::name);
  if (itemName.empty() || category.empty()) return Log::Warning("[Tavissa] Item and category cannot be empty");
  if (kind == categories.end()) return Log::Warning("[Tavissa] Category does not exist");
  if (!Find(itemName)) items.emplace_back().name = itemName;
  // Looked up after the insertion, because emplace_back may move the whole vector. For the same
  // reason a pointer from Find holds only until the next new item.
  TavissaItem& item = *Find(itemName);
  ++(item.*kind->counter);
  // A repeated look raises the count but keeps the first start: looks at 10 and 15, ended at 20,
  // make 2 looks and 10 seconds.
  if (category == "looks" && item.lookTime < 0) item.lookTime = Now();
  if (category == "uses" && item.useTime < 0) item.useTime = Now();
}

void Tavissa::Untrack(const std::string& itemName, const std::string& category) {
  if (category != "looks" && category != "uses") return Log::Warning("[Tavissa] Category does not exist");
  TavissaItem* item = Find(itemName);
  if (item) category == "looks" ? item->EndLook(Now()) : item->EndUse(Now());
}

// Adds the stretch since the last mark and moves the mark to now, so frequent calls count no
// second twice.
void Tavissa::UpdateTime() { totalTime += Now() - std::exchange(prevSetTime, Now()); }

// --- The service

void Tavissa::Begin() {
  // While the backend isn't used, hasBegun stays false and a later call can still begin. Once it
  // is set, a second timer can't start.
  if (hasBegun || !BackendManager::IsUsed()) return;
  hasBegun = true;
  Load();
  StartRoutine(LookUpLocation());
  HttpClient::Instance()->Send(
      {.address = BackendManager::Endpoint("TavissaAPI") + game + "/dynamicGameInfo", .timeOut = 10},
      {this, [this](const HttpAnswer& answer) {
         DynamicGameData data;
         // Json::Read returns an empty text on success. After a failure the links stay as they
         // were.
         if (answer.HasFailed() || !Json::Read(answer.body, data).empty()) return;
         links = std::move(data.clickthroughLinks);
       }});
  Repeat(this, sendInterval, sendInterval, [this] { SendData(); }).RealTime().Id("global");
}

void Tavissa::SetUserID(const std::string& userID) {
  const std::string id = std::string(types::Trim(userID));
  if (id.empty()) return Log::Warning("[Tavissa] User ID cannot be empty");
  if (allowTracking) uid = id;
  StartRoutine(LookUpLocation());
}

// A newcomer agrees while the game starts.
Routine<> Tavissa::LookUpLocation() {
  const std::string address = Setup::Text("location.address");
  if (address.empty()) co_return;
  co_await Until(&HasAgreed);
  HttpClient::Instance()->Send({.address = address, .timeOut = 10}, {this, [this](const HttpAnswer& answer) {
                                                                      if (!answer.HasFailed()) location = answer.body;
                                                                    }});
}

void Tavissa::OnPause(bool paused) {
  if (!hasBegun) return;
  if (paused) {
    // Closing open looks and uses first puts their time into the file and the upload, and keeps
    // the hidden time out of them.
    for (TavissaItem& item : items) {
      item.EndLook(Now());
      item.EndUse(Now());
    }
    UpdateTime();
    // Saved before the upload, so the counts outlast a game that is closed before the answer
    // comes.
    Save();
    Upload(false);
  } else {
    // While this is false, SendData uploads even if no count has changed. OnDelivered sets it to
    // true.
    sameSession = false;
    // Moves the mark without adding, so that the time spent hidden isn't counted as play.
    prevSetTime = Now();
    SendData();
  }
}

void Tavissa::SendData() {
  // Within a session, play time and auctions alone start no upload here; they add up and go with
  // the next one.
  if (!sameSession || std::ranges::any_of(items, &TavissaItem::HasChanged)) Upload(true);
}

// One at a time, so that nothing is counted off twice. A hidden window sends JSON, all others a form.
void Tavissa::Upload(bool asForm) {
  // A refused call isn't queued. Its counts stay in items and go with a later upload.
  if (isSendingData || !HasAgreed() || !hasBegun) return;
  UpdateTime();
  const std::string time = std::to_string(totalTime);
  const std::vector<std::pair<std::string, std::string>> fields{{"game", game},
                                                                {"uid", uid},
                                                                {"location", location},
                                                                {"time", time},
                                                                {"sameSession", sameSession ? "true" : "false"},
                                                                {"isNewPlayer", isNewPlayer ? "true" : "false"},
                                                                {"itemData", ItemData(items)},
                                                                {"sdkVersion", Device::Platform() + "_2019.6.0"},
                                                                {"language", Device::Language()},
                                                                {"deviceModel", Device::Model()},
                                                                {"deviceType", "2"}};
  const std::string service = Setup::Text("cloud.TavissaAPI");
  // Without a whole address the fields go to the log and count as delivered at once, so the counts
  // don't pile up.
  if (service.find("://") == service.npos) {
    ReportLog::Add("brand", "trackData", {fields.begin(), fields.end()});
    return OnDelivered(items, totalTime);
  }
  std::string body;
  for (const auto& [name, value] : fields) {
    // In JSON these two go bare, as in "time":42. All others are quoted, even sameSession and
    // itemData, which is a text that holds JSON.
    const bool isNumber = name == "time" || name == "deviceType";
    if (asForm)
      body += (body.empty() ? "" : "&") + name + "=" + EscapeForAddress(value);
    else
      body += (body.empty() ? "{" : ",") + Json::Quote(name) + ":" + (isNumber ? value : Json::Quote(value));
  }
  isSendingData = true;
  HttpClient::Instance()->Send({.address = service + "trackData",
                                .method = "POST",
                                .body = asForm ? body : body + "}",
                                .contentType = asForm ? "application/x-www-form-urlencoded" : "application/json",
                                .timeOut = 30},
                               {this, [this, sent = items, sentTime = totalTime](const HttpAnswer& answer) {
                                  // Cleared after a failure too, or no further upload could start.
                                  isSendingData = false;
                                  if (!answer.HasFailed()) OnDelivered(sent, sentTime);
                                }});
}

void Tavissa::OnDelivered(std::vector<TavissaItem> sent, int sentTime) {
  for (const TavissaItem& item : sent)
    if (TavissaItem* live = Find(item.name)) live->Subtract(item);
  // Subtracted rather than set to 0: with 300 seconds sent and 320 counted by now, 20 remain.
  totalTime -= sentTime;
  sameSession = true;
  isNewPlayer = false;
  // Without this, a restart could load the delivered counts from the older file and send them
  // again.
  Save();
}

// --- The file

void Tavissa::Load() {
  StoreTracking kept;
  const auto text = Files::Read(SaveFile());
  if (text && Json::Read(*text, kept).empty()) {
    // These start times belong to the clock of an earlier run, so looks and uses that were still
    // open are dropped.
    for (TavissaItem& item : kept.items) item.lookTime = item.useTime = -1;
    items = std::move(kept.items);
    uid = kept.uid;
    location = kept.location;
    totalTime = std::max(kept.time, 0);
  }
  // A player who declined tracking before Begin gets no new id.
  if (uid.empty() && allowTracking) uid = Vault::RandomId();
  // With the mark left at 0, the first UpdateTime would add everything the clock shows as play.
  prevSetTime = Now();
}

void Tavissa::Save() {
  // Before Load has read the file, saving would overwrite it with empty counts, for instance on an
  // early quit.
  if (hasBegun) DiskWriter::Write(SaveFile(), Json::Write(StoreTracking{items, uid, location, totalTime}));
}
