#include "engine/Renderer.h"

bool Renderer::Open(bool, int, int, std::string& error) {
  error = "drawing is not built yet";
  return false;
}
void Renderer::Close() {}
bool Renderer::IsOpen() { return false; }
bool Renderer::PollEvents() { return true; }
void Renderer::DrawFrame() {}
void Renderer::Show() {}
bool Renderer::SavePicture(const std::string&) { return false; }
int Renderer::DrawCalls() { return 0; }
