#pragma once

#include <string>

#include "backend/cloud/Failure.h"
#include "engine/Callback.h"
#include "foundation/CloudValue.h"

// Prizes that this device pays and whose mark lies in the cloud: presents, tournaments, the month's list, contests.
// One object for each kind, in the file of its feature, says how they are paid; the cloud has one of its own for what
// may be taken (cloud/Claim.h):
//   static const Claims presents("present", [](const std::string& details, const std::string&) { Give(details); });
//   presents.Take({.mark = "users/" + id + "/social/g/" + mail, .details = rewards}, {this, &WInbox::OnTaken});
//
// A claim is noted in the player's record before the cloud hears of it, and the cloud takes each mark once. The answer
// pays the prize, whether its window is still there or not. Without one the cloud is asked again later, also by the
// next run, or after a record was taken over from another device that hadn't got the prize: each record counts what
// every device has paid into it. So each prize comes once, whatever is tapped twice, lost on the way or killed.
class Claims {
 public:
  // Changes the player's record. All of it is saved together. `answer` is the feature's own, from the cloud.
  using Pay = void (*)(const std::string& details, const std::string& answer);
  Claims(const char* kind, Pay pay);

  struct Prize {
    std::string mark;
    CloudValues values = {};  // whatever else the cloud has to change, by whole paths
    std::string details = {};
  };
  // Tells once it's paid, or why not: then nothing has changed, or with a lost answer it may still come. Error 409 says
  // that another device took it. A second tap waits for the first.
  void Take(const Prize& prize, Callback<Failure> onPaid) const;
  // Whether it's on its way.
  static bool IsNoted(const std::string& mark);
  // Whether somebody who asked for it waits for the answer.
  static bool IsAwaited(const std::string& mark);
  // Whether the answer to any of them may come at any moment.
  static bool AreAwaited();

  // For the backend: when the cloud can be asked, and again when another record counts.
  static void AskAgain();

 private:
  const std::string kind;
};
