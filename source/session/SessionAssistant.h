#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/RunState.h"
#include "foundation/kit/ComponentAssistant.h"

class Button;
class CPanel;
class SessionInfo;
class WLevelFailed;
class WProgressLoseInfo;
struct LevelDesign;

// Leads the level's scene: starts sessions, covers the board with pages and takes them away, and
// knows the two ways out of a level, trying again and going home.
class SessionAssistant final : public ComponentAssistant<SessionAssistant> {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnDestroy() override;

  // --- Sessions
  void StartSession(const LevelDesign& design);
  // Without one, a new one of the selected design.
  void StartSession(std::shared_ptr<SessionInfo> session);
  void StartSelected() { StartSession(nullptr); }
  // The board has appeared.
  static inline RunState<bool> fieldCreated;

  // --- Pages over the board. Buttons call these; at a wrong moment nothing happens.
  void Pause();
  void ShowHelperWindow();
  void ShowFeedbackWindow();
  void Lose();
  void ShowTournamentOnLoseInfo();
  // Sells the booster that the field's offer shows.
  void ShowStore();
  // Back to the board, where chips then settle first.
  void Continue();
  bool paused = false;
  // Those that do so. At a wrong moment they shake.
  std::vector<Ref<Button>> coveringButtons;
  Ref<WLevelFailed> windowFailed;
  Ref<WProgressLoseInfo> ProgressLoseWindow;

  // --- Ways out
  void RestartLevel();
  // From the pause page, after a question.
  void Leave();
  void Quit();
  // Takes the board and its session away.
  void RemoveSession();
  void PlayNextLevel();
  bool isQuitting = false;

  void SkipCompleteBonusAnim();
  void CheatComplete();
  // "ads_coin" doubles the coins of a won level.
  void OnButtonClick(std::string_view name);

 private:
  void AddDebugCommands();
  void PlayLevelMusic();
  void SortBoard(bool covered);
  Routine<> ShowCoveringPage(std::string page);
  // A tap on a page has led back to the board, or does now.
  bool IsComingBack() const;
  Routine<> ShowField();
  Routine<> RaiseBoard(Ref<CPanel> page);
  RunningRoutine comingBack, raising;
  bool hasLeftPage = false;  // the one that covers the board, for the one before
  Routine<> ShowPreviousPage();
  Routine<> RestartOnceAtRest();
  Routine<> ShowNextLevel();
  void OnCoinsDoubled();
};
