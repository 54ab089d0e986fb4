#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <string>

struct PasswordCheck;
class Store;

// Who the players are. An account begins without a name; accounts of identity providers can be linked
// to it, and sign in to it from then on. Its secret, kept by the game, renews the tokens that requests
// carry. Of both the store has only hashes.
class Accounts {
 public:
  static constexpr int tokenSeconds = 3600;

  explicit Accounts(Store& store) : store(store) {}

  // All answer the account with a new secret and token:
  //   {"id", "name", "providers": [...], "secret", "token", "seconds"}
  nlohmann::json SignUp(std::int64_t now);
  // With an account of a provider; the first time makes a new account here.
  nlohmann::json SignIn(const std::string& provider, const std::string& account, std::int64_t now);
  // With an e-mail address; the first time makes a new account with that password.
  PasswordCheck CheckFor(const std::string& email, const std::string& password) const;
  nlohmann::json SignInByEmail(const std::string& email, const PasswordCheck& check, std::int64_t now);
  nlohmann::json Renew(const std::string& secret, std::int64_t now);

  // Refused with 409 when that account of the provider belongs to another player already.
  nlohmann::json Link(const std::string& id, const std::string& provider, const std::string& account);
  // Ends the secret and all tokens that came with it.
  void SignOut(const std::string& secret);

  // The id of who holds the token; empty when nobody does.
  std::string WhoHas(const std::string& token, std::int64_t now) const;

 private:
  std::string EmailKey(const std::string& email) const;
  nlohmann::json Describe(const std::string& id) const;
  nlohmann::json WithToken(nlohmann::json account, const std::string& secret, std::int64_t now);
  nlohmann::json WithSecret(nlohmann::json account, std::int64_t now);

  Store& store;
};
