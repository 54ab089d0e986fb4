/*
 * Opens a window with one shop pack, at most once a run, and leads from its button to the shop's
 * special category.
 */
#include "freedecor/contest/WDesignContestOffer.h"

#include "economy/shop/ShopCard.h"
#include "economy/shop/ShopData.h"
#include "economy/shop/WShop.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/RunState.h"
#include "foundation/SaveManager.h"
#include "freedecor/contest/VotingService.h"
#include "services/WrapperClass.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WDesignContestOffer>;

void WDesignContestOffer::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("card", card);
}

void WDesignContestOffer::Offer() {
  static RunState<bool> wasShown;
  const VotingService& service = *VotingService::Instance();
  const VotingSetting* contest = service.Visible();
  // The help comes first: until hasSeenDesignContestHelp is set, no offer opens. wasShown takes
  // the result of Open, so an attempt that opens nothing leaves the offer for a later call.
  if (*wasShown || !contest || contest->PhaseNow() != Phase::SUBMISSION || !service.Own() ||
      !SaveManager::privateData().hasSeenDesignContestHelp)
    return;
  *wasShown = HomePopUp::Open("Decor/WDesignContestOffer");
}

void WDesignContestOffer::OnFirstFrame() {
  // If the shop doesn't know the pack, the card stays as it is.
  if (const ShopDataRow* pack = ShopData::Find("dreamvaza_pack_2")) card->UpdateView(*pack);
  WrapperClass::LogEvent("Show DesignContest Offer");
}

void WDesignContestOffer::OnButtonClick(std::string_view) {
  CloseWindow();
  WrapperClass::LogEvent("DesignContest Offer Impression");
  WShop::OpenAt(ShopCategories::Special);
}
