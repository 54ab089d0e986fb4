#include "cloud/PasswordCheck.h"

#include "engine/Vault.h"

void PasswordCheck::Run() {
  for (const std::string& each : known)
    if (!isRight && Vault::IsPassword(password, each)) isRight = true, hash = each;
  if (known.empty()) isRight = true, hash = Vault::HashPassword(password);
}
