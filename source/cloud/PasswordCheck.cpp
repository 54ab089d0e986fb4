#include "cloud/PasswordCheck.h"

#include "engine/Vault.h"

void PasswordCheck::Run() {
  isRight = hash.empty() || Vault::IsPassword(password, hash);
  if (hash.empty()) hash = Vault::HashPassword(password);
}
