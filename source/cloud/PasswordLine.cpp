/*
 * Runs one check at a time beside the cloud's thread. Add queues a request under its address,
 * CheckNext starts a check, and EndCheck answers the request and calls CheckNext again. A request
 * may be gone when its turn comes; then it is passed over.
 */
#include "cloud/PasswordLine.h"

#include <algorithm>

#include "cloud/Limits.h"
#include "cloud/PasswordCheck.h"
#include "cloud/Refusal.h"

void PasswordLine::Add(const std::shared_ptr<Exchange>& exchange) {
  guesses[exchange->request.sender].push_back(exchange);
  // The new request is already counted, so it may be the one that is dropped.
  if (++guessCount > Limits::guesses) DropGuess();
  CheckNext();
}

// Of the address with most of them the last.
void PasswordLine::DropGuess() {
  // Whoever sends the most loses a place, not the others.
  const auto most = std::ranges::max_element(guesses, {}, [](const auto& each) { return each.second.size(); });
  const auto last = Exchange::Find(most->second.back());
  most->second.pop_back();
  if (most->second.empty()) guesses.erase(most);
  --guessCount;
  if (!last) return;
  last->answer = ToAnswer(Refusal{503, "too many are waiting"});
  goOn(*last);
}

void PasswordLine::CheckNext() {
  while (!isChecking && !guesses.empty()) {
    // Takes the next address after the last one, also when that has no queue left: after b comes
    // c, then a again.
    auto next = guesses.upper_bound(lastGuesser);
    if (next == guesses.end()) next = guesses.begin();
    lastGuesser = next->first;
    const Exchange::Waiting waiting = next->second.front();
    next->second.pop_front();
    if (next->second.empty()) guesses.erase(next);
    --guessCount;
    const auto exchange = Exchange::Find(waiting);
    if (!exchange) continue;
    // The last one of that address may have been wrong.
    if (!exchange->answer) exchange->Try([&] { exchange->request.check = cloud.CheckFor(exchange->request); });
    // An answer at this point means that no check is needed, so the line moves on at once.
    if (exchange->answer) {
      goOn(*exchange);
      continue;
    }
    isChecking = true;
    beside.Do([check = exchange->request.check] { check->Run(); }, [this, waiting] { EndCheck(waiting); });
  }
}

void PasswordLine::EndCheck(const Exchange::Waiting& waiting) {
  // Has to come first, or CheckNext below would start nothing.
  isChecking = false;
  if (const auto exchange = Exchange::Find(waiting)) {
    if (!exchange->answer) exchange->Try([&] { exchange->answer = cloud.Respond(exchange->request); });
    goOn(*exchange);
  }
  CheckNext();
}
