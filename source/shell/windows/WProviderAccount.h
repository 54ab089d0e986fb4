#pragma once

#include <string>
#include <string_view>

#include "backend/auth/BackendUser.h"
#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Button;
class TextInput;
struct Sprite;

struct WProviderAccountData {
  AuthType provider = AuthType::Facebook;
  Callback<std::string, std::string> onDone;  // the chosen account, empty when the player cancelled; its password
  bool asksPassword = false;
};

// Stands for the sign-in of an outside provider: a choice of three accounts that live in this cloud.
class WProviderAccount final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnWindowClosed() override { Answer({}); }

  static bool Knows(std::string_view account);
  // None for an account that isn't known.
  static const Sprite* PictureOf(std::string_view account);

  Ref<Button> accountButton;
  Ref<TextInput> password;  // only for a cloud that asks for it; the first sign-in chooses it

 private:
  void Choose(const std::string& account);
  void Answer(const std::string& account);

  Callback<std::string, std::string> onDone;
};
