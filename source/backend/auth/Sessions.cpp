#include "backend/auth/Sessions.h"

#include <algorithm>

#include "backend/cloud/CloudAddress.h"
#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Vault.h"

void Session::Describe(Fields& f) {
  f("realm", realm)("id", id)("name", name)("providers", providers)("secret", secret)("isNew", isNew);
}

namespace {

std::string File() { return Files::Data() + "/cloud.session"; }

// Each start keeps what it has found, and a slow disk would hold up its picture.
void Write(const std::vector<Session>& sessions) {
  const std::string text = Json::Write(sessions);
  std::string kept;
  if (sessions.empty())
    Files::Delete(File());
  else if ((Vault::Load(File(), kept) != Vault::Result::Ok || kept != text) && !Vault::Store(File(), text))
    Log::Error("[Sessions] The session can't be kept");
}

Session At(const std::string& realm, Session session) {
  session.realm = realm;
  return session;
}

// By this the addresses of one cloud are known: only one that has proved itself gets another's (KnownSession.h). Ids
// prove nothing, since each cloud chooses those that it answers. None is empty.
std::string SecretAt(const std::string& realm, const std::vector<Session>& sessions) {
  const auto found = std::ranges::find(sessions, realm, &Session::realm);
  return found == sessions.end() ? "" : found->secret;
}

}  // namespace

std::vector<Session> Sessions::All() {
  std::vector<Session> sessions;
  std::string text;
  if (Vault::Load(File(), text) != Vault::Result::Ok) return sessions;
  if (text.starts_with('{')) text = "[" + text + "]";  // older versions kept only one
  if (!Json::Read(text, sessions).empty()) return {};
  for (Session& session : sessions) session.realm = CloudAddress::Spell(session.realm);  // theirs are spelt as typed
  std::erase_if(sessions, [](const Session& session) { return session.secret.empty(); });
  return sessions;
}

std::optional<Session> Sessions::Of(const std::string& realm) {
  for (const Session& session : All())
    if (session.realm == realm) return session;
  return {};
}

// The newest stands last.
void Sessions::Keep(const Session& session) {
  std::vector<Session> sessions = All();
  const std::string before = SecretAt(session.realm, sessions);
  std::erase_if(sessions, [&](const Session& kept) {
    return kept.realm == session.realm || (kept.realm.empty() && kept.secret == session.secret);  // has found its cloud
  });
  for (Session& kept : sessions)
    if (kept.secret == before) kept = At(kept.realm, session);
  sessions.push_back(session);
  Write(sessions);
}

void Sessions::Forget(const std::string& realm) {
  std::vector<Session> sessions = All();
  std::erase_if(sessions, [left = SecretAt(realm, sessions)](const Session& kept) { return kept.secret == left; });
  Write(sessions);
}

void Sessions::SetAside(const std::string& realm) {
  std::vector<Session> sessions = All();
  for (Session& kept : sessions)
    if (kept.realm == realm) kept.realm.clear();
  Write(sessions);
}
