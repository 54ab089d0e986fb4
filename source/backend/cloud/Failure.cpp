/*
 * Turns an answer into a Failure: an error on the way counts first, then a refusal, then a body
 * that is no object.
 */
#include "backend/cloud/Failure.h"

#include "backend/http/HttpRequest.h"
#include "engine/Json.h"

namespace {

// How the cloud refuses.
struct Refused {
  std::string message;
  int errorCode = 0;
  void Describe(Fields& f) { f("message", message)("errorCode", errorCode); }
};

}  // namespace

Failure FailureOf(const HttpAnswer& answer) {
  if (!answer.error.empty()) return {{answer.error}};
  if (!answer.HasFailed()) return answer.HoldsObject() ? Failure() : Failure{{"the answer is no object"}};
  Refused refused;
  Json::Read(answer.body, refused);
  const int code = refused.errorCode;
  // The code comes from the body, not from the status: a 403 whose body names no errorCode isn't
  // final.
  return {{refused.message.empty() ? "status " + std::to_string(answer.status) : refused.message},
          code,
          code == 400 || code == 403 || code == 413};
}
