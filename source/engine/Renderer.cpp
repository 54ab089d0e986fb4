#include "engine/Renderer.h"

#include <GLES3/gl3.h>
#include <malloc.h>

#include <memory>
#include <vector>

#include "engine/Ambience.h"
#include "engine/Batch.h"
#include "engine/Callback.h"
#include "engine/Clock.h"
#include "engine/DrawOrder.h"
#include "engine/Drawable.h"
#include "engine/Files.h"
#include "engine/Font.h"
#include "engine/GraphicsCard.h"
#include "engine/ReadyMemory.h"
#include "engine/Screen.h"
#include "engine/Surface.h"
#include "engine/Texture.h"
#include "engine/Window.h"

namespace {

struct RendererState {
  Surface surface;  // without a window
  Batch batch;
  std::uint64_t drawn = 0;  // the look of the last drawn frame
  int sameFrames = 0;       // since then
  int stillAfter = 0;       // so many of them
  std::int64_t step = 0;    // the last that was drawn
};
std::unique_ptr<RendererState> renderer;

constexpr int framesAfterMovement = 30;
constexpr int framesAfterOneChange = 2;  // as each second of a countdown is

}  // namespace

bool Renderer::Open(bool window, int width, int height, std::string& error) {
  Close();
  // Memory of unpacked pictures goes back to the system at once, what each frame takes anew stays at hand.
  mallopt(M_MMAP_THRESHOLD, ReadyMemory::largestKept);
  mallopt(M_TRIM_THRESHOLD, 32 << 20);
  mallopt(M_ARENA_MAX, 1);  // threads that unpack pictures would keep their own
  if (!Window::Open(window, width, height, error)) return false;
  renderer = std::make_unique<RendererState>();
  GraphicsCard::Open();
  return true;
}

void Renderer::Close() {
  if (!renderer) return;
  GraphicsCard::Close();
  Window::Close();
  renderer.reset();
}

bool Renderer::IsOpen() { return renderer != nullptr; }

void Renderer::DrawFrame() {
  // Without a window the picture may have any size, also one that changes.
  if (!Window::IsShown() && renderer->surface.Fit(Screen::Pixels())) DrawAnew();
  const DrawOrder order;
  int atlasHeight;
  do {  // once more if new characters made their atlas grow: those drawn before would be squeezed
    atlasHeight = Font::Atlas().Height();
    renderer->batch.Begin(Screen::Size(), Screen::UnitsPerPixel());
    for (const DrawOrder::Item& item : order.Items())
      Guard(item.drawable, "drawing", [&] { renderer->batch.Draw(item); });
    renderer->batch.Finish();
  } while (Font::Atlas().Height() != atlasHeight);
  renderer->step = Clock::Frame();
  GraphicsCard::ExpectPictures(!Ambience::MayRest());
  const std::uint64_t look = renderer->batch.Look();
  ++renderer->sameFrames;
  if (look == renderer->drawn) return;
  renderer->drawn = look;
  renderer->stillAfter = renderer->sameFrames > 1 ? framesAfterOneChange : framesAfterMovement;
  renderer->sameFrames = 0;
  const Vector2 pixels = Screen::Pixels();
  GraphicsCard::Draw(renderer->batch, Screen::Size(), static_cast<int>(pixels.x), static_cast<int>(pixels.y));
  // No screen sets the pace: frames would pile up in memory.
  if (!Window::IsShown()) glFinish();
}

void Renderer::Show() {
  if (renderer->sameFrames == 0) Window::ShowFrame();
}

void Renderer::Wake() { renderer->sameFrames = 0; }

void Renderer::DrawAnew() {
  renderer->drawn = 0;
  Wake();
}

bool Renderer::IsStill() { return renderer && renderer->sameFrames > renderer->stillAfter; }

int Renderer::DrawCalls() { return renderer ? static_cast<int>(renderer->batch.Calls().size()) : 0; }

// What a step has brought that wasn't drawn may need some, too.
bool Renderer::IsLoading() { return renderer && (renderer->step < Clock::Frame() - 1 || renderer->batch.IsLoading()); }

std::unique_ptr<Texture> Renderer::Capture() {
  if (!renderer) return nullptr;
  // What a window has shown is no longer there to be read.
  if (Window::IsShown() && renderer->sameFrames > 0) {
    DrawAnew();
    DrawFrame();
  }
  const int width = static_cast<int>(Screen::Pixels().x), height = static_cast<int>(Screen::Pixels().y);
  const std::size_t row = static_cast<std::size_t>(width) * 4;
  Texture::Pixels upwards(row * height), pixels;
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upwards.data());
  for (int y = height - 1; y >= 0; --y)
    pixels.insert(pixels.end(), upwards.begin() + row * y, upwards.begin() + row * (y + 1));
  return std::make_unique<Texture>(width, height, std::move(pixels));
}

bool Renderer::SavePicture(const std::string& path) {
  const std::unique_ptr<Texture> picture = Capture();
  if (!picture) return false;
  constexpr int quality = 88;
  return path.ends_with(".jpg") ? Files::Write(path, picture->EncodeJpeg(quality)) : picture->SavePng(path);
}
