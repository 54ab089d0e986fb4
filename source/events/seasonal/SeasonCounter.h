#pragma once

#include "board/Status.h"
#include "engine/Component.h"
#include "session/FieldEvents.h"

class Text;

// Beside the board, during a season: the coupons that the bombs of this level have brought. They are paid if it's won.
class SeasonCounter final : public Component, public ExplainsItself {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  bool ExplainOnce() override;

  Ref<Text> amount;

 private:
  void Explain() const;
  void OnCounted(Status status, int added);
  void Show();
};
