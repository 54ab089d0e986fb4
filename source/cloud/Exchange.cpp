/*
 * Turns what an act throws into the request's answer, and finds an exchange again only while it
 * waits for its turn.
 */
#include "cloud/Exchange.h"

#include "cloud/Refusal.h"
#include "engine/Log.h"

void Exchange::Try(const std::function<void()>& act) {
  try {
    act();
  } catch (const Refusal& refusal) {
    answer = ToAnswer(refusal);
  } catch (const std::exception& fault) {
    // The details go to the log, not to the client.
    Log::Error("[CloudServer] " + std::string(fault.what()));
    answer = ToAnswer(Refusal{500, "the cloud made a mistake"});
  }
}

std::shared_ptr<Exchange> Exchange::Find(const Waiting& waiting) {
  const std::shared_ptr<Exchange> exchange = waiting.lock();
  return exchange && exchange->isWaiting ? exchange : nullptr;
}
