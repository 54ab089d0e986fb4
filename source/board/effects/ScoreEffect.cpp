/*
 * Shows a text on the board as an effect emitted from a template. The new effect is placed,
 * parented, scaled, coloured and given its text before it plays.
 */
#include "board/effects/ScoreEffect.h"

#include "board/BoardContents.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "foundation/kit/Content.h"

template struct Registered<ScoreEffect>;

void ScoreEffect::Describe(Fields& f) {
  AnimationEffect::Describe(f);
  f("label", label);
}

void ScoreEffect::ShowScore(Vector2 position, int score, ItemColor color, float scale, ScoreEffect* reference) {
  if (score > 0) Emit(std::to_string(score), color, position, scale, reference);
}

ScoreEffect* ScoreEffect::Emit(std::string_view text, ItemColor color, Vector2 position, float scale,
                               ScoreEffect* reference) {
  if (!reference) reference = Content::GetTemplate<ScoreEffect>();
  // Without any template the result is null, so a caller that uses it has to check.
  if (!reference) return nullptr;
  ScoreEffect* effect = Content::Emit(reference);
  effect->object->SetPosition(position);
  effect->object->SetParent(*BoardContents::sceneFolder);
  effect->object->SetLocalScale(scale);
  // For a colour that isn't physical the template's own look stays.
  if (ItemColorUtils::IsPhysicalColor(color)) effect->Repaint(color);
  effect->SetScore(text);
  effect->Play();
  return effect;
}

void ScoreEffect::SetScore(std::string_view text) {
  // An effect without a label still plays, just without its text.
  if (label) label->SetText(text);
}
