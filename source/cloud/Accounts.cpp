/*
 * Keeps accounts, ways of signing in, secrets and tokens as entries of one store, told apart by
 * the beginnings of their keys. A way's entry leads to an account's id and, where passwords are
 * asked, holds a hash behind it. SignIn and Link look for the person through these entries and let
 * Add write a new way. WithSecret then makes a secret and WithToken a token that belongs to it.
 * WhoHas goes back from a token to the id, and asks for the secret's entry each time, so that
 * taking away a secret ends its tokens.
 */
#include "cloud/Accounts.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <nlohmann/json.hpp>
#include <sstream>

#include "cloud/PasswordCheck.h"
#include "cloud/Refusal.h"
#include "cloud/SecretProof.h"
#include "cloud/Store.h"
#include "engine/Vault.h"

namespace {

constexpr std::string_view secrets = "secret/";
constexpr std::array providers{"facebook", "apple", "google"};  // at which names have passwords

std::string SecretKey(const std::string& secret) { return std::string(secrets) + SecretProof::HashOf(secret); }
std::string TokenKey(const std::string& token) { return "token/" + Vault::Sha256(token); }
// Lists of keys: the tokens that came with a secret, and an account's secrets.
std::string TokensOf(const std::string& secretKey) { return "tokens/" + secretKey.substr(secretKey.find('/') + 1); }
// These keys differ from those of single secrets in the seventh letter, "s" instead of "/", so the
// ranges that Prove searches don't meet the lists.
std::string SecretsOf(const std::string& id) { return "secrets/" + id; }

// A list is one text with white space between its keys, so a key with a space in it would come
// back as two. A missing list reads like an empty one.
std::vector<std::string> KeysIn(Store& store, const std::string& list) {
  std::istringstream text(store.Get(list).value_or(""));
  return {std::istream_iterator<std::string>(text), {}};
}

void SetKeys(Store& store, const std::string& list, const std::vector<std::string>& keys) {
  std::string text;
  for (const std::string& key : keys) text += key + " ";
  store.Set(list, text);
}

// Those from long before would pile up. Gives which of them go, now that this one was used.
std::vector<std::string> KeepLast(Store& store, const std::string& list, const std::string& used, std::size_t most) {
  std::vector<std::string> keys = KeysIn(store, list);
  // It's the last one already, so the order stays and nothing has to be written.
  if (!keys.empty() && keys.back() == used) return {};
  // Taken out and put at the end, each key is there once, and the one that wasn't used for longest
  // stands in front.
  std::erase(keys, used);
  keys.push_back(used);
  // With 11 keys and at most 10, this is the second key: ten stay and the oldest is given back.
  // With fewer keys than `most` it's the beginning, and none goes.
  const auto first = keys.end() - static_cast<std::ptrdiff_t>(std::min(keys.size(), most));
  SetKeys(store, list, {first, keys.end()});
  return {keys.begin(), first};
}

}  // namespace

std::string (*Accounts::newId)() = [] { return Vault::RandomId().substr(0, 28); };

nlohmann::json Accounts::Describe(const std::string& id) const {
  const auto account = store.Get("account/" + id);
  if (!account) throw Refusal{401, "there is no such account"};
  return nlohmann::json::parse(*account);
}

// A game has one token at a time, and each device of a player one secret.
nlohmann::json Accounts::WithToken(nlohmann::json account, const std::string& secret, std::int64_t now) {
  constexpr std::size_t mostTokens = 5, mostSecrets = 10;
  const std::string token = Vault::RandomId(), id = account["id"], key = SecretKey(secret);
  // Three words in the order in which WhoHas reads them: end, id, key of the secret. The end is in
  // milliseconds, 3,600,000 after now.
  store.Set(TokenKey(token), std::to_string(now + tokenSeconds * 1000) + " " + id + " " + key);
  for (const std::string& old : KeepLast(store, TokensOf(key), TokenKey(token), mostTokens)) store.Delete(old);
  // An eleventh secret ends the one in front of the list, with its tokens. The one just used
  // stands last and so can't be hit.
  for (const std::string& old : KeepLast(store, SecretsOf(id), key, mostSecrets)) End(old);
  account["token"] = token;
  account["seconds"] = tokenSeconds;
  return account;
}

nlohmann::json Accounts::WithSecret(nlohmann::json account, std::int64_t now) {
  const std::string secret = Vault::RandomId() + Vault::RandomId();
  // Renew finds the account by this entry, and the secret's tokens count only as long as it's
  // there.
  store.Set(SecretKey(secret), account["id"].get<std::string>());
  account["secret"] = secret;
  return WithToken(std::move(account), secret, now);
}

nlohmann::json Accounts::SignUp(std::int64_t now) {
  const std::string id = newId();
  const nlohmann::json account{{"id", id}, {"name", ""}, {"providers", nlohmann::json::array()}};
  store.Set("account/" + id, account.dump());
  return WithSecret(account, now);
}

// --- Ways in

Accounts::Way Accounts::OfProvider(const std::string& provider, const std::string& account) {
  // With a slash allowed, "a" and "b/c" would make the same key as "a/b" and "c".
  const auto isPlain = [](const std::string& text) {
    return !text.empty() && text.size() <= 100 && text.find('/') == text.npos;
  };
  if (!isPlain(provider) || !isPlain(account)) throw Refusal{400, "no such account of a provider"};
  return {"identity/" + provider + "/" + account, provider, account};
}

// Large and small letters are the same address; accounts of older versions keep theirs as it was typed.
Accounts::Way Accounts::OfEmail(const std::string& email) const {
  // Without an @ this is npos, which the next line refuses as too great, also for an empty text,
  // where size() - 1 wraps around to the same number. "a@" is refused, too: 1 >= 1.
  const std::size_t at = email.find('@');
  if (at == 0 || at >= email.size() - 1 || email.size() > 254) throw Refusal{400, "that is no e-mail address"};
  if (store.Get("email/" + email)) return {"email/" + email, "email", ""};
  std::string small = email;
  // 'A' is 0x41 and becomes 0x61, 'a'. Bytes outside A to Z stay as they are.
  for (char& c : small)
    if (c >= 'A' && c <= 'Z') c = static_cast<char>(c | 0x20);
  return {"email/" + small, "email", ""};
}

Accounts::Known Accounts::Find(const Way& way) const {
  const auto known = store.Get(way.key);
  if (!known) return {};
  // For "abc xyz" this is 3, so the id is "abc" and the hash begins at 4. Without a space it's the
  // size of the text: all of it is the id, and the hash is empty.
  const std::size_t end = std::min(known->find(' '), known->size());
  return {known->substr(0, end), known->substr(std::min(end + 1, known->size()))};
}

PasswordCheck Accounts::CheckFor(const Way& way, const std::string& password) const {
  if (password.size() < 8 || password.size() > 200) throw Refusal{400, "a password has 8 to 200 characters"};
  std::vector<std::string> known;
  if (const Known own = Find(way); !own.id.empty())
    known.push_back(own.hash);
  else
    for (const Known& namesake : Namesakes(way)) known.push_back(namesake.hash);
  // Ways that were added without a password have an empty hash, which isn't one to compare with.
  std::erase(known, "");
  return {password, known};
}

std::vector<Accounts::Known> Accounts::Namesakes(const Way& way) const {
  std::vector<Known> found;
  // Ways by e-mail have no name and so no namesakes. The way's own provider is asked as well, but
  // callers come here only when it doesn't know the name.
  for (const char* provider : providers)
    if (const Known known = way.name.empty() ? Known() : Find(OfProvider(provider, way.name)); !known.id.empty())
      found.push_back(known);
  return found;
}

// Without passwords a name proves nothing: then each provider has accounts of its own.
Accounts::Known Accounts::FindPerson(const Way& way, const PasswordCheck* check) const {
  const Known known = Find(way);
  if (!check || !known.id.empty()) return known;
  const std::vector<Known> namesakes = Namesakes(way);
  // Namesakes may be different accounts, from times without passwords: the one whose password was
  // given is meant.
  const auto same = std::ranges::find(namesakes, check->hash, &Known::hash);
  if (same != namesakes.end()) return *same;
  // No hash fits, but one of the accounts is still given, so that SignIn judges it by its hash
  // instead of making another account for the name.
  return namesakes.empty() ? Known() : namesakes.front();
}

nlohmann::json Accounts::SignIn(const Way& way, const PasswordCheck* check, bool isHere, std::int64_t now) {
  const Known known = FindPerson(way, check);
  // Somebody else may have chosen a password while the check ran.
  if (check && (!check->isRight || (!known.hash.empty() && known.hash != check->hash)))
    throw Refusal{401, "the password is wrong"};
  if (known.id.empty()) {
    nlohmann::json made = SignUp(now);
    // SignUp described the account before it had a way. This brings the name and the provider up
    // to date and leaves secret, token and seconds as they are.
    made.update(Add(way, check, made["id"]));
    return made;
  }
  if (check && known.hash.empty() && !isHere)
    throw Refusal{403, "this account has no password yet: sign in once on the cloud's own machine"};
  // Add doesn't touch a way that is known, so an account without a password gets its first one
  // here.
  if (check && !Find(way).id.empty()) store.Set(way.key, known.id + " " + check->hash);
  return WithSecret(Add(way, check, known.id), now);
}

nlohmann::json Accounts::Link(const std::string& id, const Way& way, const PasswordCheck* check) {
  if (check && !check->isRight) throw Refusal{401, "the password is wrong"};
  const std::string owner = FindPerson(way, check).id;
  // A way that leads to this player already isn't refused: Add then gives the account unchanged.
  if (!owner.empty() && owner != id) throw Refusal{409, "the account belongs to another player"};
  return Add(way, check, id);
}

void Accounts::ReplacePassword(const std::string& name, const std::string& hash) {
  bool isKnown = false;
  for (const char* provider : providers) {
    const Way way = OfProvider(provider, name);
    const std::string id = Find(way).id;
    if (id.empty()) continue;
    store.Set(way.key, id + " " + hash);
    isKnown = true;
  }
  if (!isKnown) throw Refusal{404, "nobody signs in as " + name + ": games spell names like \"Anna-Lena\""};
}

// From now on that way leads to the player, too.
nlohmann::json Accounts::Add(const Way& way, const PasswordCheck* check, const std::string& id) {
  // Comes first because it throws for an unknown id: no way may lead to an account that isn't
  // there.
  nlohmann::json described = Describe(id);
  if (!Find(way).id.empty()) return described;
  if (!way.name.empty()) described["name"] = way.name;
  described["providers"].push_back(way.provider);
  store.Set(way.key, id + (check ? " " + check->hash : ""));
  store.Set("account/" + id, described.dump());
  return described;
}

// --- Secrets and tokens

nlohmann::json Accounts::Renew(const std::string& secret, std::int64_t now) {
  const auto id = store.Get(SecretKey(secret));
  if (!id) throw Refusal{401, "the account's secret isn't known"};
  return WithToken(Describe(*id), secret, now);
}

void Accounts::SignOut(const std::string& secret) {
  const std::string key = SecretKey(secret);
  const auto id = store.Get(key);
  if (!id) return;
  // The list is shortened here because End gets only the secret's key and doesn't know whose it
  // is.
  std::vector<std::string> others = KeysIn(store, SecretsOf(*id));
  std::erase(others, key);
  SetKeys(store, SecretsOf(*id), others);
  End(key);
}

void Accounts::End(const std::string& secretKey) {
  for (const std::string& token : KeysIn(store, TokensOf(secretKey))) store.Delete(token);
  store.Delete(TokensOf(secretKey));
  store.Delete(secretKey);
}

std::vector<std::string> Accounts::Prove(const std::vector<std::string>& beginnings, const std::string& word,
                                         const std::string& place) const {
  if (beginnings.size() > SecretProof::mostAsked) throw Refusal{413, "nobody has so many sessions"};
  std::vector<std::string> proofs;
  for (const std::string& beginning : beginnings) {
    if (!SecretProof::IsBeginning(beginning)) throw Refusal{400, "no hash begins so"};
    const std::string from = std::string(secrets) + beginning;
    // "g" comes right after "f", so for the beginning "ab" the range takes in whatever goes on
    // with a hexadecimal digit.
    store.ForKeys(from, from + "g", 1, [&](std::string_view key) {
      proofs.push_back(SecretProof::Of(word, place, std::string(key.substr(secrets.size()))));
    });
  }
  return proofs;
}

std::string Accounts::WhoHas(const std::string& text, std::int64_t now) const {
  constexpr std::size_t mostTokens = 100'000;
  auto token = tokens.find(text);
  if (token == tokens.end()) {
    const auto known = store.Get(TokenKey(text));
    if (!known) return {};
    // What is dropped is read from the store again when it's next asked for.
    if (tokens.size() >= mostTokens) tokens.clear();
    token = tokens.emplace(text, Token()).first;
    std::istringstream(*known) >> token->second.end >> token->second.id >> token->second.secret;
  }
  const auto& [end, id, secret] = token->second;
  // An entry without a secret's key ends by time alone.
  return now < end && (secret.empty() || store.Get(secret)) ? id : std::string();
}
