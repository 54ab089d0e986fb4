/*
 * Plays a level design to its end by stepping the engine a sixtieth of a second at a time. Play
 * sets up a session and then alternates: RunUntilTurn runs frames until a move is possible, and
 * CasualPlayer makes one, while the Game record collects moves, waits and score. The scene is
 * built once in the constructor and serves each game, so Clear has to empty it before the next
 * Play.
 */
#include "pilot/LevelPlayer.h"

#include <optional>

#include "board/GameStatus.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/bombs/IChipMix.h"
#include "engine/Engine.h"
#include "engine/Random.h"
#include "engine/Templates.h"
#include "foundation/kit/Content.h"
#include "session/FieldAssistant.h"
#include "session/levelend/CompleteBonus.h"
#include "session/rules/LevelRule.h"

namespace {
constexpr float step = 1 / 60.f;
constexpr float patience = 60;    // seconds of game time without a turn
constexpr float longestMove = 5;  // from the move until the board goes on; some show themselves first
}  // namespace

LevelPlayer::LevelPlayer(std::string dataFolder, CasualPlayer::Manner manner) {
  player.manner = manner;
  Engine::Start({.dataFolder = std::move(dataFolder)});
  SceneObject* scene = Templates::Make("Board/Project");
  scene->Add<FieldAssistant>();
  auto* templates = scene->Add<Content>();
  templates->list = "Board/Templates";
  templates->Initialize();
  Engine::Frame(step);  // what a scene draws by chance at its start belongs to no game
}

LevelPlayer::~LevelPlayer() { Engine::Stop(); }

// The result stays Stuck unless RunUntilTurn meets a win or a loss, so running out of patience or
// getting an empty move needs no code of its own.
LevelPlayer::Game LevelPlayer::Play(const LevelDesign& design, std::uint64_t seed) {
  Random::Seed(seed);
  *Project::randomSeed = Random::Range(9, 999);
  GameStatus::Instance().NewGameSession();
  SessionInfo::current = std::make_shared<SessionInfo>(design);
  SessionInfo::current->settings.allowsToSave = false;
  SessionInfo::current->rule->Run();

  Game game;
  while (RunUntilTurn(game) && SessionInfo::current->rule->GetMode() == PlayingMode::Wait) {
    const std::string move = player.Move();
    if (move.empty()) break;
    game.moves.push_back(move);
  }
  Clear();
  return game;
}

bool LevelPlayer::RunUntilTurn(Game& game) {
  const SessionInfo& session = *SessionInfo::current.Share();
  // Right after a move the mode can still be Wait. So a turn counts only once another mode has
  // been seen, or after longestMove seconds; before the first move there is nothing to wait for.
  bool isMoveDone = game.moves.empty(), isMix = false;
  std::optional<float> fall;  // when chips began to fall
  for (float time = 0; time < patience; time += step) {
    Engine::Frame(step);
    ++game.frames;
    isMix |= !ILiveContent::GetAll<IChipMix>().empty();
    if (!fall && session.rule->GetMode() == PlayingMode::Gravity) fall = time;
    if (!session.isPlaying) continue;
    game.score = session.GetScore();
    game.movesLeft = session.GetMovesCount();
    const PlayingMode mode = session.rule->GetMode();
    if (mode != PlayingMode::Wait)
      isMoveDone = true;
    else if (isMoveDone || time > longestMove) {
      if (!game.moves.empty()) game.waits.push_back(time);
      // With a fall at 1.5 s and the turn at 4 s this notes 2.5; if no fall was seen it notes 0.
      if (isMix) game.waitsAfterMixes.push_back(time - fall.value_or(time));
      return true;
    }
    if (mode == PlayingMode::YouLose) {
      game.end = End::Lost;
      return false;
    }
    // Before the player gets anything for it.
    const bool hasBonus = session.design.bonus && !(session.rule->bonus && session.rule->bonus->IsComplete());
    // The win is final only when the design has no bonus or the rule's bonus is complete; until
    // then frames go on.
    if (mode == PlayingMode::Bonus && !hasBonus) {
      game.end = End::Won;
      game.movesLeft = session.moveLeftBeforeBonus;
      return false;
    }
  }
  return false;
}

void LevelPlayer::Clear() {
  SessionInfo::current->rule->StopRoutines();
  Project::ClearDelegates();
  FieldAssistant::main->RemoveField();
  Engine::Frame(step);
  SessionInfo::current = nullptr;
}
