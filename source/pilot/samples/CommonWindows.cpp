// The windows and tooltips that every part of the game opens.

#include "foundation/RewardTexts.h"
#include "pilot/Sample.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WClaimReward.h"
#include "shell/windows/WConfirmation.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowManager.h"

static const Sample info("info", [] {
  Core::Instance()->windowManager->ShowInfo(
      {.title = "Storm warning",
       .message = "The vane turns north. Better take the washing in before it rains.",
       .negButtonText = "Later",
       .hasCloseButton = true});
});

static const Sample question("question", [] {
  Core::Instance()->windowManager->ShowWindow("AllScene/WConfirmation",
                                              WConfirmationData{.title = "Leave the garden?",
                                                                .description = "What you have grown so far is lost.",
                                                                .confirmAction = {},
                                                                .declineAction = {},
                                                                .confirmText = "Leave",
                                                                .declineText = "Stay"});
});

static const Sample reward("reward", [] {
  Core::Instance()->windowManager->ShowClaimReward(
      {.title = "", .rewardList = Utilities::ParseRegular("250 money|10 gem|2 hammer"), .actionType = "sample"});
});

static const Sample stack("stack", [] {
  for (const char* one : {"info", "question", "reward"}) Sample::Open(one);
});

static const Sample loading("loading", [] { Core::Instance()->windowManager->ShowLoading("Looking for the wind"); });

static const Sample tooltip("tooltip", [] {
  Core::Instance()->tooltipManager->ShowTooltip("Weather vane", "Tells where the wind comes from.", {0, 2},
                                                TooltipArrow::TOP, 400);
});
