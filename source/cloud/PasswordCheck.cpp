/*
 * Goes through the known hashes until one fits, or hashes the password if there are none; lacking
 * memory ends in a flag, not an exception.
 */
#include "cloud/PasswordCheck.h"

#include <new>

#include "engine/Vault.h"

void PasswordCheck::Run() try {
  for (const std::string& each : known)
    if (!isRight && Vault::IsPassword(password, each)) isRight = true, hash = each;
  if (known.empty()) hash = Vault::HashPassword(password), isRight = true;
} catch (const std::bad_alloc&) {
  lacksMemory = true;
}
