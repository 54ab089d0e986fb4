// The windows and tooltips that every part of the game opens.

#include "foundation/RewardTexts.h"
#include "pilot/Sample.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WClaimReward.h"
#include "shell/windows/WConfirmation.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowManager.h"

// Members that aren't named here keep their defaults, so a new member of the window's data needs
// no change in this sample.
static const Sample info("info", [] {
  Windows().ShowInfo({.title = "Storm warning",
                      .message = "The vane turns north. Better take the washing in before it rains.",
                      .negButtonText = "Later",
                      .hasCloseButton = true});
});

// Both actions are empty, so neither answer sets off anything of the sample's own.
static const Sample question("question", [] {
  Windows().ShowWindow("AllScene/WConfirmation", WConfirmationData{.title = "Leave the garden?",
                                                                   .description = "What you have grown so far is lost.",
                                                                   .confirmAction = {},
                                                                   .declineAction = {},
                                                                   .confirmText = "Leave",
                                                                   .declineText = "Stay"});
});

// The text holds three rewards parted by bars, each with the amount before its kind, the same form
// that Pilot::Give takes.
static const Sample reward("reward", [] {
  Windows().ShowClaimReward(
      {.title = "", .rewardList = Utilities::ParseRegular("250 money|10 gem|2 hammer"), .actionType = "sample"});
});

// Opens three other samples in a row without waiting for one to be closed. They are looked up by
// name when this one runs, so a renamed sample has to be renamed here too; otherwise Sample::Open
// would take the old name for that of a window.
static const Sample stack("stack", [] {
  for (const char* one : {"info", "question", "reward"}) Sample::Open(one);
});

static const Sample loading("loading", [] { Windows().ShowLoading("Looking for the wind"); });

static const Sample tooltip("tooltip", [] {
  Tooltips().ShowTooltip("Weather vane", "Tells where the wind comes from.", {0, 2}, TooltipArrow::TOP, 400);
});
