#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <unordered_map>
#include <vector>

struct PasswordCheck;
class Store;

// Who the players are. An account begins without a name; accounts of identity providers can be linked
// to it, and sign in to it from then on. Where passwords are asked, one name is one person: a provider that doesn't
// know it takes the password that it has with another, and signs in to the same account from then on. Its secret, kept
// by the game, renews the tokens that requests carry; the ten that were used last work. Of both the store has only
// hashes.
class Accounts {
 public:
  static constexpr int tokenSeconds = 3600;

  explicit Accounts(Store& store) : store(store) {}

  // Gives an account its id, by which simulated people choose whom they meet: journeys have one that gives the same
  // ids each time.
  static std::string (*newId)();

  // How one signs in: with an account of a provider, or an e-mail address.
  struct Way {
    std::string key, provider, name;
    // Whose password is asked for: with all providers one name is one person.
    const std::string& Person() const { return name.empty() ? key : name; }
  };
  static Way OfProvider(const std::string& provider, const std::string& account);
  Way OfEmail(const std::string& email) const;
  // Has to run before it's used; the first one of each way chooses the password.
  PasswordCheck CheckFor(const Way& way, const std::string& password) const;

  // These answer the account with a new secret and token:
  //   {"id", "name", "providers": [...], "secret", "token", "seconds"}
  nlohmann::json SignUp(std::int64_t now);
  // The first time makes a new account. Without a check nobody asks for a password. An account from such times gets
  // one from who is at the cloud's own machine, as its owner was: else the first stranger would take it.
  nlohmann::json SignIn(const Way& way, const PasswordCheck* check, bool isHere, std::int64_t now);
  nlohmann::json Renew(const std::string& secret, std::int64_t now);

  // Refused with 409 when that way leads to another player already.
  nlohmann::json Link(const std::string& id, const Way& way, const PasswordCheck* check);
  // In the place of a forgotten one, with each provider that knows the name.
  void ReplacePassword(const std::string& name, const std::string& hash);
  // Ends the secret and all tokens that came with it.
  void SignOut(const std::string& secret);
  // A proof for each secret that is known here, of those whose hashes begin so (SecretProof.h).
  std::vector<std::string> Prove(const std::vector<std::string>& beginnings, const std::string& word,
                                 const std::string& place) const;

  // The id of whoever holds the token; empty when nobody does.
  std::string WhoHas(const std::string& token, std::int64_t now) const;

 private:
  struct Token {
    std::int64_t end = 0;
    std::string id, secret;  // the secret's key: the token ends with it
  };
  struct Known {
    std::string id, hash;  // empty: there is none
  };
  Known Find(const Way& way) const;
  // Who has that name with other providers.
  std::vector<Known> Namesakes(const Way& way) const;
  Known FindPerson(const Way& way, const PasswordCheck* check) const;
  nlohmann::json Add(const Way& way, const PasswordCheck* check, const std::string& id);
  nlohmann::json Describe(const std::string& id) const;
  void End(const std::string& secretKey);
  nlohmann::json WithToken(nlohmann::json account, const std::string& secret, std::int64_t now);
  nlohmann::json WithSecret(nlohmann::json account, std::int64_t now);

  Store& store;
  mutable std::unordered_map<std::string, Token> tokens;  // that were asked for lately; none ever changes
};
