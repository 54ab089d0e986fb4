#include "pilot/SampleWindows.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "foundation/RewardTexts.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WClaimReward.h"
#include "shell/windows/WConfirmation.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowManager.h"

static const Registered<SampleWindows> registered;

void SampleWindows::Describe(Fields& f) { f.Operation<&SampleWindows::Open>("Open", this); }

void SampleWindows::OnCreate() { Core::Instance()->Init(); }

void SampleWindows::Open(std::string_view what) {
  if (what == "stack")
    for (const char* one : {"info", "question", "reward"}) Open(one);
  WindowManager& windows = *Core::Instance()->windowManager;
  TooltipManager& tooltips = *Core::Instance()->tooltipManager;
  if (what == "info")
    windows.ShowInfo({.title = "Storm warning",
                      .message = "The vane turns north. Better take the washing in before it rains.",
                      .negButtonText = "Later",
                      .hasCloseButton = true});
  if (what == "question")
    windows.ShowWindow("AllScene/WConfirmation", WConfirmationData{.title = "Leave the garden?",
                                                                   .description = "What you have grown so far is lost.",
                                                                   .confirmAction = {},
                                                                   .declineAction = {},
                                                                   .confirmText = "Leave",
                                                                   .declineText = "Stay"});
  if (what == "reward")
    windows.ShowClaimReward(
        {.title = "",
         .rewardList = Utilities::ParseRegular("250 money|10 gem|2 hammer", ParseRegularFormat::NormalWithAmount),
         .actionType = "sample"});
  if (what == "loading") windows.ShowLoading("Looking for the wind");
  if (what == "tooltip")
    tooltips.ShowTooltip("Weather vane", "Tells where the wind comes from.", {0, 2}, TooltipArrow::TOP, 400);
}
