#include "board/DeepLevelEdges.h"

#include "board/Project.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "session/SessionInfo.h"

static const Registered<DeepLevelEdges> registered;

void DeepLevelEdges::Describe(Fields& f) { f("top", top)("bottom", bottom); }

void DeepLevelEdges::Initialize() {
  Project::onLevelStart.Add(this, &DeepLevelEdges::OnLevelStart);
  Project::onLevelEnd.Add(this, &DeepLevelEdges::OnLevelEnd);
}

void DeepLevelEdges::OnLevelStart() { StartRoutine(FollowWindow()); }

void DeepLevelEdges::OnLevelEnd() {
  StopRoutines();
  top->SetActive(false);
  bottom->SetActive(false);
}

Routine<> DeepLevelEdges::FollowWindow() {
  const auto follow = [this](bool immediate) {
    const area& window = SessionInfo::current->activeArea;
    const bool isTopThere = MoveEdge(top, static_cast<float>(window.up() + 1), immediate);
    return MoveEdge(bottom, static_cast<float>(window.down()), immediate) && isTopThere;
  };
  follow(true);
  while (true) {
    const area seen = SessionInfo::current->activeArea;
    co_await While([seen] { return SessionInfo::current->activeArea == seen; });
    while (!follow(false)) co_await NextFrame();
  }
}

bool DeepLevelEdges::MoveEdge(SceneObject* edge, float row, bool immediate) {
  constexpr float cellsPerSecond = 9;
  const float cell = Project::main->slot_offset;
  const Vector2 target{0, row * cell};
  edge->SetPosition(immediate ? target
                              : MoveTowards(edge->Position(), target, cellsPerSecond * cell * Clock::RealFrameTime()));
  return edge->Position() == target;
}
