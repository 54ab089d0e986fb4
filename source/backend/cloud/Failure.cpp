#include "backend/cloud/Failure.h"

#include "backend/http/HttpRequest.h"
#include "engine/Json.h"

namespace {

// How the cloud refuses.
struct Refused {
  std::string message;
  void Describe(Fields& f) { f("message", message); }
};

}  // namespace

Failure FailureOf(const HttpAnswer& answer) {
  if (!answer.error.empty()) return {{answer.error}};
  if (!answer.HasFailed()) return answer.HoldsObject() ? Failure() : Failure{{"the answer is no object"}};
  Refused refused;
  Json::Read(answer.body, refused);
  const bool isFinal = answer.status == 400 || answer.status == 403 || answer.status == 413;
  return {{refused.message.empty() ? "status " + std::to_string(answer.status) : refused.message}, isFinal};
}
