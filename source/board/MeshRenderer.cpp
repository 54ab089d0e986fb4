#include "board/MeshRenderer.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Sprite.h"

static const Registered<MeshRenderer> registered;

void MeshRenderer::Describe(Fields& f) {
  Drawable::Describe(f);
  f("picture", picture)("frame", frame);
}
void MeshRenderer::Draw(Painter&) {}
Box MeshRenderer::Bounds() const { return {}; }
