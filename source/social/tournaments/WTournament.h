#pragma once

#include <memory>
#include <string>
#include <vector>

#include "backend/cloud/Failure.h"
#include "engine/Tween.h"
#include "shell/windows/WindowBase.h"
#include "social/tournaments/TournamentRecords.h"

class Button;
class Image;
class ScrollView;
class Slider;
class Text;
class TournamentData;
class TournamentListItem;
class TournamentProgressPoints;

// A tournament, as far as it is: what can be won and what has to be done before, the ranking while it runs, and the
// result that the player takes. It follows the clock, also while it's open.
class WTournament final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& id) override;
  void OnFirstFrame() override;
  void OnWindowOpen() override;
  void OnWindowReactivated() override;
  void OnWindowClosed() override;
  void OnButtonClick(std::string_view name) override;

 private:
  enum class View { None, Countdown, Entry, Closed, Ranking, Ranked, Result };

  // --- What it shows (WTournament.cpp)
  View ViewNow() const;
  void UpdateTimer();
  void UpdateView();
  void ShowPage(SceneObject* page);
  float PageScale() const;
  void ShowPrizes();
  void ShowRequirement();
  // What the window says to who isn't in the race. `asked` has to be done first.
  std::string Invitation(const TournamentGameCondition* asked) const;
  void ShowEntryButton(bool isReady);
  void ShowPlaces();
  void ShowLadder();
  static Routine<> Swing(Ref<SceneObject> shield);
  void Decorate() const;
  void PlaceFlags(const SceneObject& page) const;
  void ShowHelp();
  void Tell(const std::string& text) const;

  // --- Joining (WTournamentEntry.cpp)
  bool CanPay() const;
  void ExplainEntry();
  void EnterTournament();
  void OnEntered(const std::string& error);
  void ChangeView();

  // --- The ranking (WTournamentRanking.cpp)
  void Load();
  void OnLoaded();
  void ShowRanking();
  Routine<> ShowRise(int before);
  SceneObject* OwnRow() const;
  void ShowPlayers(TournamentListItem& first, SceneObject& line) const;

  // --- What newcomers learn (WTournamentLessons.cpp)
  bool IsFirstTime() const;
  Routine<> ShowWay();
  static void ShowProfile();

  // --- The end (WTournamentResult.cpp)
  void ShowResult();
  Routine<> ShowOwnPlace();
  void Claim();
  void OnClaimed(Failure failure);
  void Share();

  Ref<SceneObject> entryPage, rankingPage, resultPage, ladder, popUp, confetti, rays;
  Ref<SceneObject> leftFlag, rightFlag;  // when coupons can be won
  Ref<Text> timeLeft;
  Ref<Image> prizeBackground;
  Ref<SceneObject> grandPrize, prizePanel, rollArrow;
  Ref<SceneObject> prizeBoard;  // in the middle, unless the places stand below it
  Ref<SceneObject> places;
  Ref<Image> requirement;
  Ref<SceneObject> lock;
  Ref<Text> description;
  Ref<Slider> requirementBar;
  Ref<Button> enterButton;
  Ref<SceneObject> hint, badge, wayIn, wayOut;
  Ref<Image> emblem;
  Ref<Text> leagueName;
  Ref<TournamentListItem> firstRank, resultFirst;
  Ref<ScrollView> ranking, result;
  Ref<SceneObject> row, resultRow, spinner, check;
  Ref<TournamentProgressPoints> progressPoints;
  Ref<Button> claimButton;

  std::shared_ptr<TournamentData> tournament;  // it's gone from the manager before this has closed
  View view = View::None;
  bool hasFetchedData = false;
  bool isEnteringTournament = false;
  Tween patience;  // with the answer to that
  bool isClaiming = false;
  TournamentLeague league = {};  // the player's, until the result moves it
  bool hasChangedPopUp = false;
  bool isRolledUp = false;
  bool hasShownWay = false;
};
