/*
 * Sends a cloud a random word and the beginnings of the hashes of kept secrets, and reads the
 * proofs that come back. The same proof is then computed here for each session asked about, and
 * the first one found among them decides which session the callback gets. The secrets themselves
 * aren't part of the request.
 */
#include "backend/auth/KnownSession.h"

#include <algorithm>
#include <ranges>
#include <vector>

#include "backend/cloud/CloudAddress.h"
#include "backend/http/HttpClient.h"
#include "cloud/SecretProof.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/Vault.h"

namespace {

struct Question {
  std::string word = Vault::RandomId();
  std::vector<std::string> secrets;  // how their hashes begin
  void Describe(Fields& f) { f("word", word)("secrets", secrets); }
};

struct Proofs {
  std::vector<std::string> proofs;
  void Describe(Fields& f) { f("proofs", proofs); }
};

// Those used last come first. The game's own cloud has one address only.
std::vector<Session> Others(const std::string& realm) {
  std::vector<Session> others;
  if (realm == CloudAddress::own) return others;
  // Sessions::Keep appends, so going backwards lets the limit cut off the oldest.
  for (const Session& session : Sessions::All() | std::views::reverse)
    if (session.realm != CloudAddress::own && others.size() < SecretProof::mostAsked) others.push_back(session);
  return others;
}

std::optional<Session> FindProved(const std::vector<Session>& sessions, const Question& question,
                                  const HttpAnswer& answer) {
  Proofs known;
  Json::Read(answer.body, known);
  for (const Session& session : sessions) {
    // Each question has a new word, so a proof made for an earlier one doesn't match.
    const std::string proof = SecretProof::Of(question.word, answer.place, SecretProof::HashOf(session.secret));
    if (std::ranges::count(known.proofs, proof) > 0) return session;
  }
  return {};
}

}  // namespace

void KnownSession::Find(const std::string& address, const std::string& realm,
                        Callback<std::optional<Session>, Failure> onDone) {
  const std::vector<Session> sessions = Others(realm);
  if (sessions.empty()) return onDone({}, {});
  Question question;
  for (const Session& session : sessions)
    question.secrets.push_back(SecretProof::BeginningOf(SecretProof::HashOf(session.secret)));
  // The callback holds copies of the sessions and the question, as the locals may be gone when the
  // answer comes.
  HttpClient::Instance()->Send(
      {.address = address + "/accounts/known", .method = "POST", .body = Json::Write(question), .timeOut = 10},
      {HttpClient::Instance(), [sessions, question, onDone](const HttpAnswer& answer) {
         const Failure failure = FailureOf(answer);
         // A 404 without proofs in its body thus ends as no session, while a 503 is handed on as a
         // failure.
         const bool isRefused = failure.errorCode >= 400 && failure.errorCode < 500;  // by an older cloud
         if (failure && !isRefused) return onDone({}, failure);
         onDone(FindProved(sessions, question, answer), {});
       }});
}
