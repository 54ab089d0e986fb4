#include "cloud/Accounts.h"

#include <nlohmann/json.hpp>
#include <sstream>

#include "cloud/PasswordCheck.h"
#include "cloud/Refusal.h"
#include "cloud/Store.h"
#include "engine/Vault.h"

namespace {

std::string SecretKey(const std::string& secret) { return "secret/" + Vault::Sha256(secret); }
std::string TokenKey(const std::string& token) { return "token/" + Vault::Sha256(token); }

std::string IdentityKey(const std::string& provider, const std::string& account) {
  const auto isPlain = [](const std::string& text) {
    return !text.empty() && text.size() <= 100 && text.find('/') == text.npos;
  };
  if (!isPlain(provider) || !isPlain(account)) throw Refusal{400, "no such account of a provider"};
  return "identity/" + provider + "/" + account;
}

}  // namespace

nlohmann::json Accounts::Describe(const std::string& id) const {
  const auto account = store.Get("account/" + id);
  if (!account) throw Refusal{401, "there is no such account"};
  return nlohmann::json::parse(*account);
}

nlohmann::json Accounts::WithToken(nlohmann::json account, const std::string& secret, std::int64_t now) {
  const std::string token = Vault::RandomId();
  store.Set(TokenKey(token), std::to_string(now + tokenSeconds * 1000) + " " + account["id"].get<std::string>() + " " +
                                 SecretKey(secret));
  account["token"] = token;
  account["seconds"] = tokenSeconds;
  return account;
}

nlohmann::json Accounts::WithSecret(nlohmann::json account, std::int64_t now) {
  const std::string secret = Vault::RandomId() + Vault::RandomId();
  store.Set(SecretKey(secret), account["id"].get<std::string>());
  account["secret"] = secret;
  return WithToken(std::move(account), secret, now);
}

nlohmann::json Accounts::SignUp(std::int64_t now) {
  const std::string id = Vault::RandomId().substr(0, 28);
  const nlohmann::json account{{"id", id}, {"name", ""}, {"providers", nlohmann::json::array()}};
  store.Set("account/" + id, account.dump());
  return WithSecret(account, now);
}

nlohmann::json Accounts::SignIn(const std::string& provider, const std::string& account, std::int64_t now) {
  const std::string identity = IdentityKey(provider, account);
  if (const auto id = store.Get(identity)) return WithSecret(Describe(*id), now);
  nlohmann::json made = SignUp(now);
  made.update(Link(made["id"], provider, account));
  return made;
}

// Large and small letters are the same address, but for accounts from before that was so.
std::string Accounts::EmailKey(const std::string& email) const {
  if (store.Get("email/" + email)) return "email/" + email;
  std::string small = email;
  for (char& c : small)
    if (c >= 'A' && c <= 'Z') c = static_cast<char>(c | 0x20);
  return "email/" + small;
}

PasswordCheck Accounts::CheckFor(const std::string& email, const std::string& password) const {
  const std::size_t at = email.find('@');
  if (at == 0 || at >= email.size() - 1 || email.size() > 254) throw Refusal{400, "that is no e-mail address"};
  if (password.size() < 8 || password.size() > 200) throw Refusal{400, "a password has 8 to 200 characters"};
  const auto known = store.Get(EmailKey(email));
  return {password, known ? known->substr(known->find(' ') + 1) : ""};
}

nlohmann::json Accounts::SignInByEmail(const std::string& email, const PasswordCheck& check, std::int64_t now) {
  if (!check.isRight) throw Refusal{401, "the password is wrong"};
  const std::string key = EmailKey(email);
  if (const auto known = store.Get(key)) {
    const std::size_t end = known->find(' ');
    // Somebody else may have taken the address while the check ran.
    if (known->substr(end + 1) != check.hash) throw Refusal{401, "the password is wrong"};
    return WithSecret(Describe(known->substr(0, end)), now);
  }
  nlohmann::json made = SignUp(now);
  const std::string id = made["id"];
  nlohmann::json described = Describe(id);
  described["providers"].push_back("email");
  store.Set("account/" + id, described.dump());
  store.Set(key, id + " " + check.hash);
  made.update(described);
  return made;
}

nlohmann::json Accounts::Renew(const std::string& secret, std::int64_t now) {
  const auto id = store.Get(SecretKey(secret));
  if (!id) throw Refusal{401, "the account's secret isn't known"};
  return WithToken(Describe(*id), secret, now);
}

nlohmann::json Accounts::Link(const std::string& id, const std::string& provider, const std::string& account) {
  const std::string identity = IdentityKey(provider, account);
  const auto owner = store.Get(identity);
  if (owner && *owner != id) throw Refusal{409, "the account belongs to another player"};
  nlohmann::json described = Describe(id);
  if (owner) return described;
  described["name"] = account;
  described["providers"].push_back(provider);
  store.Set(identity, id);
  store.Set("account/" + id, described.dump());
  return described;
}

void Accounts::SignOut(const std::string& secret) { store.Delete(SecretKey(secret)); }

std::string Accounts::WhoHas(const std::string& token, std::int64_t now) const {
  const auto known = store.Get(TokenKey(token));
  if (!known) return {};
  std::int64_t end = 0;
  std::string id, secret;
  std::istringstream(*known) >> end >> id >> secret;
  return now < end && (secret.empty() || store.Get(secret)) ? id : std::string();
}
