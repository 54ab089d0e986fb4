#pragma once

#include <string>
#include <string_view>

#include "backend/auth/BackendUser.h"
#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Button;
class Text;
class TextInput;
struct Sprite;

struct WProviderAccountData {
  AuthType provider = AuthType::Facebook;
  Callback<std::string, std::string> onDone;  // the chosen account, empty when the player cancelled; its password
  bool asksPassword = false;
};

// Stands for the sign-in of an outside provider: a choice of three accounts that live in this cloud. Where a password
// proves who somebody is, a name of one's own will do, too.
class WProviderAccount final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnWindowClosed() override { Answer({}); }

  // Names are spelt like the three: each word a capital, then small letters.
  static bool Knows(std::string_view account);
  static std::string Spell(std::string_view typed);  // empty for what is no name
  // None for an account that isn't known.
  static const Sprite* PictureOf(std::string_view account);

  Ref<Text> info;
  Ref<Button> accountButton;
  // Only for a cloud that asks for it; the first sign-in chooses it.
  Ref<SceneObject> ownAccount;
  Ref<TextInput> name, password;

 private:
  void ChooseOwn();
  void Choose(const std::string& account);
  void AskFor(TextInput& lacking, const char* key, const char* message);
  void Answer(const std::string& account);

  Callback<std::string, std::string> onDone;
};
