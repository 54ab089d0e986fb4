#include "engine/Surface.h"

#include <GLES3/gl3.h>

#include <GLES2/gl2ext.h>

bool Surface::Fit(Vector2 pixels) {
  if (size == pixels) return false;
  size = pixels;
  if (!id) {
    glGenFramebuffers(1, &id);
    glGenTextures(1, &texture);
  }
  glBindTexture(GL_TEXTURE_2D, texture);
  // In this order of colours the software driver fills areas several times as fast.
  glTexImage2D(GL_TEXTURE_2D, 0, GL_BGRA_EXT, static_cast<int>(pixels.x), static_cast<int>(pixels.y), 0, GL_BGRA_EXT,
               GL_UNSIGNED_BYTE, nullptr);
  glBindFramebuffer(GL_FRAMEBUFFER, id);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  return true;
}
