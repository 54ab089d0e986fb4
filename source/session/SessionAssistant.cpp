#include "session/SessionAssistant.h"

#include "engine/Classes.h"
#include "session/GameStatus.h"
#include "session/SessionInfo.h"

static const Registered<SessionAssistant> registered;

void SessionAssistant::Describe(Fields&) {}
void SessionAssistant::OnCreate() {}
void SessionAssistant::OnFirstFrame() {}
void SessionAssistant::OnFrame() {}
void SessionAssistant::OnPause(bool) {}
void SessionAssistant::OnDestroy() {}

void SessionAssistant::StartSession(const LevelDesign& design) {
  GameStatus::Instance().NewGameSession();
  StartSession(std::make_shared<SessionInfo>(design));
}

void SessionAssistant::StartSession(std::shared_ptr<SessionInfo> session) {
  if (!session) session = std::make_shared<SessionInfo>(*LevelDesign::selected.Share());
  SessionInfo::current = std::move(session);
  SessionInfo::current->rule->Run();
}

void SessionAssistant::Lose() {}
void SessionAssistant::ShowTournamentOnLoseInfo() {}
