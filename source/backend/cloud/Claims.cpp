#include "backend/cloud/Claims.h"

#include <algorithm>
#include <map>
#include <set>

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/HeldWrites.h"
#include "backend/http/WebRequestManager.h"
#include "engine/Log.h"
#include "engine/Tween.h"
#include "engine/Vault.h"
#include "foundation/SaveManager.h"
#include "shell/account/AccountRecord.h"

namespace {

std::map<std::string, Claims::Pay>& Kinds() {
  static std::map<std::string, Claims::Pay> kinds;
  return kinds;
}

// Of this run, by the claims' ids.
struct ClaimsState {
  std::map<std::string, std::vector<Callback<Failure>>> onPaid;
  std::set<std::string> asked;  // whose answer is awaited
  Tween nextTry;
};
RunState<ClaimsState> claims;

std::vector<ClaimNote>& Notes() { return SaveManager::playerData().claims; }

// How many prizes this device has paid into the record with which the player goes on.
int CountPaid() {
  const auto& counts = SaveManager::privateData().paidPrizes;
  const auto count = counts.find(SaveManager::playerData().device);
  return count == counts.end() ? 0 : count->second;
}

int CountAtLeastOne() {
  if (CountPaid() == 0) {
    SaveManager::privateData().paidPrizes[SaveManager::playerData().device] = 1;
    SaveManager::SaveGame();
  }
  return CountPaid();
}

// The last ones of all devices.
bool IsListed(const std::string& id) { return std::ranges::count(SaveManager::privateData().paidClaims, id) > 0; }

// Into the record with which the player goes on.
bool IsPaid(const ClaimNote& note) { return IsListed(note.id) || (note.number > 0 && note.number <= CountPaid()); }

// Of a claim that is on its way, or of one that was paid. A paid one keeps nobody from claiming the same mark again: a
// race that was played while the clock was ahead comes once more. The cloud knows which marks are taken.
ClaimNote* FindNote(const std::string& mark, bool isPaid = false) {
  const BackendUser* user = BackendManager::User();
  const auto note = std::ranges::find_if(Notes(), [&](const ClaimNote& each) {
    return user && each.player == user->UserId && each.mark == mark && IsPaid(each) == isPaid;
  });
  return note == Notes().end() ? nullptr : &*note;
}

void Forget(const std::string& id) {
  std::erase_if(Notes(), [&](const ClaimNote& note) { return note.id == id; });
  SaveManager::SaveGame();
}

void Tell(const std::string& id, const Failure& failure) {
  const auto waiting = std::exchange(claims->onPaid[id], {});
  claims->onPaid.erase(id);
  for (const Callback<Failure>& tell : waiting) tell(failure);
}

// Notes of paid prizes stay for a while: a record from another device, which lacks the prize, may take this one's
// place.
void PayPrize(const ClaimNote& note, const std::string& answer) {
  constexpr std::size_t mostNotes = 50, mostListed = 100;
  const auto noted = [&note] { return std::ranges::find(Notes(), note.id, &ClaimNote::id); };
  if (IsListed(note.id) || (noted() != Notes().end() && noted()->number)) return;
  const SaveManager::Together together;
  Kinds().at(note.kind)(note.details, answer);
  PlayerData& player = SaveManager::playerData();
  const int number = ++player.privateData.paidPrizes[player.device];
  if (noted() != Notes().end()) noted()->number = number;
  if (Notes().size() > mostNotes)
    if (const auto paid = std::ranges::find_if(Notes(), &ClaimNote::number); paid != Notes().end()) Notes().erase(paid);
  std::vector<std::string>& listed = player.privateData.paidClaims;
  listed.push_back(note.id);
  if (listed.size() > mostListed) listed.erase(listed.begin());
  SaveManager::SaveGame();
}

void AskLater() {
  constexpr float halfMinute = 30;
  claims->nextTry.Kill();
  claims->nextTry = Later(BackendManager::Instance(), halfMinute, &Claims::AskAgain);
}

void OnAnswer(const ClaimNote& note, bool isEarly, const std::optional<WebRequestError>& error,
              const std::string& answer) {
  claims->asked.erase(note.id);
  // A prize goes into its player's record only: until that one is here again, its note waits.
  if (!AccountRecord::IsOfUser() || BackendManager::User()->UserId != note.player) return;
  if (!error) {
    PayPrize(note, answer);
    return Tell(note.id, {});
  }
  // Only these three settle a claim, and that of a letter only once the cloud has the letter.
  const bool isTaken = error->errorCode == 409;
  const bool isRefused = !isEarly && (error->errorCode == 403 || error->errorCode == 404 || isTaken);
  Log::Warning("[Claims] " + note.mark + ": " + error->message);
  isRefused ? Forget(note.id) : AskLater();
  // The answer to an earlier tap was lost, and its prize has come by itself meanwhile.
  if (isTaken && FindNote(note.mark, true)) return Tell(note.id, {});
  Tell(note.id, {.messages = {error->message}, .errorCode = error->errorCode, .isFinal = isRefused});
}

void Ask(const ClaimNote& note) {
  if (!claims->asked.insert(note.id).second) return;
  // Some letters are written by the game itself. Until the cloud has one, it knows nothing of the present in it.
  const bool isEarly = !HeldWrites::Complete(note.mark, "null").empty();
  WebRequestManager::CallFunction(
      "Claim", {{"id", note.id}, {"mark", note.mark}, {"values", note.values}},
      OnResponse<>{BackendManager::Instance(),
                   [note, isEarly](std::optional<WebRequestError> error, std::optional<WebRequestResponse<>> response) {
                     OnAnswer(note, isEarly, error, response ? response->data.json : "");
                   }});
}

}  // namespace

Claims::Claims(const char* kind, Pay pay) : kind(kind) { Kinds()[kind] = pay; }

void Claims::Take(const Prize& prize, Callback<Failure> onPaid) const {
  if (const Failure failure = BackendManager::CheckIfCanUpdatedata()) return onPaid(failure);
  if (!*BackendManager::IsOnline) return onPaid({{"There is no connection"}});
  if (!AccountRecord::IsOfUser()) return onPaid({{"The record belongs to another account"}});
  if (!FindNote(prize.mark)) {
    ClaimNote& note = Notes().emplace_back(ClaimNote{.id = Vault::RandomId(),
                                                     .player = BackendManager::User()->UserId,
                                                     .kind = kind,
                                                     .mark = prize.mark,
                                                     .values = {},
                                                     .details = prize.details});
    for (const CloudValue& value : prize.values) note.values[value.path].json = value.json;
  }
  const ClaimNote note = *FindNote(prize.mark);
  claims->onPaid[note.id].push_back(std::move(onPaid));
  SaveManager::SaveGameAndTell({BackendManager::Instance(), [note](bool isSaved) {
                                  if (isSaved) return Ask(note);
                                  Forget(note.id);
                                  Tell(note.id, {{"The claim can't be noted"}});
                                }});
}

bool Claims::IsNoted(const std::string& mark) { return FindNote(mark) != nullptr; }
bool Claims::IsAwaited(const std::string& mark) {
  const ClaimNote* note = FindNote(mark);
  return note && claims->onPaid.contains(note->id);
}
bool Claims::AreAwaited() { return !claims->asked.empty(); }

// A paid one whose number is higher than the record's count was paid into a record whose place another one took. One
// without a number that is listed was paid after the note was taken over from a backup, by an older game, which didn't
// count, or when this device had another name.
void Claims::AskAgain() {
  const BackendUser* user = BackendManager::User();
  if (!user || !AccountRecord::IsOfUser()) return;
  std::vector<ClaimNote> open;
  for (ClaimNote& note : Notes()) {
    if (note.player != user->UserId) continue;
    if (note.number > CountPaid()) note.number = 0;
    if (!note.number && IsListed(note.id)) note.number = CountAtLeastOne();
    if (!note.number) open.push_back(note);
  }
  if (open.empty() || !AccountRecord::IsNewest()) return;
  for (const ClaimNote& note : open) Ask(note);
}
