#include "backend/auth/Sessions.h"

#include <algorithm>
#include <utility>

#include "backend/cloud/CloudAddress.h"
#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Vault.h"

namespace {

struct Kept : Session {
  void Describe(Fields& f) {
    f("realm", realm)("id", id)("name", name)("providers", providers)("secret", secret)("isNew", isNew);
  }
};

std::string File() { return Files::Data() + "/cloud.session"; }

std::vector<Kept> Read() {
  std::vector<Kept> sessions;
  std::string text;
  if (Vault::Load(File(), text) != Vault::Result::Ok) return sessions;
  if (text.starts_with('{')) text = "[" + text + "]";  // older versions kept only one
  if (!Json::Read(text, sessions).empty()) return {};
  for (Kept& session : sessions) session.realm = CloudAddress::Spell(session.realm);  // theirs are spelt as typed
  return sessions;
}

void Write(const std::vector<Kept>& sessions) {
  if (sessions.empty())
    Files::Delete(File());
  else if (!Vault::Store(File(), Json::Write(sessions)))
    Log::Error("[Sessions] The session can't be kept");
}

Kept At(const std::string& realm, Session session) {
  session.realm = realm;
  return {std::move(session)};
}

// Who is signed in there; nobody has an empty id.
std::string PlayerAt(const std::string& realm, const std::vector<Kept>& sessions) {
  const auto found = std::ranges::find(sessions, realm, &Kept::realm);
  return found == sessions.end() ? "" : found->id;
}

}  // namespace

std::vector<Session> Sessions::All() {
  const std::vector<Kept> sessions = Read();
  return {sessions.begin(), sessions.end()};
}

std::optional<Session> Sessions::Of(const std::string& realm) {
  for (const Session& session : Read())
    if (session.realm == realm && !session.secret.empty()) return session;
  return {};
}

// The newest stands last.
void Sessions::Keep(const Session& session) {
  std::vector<Kept> sessions = Read();
  const std::string before = PlayerAt(session.realm, sessions);
  std::erase_if(sessions, [&](const Kept& kept) {
    return kept.realm == session.realm || (kept.realm.empty() && kept.id == session.id);  // it has found its cloud
  });
  for (Kept& kept : sessions)
    if (kept.id == before) kept = At(kept.realm, session);
  sessions.push_back({session});
  Write(sessions);
}

void Sessions::Forget(const std::string& realm) {
  std::vector<Kept> sessions = Read();
  std::erase_if(sessions, [player = PlayerAt(realm, sessions)](const Kept& kept) { return kept.id == player; });
  Write(sessions);
}

void Sessions::SetAside(const std::string& realm) {
  std::vector<Kept> sessions = Read();
  for (Kept& kept : sessions)
    if (kept.realm == realm) kept.realm.clear();
  Write(sessions);
}
