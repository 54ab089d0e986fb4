#pragma once

#include <string>

#include "engine/Callback.h"
#include "shell/account/RecordChoice.h"

struct Failure;
struct PlayerParts;

// Brings the player's record on this device and the copy in the cloud of the signed-in account together.
// Title, Play and settings all come here.
//
// The record knows to which account it belongs. Who signs in to another one first gets that one's copy:
// until then nothing of this record is sent there or held for it, however long the player plays on.
//
// Several devices may play with one account. Each write names those that it may follow (KnownWrites.h), so the cloud
// refuses what comes from a device that hasn't heard of another's. That one reads the copy then, and RecordChoice says
// who goes on. If that is the player, what was done here waits until the answer (TwoGames.h).
namespace AccountRecord {

// Whether what changes belongs to who is signed in.
bool IsOfUser();
// Whether nobody has played on with the account elsewhere since this device did: else what waits here would go
// over it. When this isn't known yet, the cloud is asked, and what waits is sent if it may. An anonymous account
// lives on one device.
bool IsNewest();
// Another device is ahead: the player goes on from there as soon as the title is reached.
bool IsBehind();
// The game that ran here ended for that, and the player isn't told yet. Asked once.
bool WasInterrupted();
// That isn't known any more: the connection was lost.
void Doubt();
// The same, and the cloud is asked at once: the app was asleep, or another device has written.
void LookAgain();
// The cloud has refused a write, since it has another state than this device knows.
void OnRefused();
// A new account takes over what was played so far. Tells when it's filled.
void Adopt(Callback<Failure> onFilled);

// Whose record counts when that account's copy and this record meet.
RecordChoice Compare(const PlayerParts& copy, const std::string& account, bool prefersCloud);
// Does what was decided between this record and the copy, which was just read. Takes the copy over or
// keeps this record, fills what is still empty, and sends what the copy lacks. A failure when the copy can't
// be used: then nothing has changed.
Failure Settle(const PlayerParts& copy, const RecordChoice& choice);
// The anonymous account has become one of a provider: the record stays, and is sent whole.
void OnLinked();

}  // namespace AccountRecord
