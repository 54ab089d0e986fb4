/*
 * Lets libcurl's URL parser take a typed address apart and put it together again, so that
 * different spellings of one address come out the same.
 */
#include "backend/cloud/CloudAddress.h"

#include <curl/curl.h>

#include <memory>

#include "foundation/DataTexts.h"

namespace {

using AddressParts = std::unique_ptr<CURLU, decltype(&curl_url_cleanup)>;

std::string PartOf(const AddressParts& parts, CURLUPart part) {
  char* text = nullptr;
  // curl_url_get allocates the text, so it's copied and then freed; a missing part gives an empty
  // string.
  if (curl_url_get(parts.get(), part, &text, CURLU_NO_DEFAULT_PORT) != CURLUE_OK) return {};
  std::string copy(text);
  curl_free(text);
  return copy;
}

}  // namespace

std::string CloudAddress::Spell(const std::string& typed) {
  const AddressParts parts(curl_url(), curl_url_cleanup);
  if (typed == own || curl_url_set(parts.get(), CURLUPART_URL, typed.c_str(), CURLU_GUESS_SCHEME) != CURLUE_OK)
    return typed;
  curl_url_set(parts.get(), CURLUPART_HOST, Utilities::ToLower(PartOf(parts, CURLUPART_HOST)).c_str(), 0);
  std::string address = PartOf(parts, CURLUPART_URL);
  address.erase(address.find_last_not_of('/') + 1);
  return address;
}
