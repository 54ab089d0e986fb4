/*
 * Draws batches with OpenGL ES. Open needs a current context and builds the programs, buffers and
 * state that the rest shares through one pointer; Draw and ExpectPictures may run only between
 * Open and Close, while Paint and Forget do nothing outside that time. Draw first fills the
 * blurred pictures, then lays down the unchanging ground or clears, then draws the remaining
 * calls. For each call a program is chosen by its kind, the mask is set, textures are sent if
 * their version changed, and the triangles follow.
 */
#include "engine/GraphicsCard.h"

#include <GLES3/gl3.h>
#include <malloc.h>

#include <array>
#include <cstddef>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>

#include "engine/Batch.h"
#include "engine/Blur.h"
#include "engine/Log.h"
#include "engine/ReadyMemory.h"
#include "engine/Surface.h"
#include "engine/Texture.h"

namespace {

// Positions count from the middle of the screen: at a width of 1920, x = 960 becomes 1, the right
// edge.
constexpr const char* vertexCode = R"(
uniform vec2 halfScreen;
uniform mat3 toMask;
in vec2 position;
in vec2 texturePoint;
in vec4 color;
in vec2 look;
out vec2 point;
out vec2 maskPoint;
out vec4 tint;
out vec2 style;
void main() {
  gl_Position = vec4(position / halfScreen, 0.0, 1.0);
  point = texturePoint;
  maskPoint = (toMask * vec3(position, 1.0)).xy;
  tint = color;
  style = look;
})";

// Colours are multiplied by their alpha already, so coverage scales all four channels. For
// characters, style holds the edge's distance value and the steepness: a sample of 0.55 with edge
// 0.5 and steepness 8 gives 0.9. For grey, style.x is the strength; white stays white while black
// takes on the tint. Points beyond maskArea count as uncovered, because other pictures may lie
// there on the same texture.
constexpr const char* fragmentCode = R"(
uniform sampler2D picture;
uniform sampler2D mask;
uniform vec4 maskArea;  // corners on its texture
uniform bool hidesInside;
in vec2 point;
in vec2 maskPoint;
in vec4 tint;
in vec2 style;
out vec4 result;
void main() {
  result = tint;
#ifdef CHARACTERS
  result *= clamp((texture(picture, point).r - style.x) * style.y + 0.5, 0.0, 1.0);
#endif
#ifdef PICTURES
  result *= texture(picture, point);
#endif
#ifdef GREY
  float light = dot(result.rgb, vec3(0.3, 0.59, 0.11));
  result.rgb = mix(result.rgb, light + vec3(0.2, 0.13, 0.28) * (result.a - light), style.x);  // as Greyed in Batch.cpp
#endif
#ifdef MASKED
  float covered = texture(mask, maskPoint).a;
  if (any(lessThan(maskPoint, maskArea.xy)) || any(greaterThan(maskPoint, maskArea.zw))) covered = 0.0;
  result *= hidesInside ? 1.0 - covered : covered;
#endif
})";

struct Program {
  GLuint id = 0;
  GLint halfScreen, toMask, maskArea, hidesInside;
};

struct Upload {
  GLuint id;
  int version;
};

struct CardState {
  std::map<std::string, Program> programs;  // by the parts of the code that they use
  // Keyed by address: Forget must remove an entry when its texture goes, or a later texture at the
  // same address would take over its picture.
  std::unordered_map<const Texture*, Upload> uploads;
  GLuint vertices = 0, indices = 0, layout = 0;
  // Where there is no card: pages of pictures lie in the program's own memory, and painting takes most of a frame.
  std::optional<ReadyMemory> memory;
  Surface ground;
  // The look that the ground surface was last painted for.
  std::uint64_t groundLook = 0;
};

// A plain pointer: textures may go after all else, when the program ends.
CardState* card = nullptr;

GLuint Compile(GLenum kind, const std::string& code) {
  const GLuint shader = glCreateShader(kind);
  const char* text = code.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint fine = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
  if (!fine) {
    std::array<char, 1000> why{};
    glGetShaderInfoLog(shader, why.size(), nullptr, why.data());
    Log::Error(std::string("[GraphicsCard] A shader is wrong: ") + why.data());
  }
  return shader;
}

Program Build(const std::string& parts) {
  // The version must be the first line of a shader, so the defines come after it.
  const std::string head = "#version 300 es\nprecision highp float;\n" + parts;
  Program program;
  program.id = glCreateProgram();
  for (const GLuint shader :
       {Compile(GL_VERTEX_SHADER, head + vertexCode), Compile(GL_FRAGMENT_SHADER, head + fragmentCode)}) {
    glAttachShader(program.id, shader);
    // It is only marked here; OpenGL keeps it as long as the program has it attached.
    glDeleteShader(shader);
  }
  GLuint place = 0;
  // Places count only when set before linking. They match SetLayout, so one layout serves all
  // programs.
  for (const char* name : {"position", "texturePoint", "color", "look"})
    glBindAttribLocation(program.id, place++, name);
  glLinkProgram(program.id);
  glUseProgram(program.id);
  // The mask is read from unit 1, while picture stays at unit 0, the default. Programs without a
  // mask have no such uniform, and OpenGL ignores the call.
  glUniform1i(glGetUniformLocation(program.id, "mask"), 1);
  program.halfScreen = glGetUniformLocation(program.id, "halfScreen");
  program.toMask = glGetUniformLocation(program.id, "toMask");
  program.maskArea = glGetUniformLocation(program.id, "maskArea");
  program.hidesInside = glGetUniformLocation(program.id, "hidesInside");
  return program;
}

const Program& ProgramFor(const Batch::Kind& kind) {
  std::string parts;
  if (kind.texture)
    parts += kind.texture->GetKind() == Texture::Kind::Distances ? "#define CHARACTERS\n" : "#define PICTURES\n";
  if (kind.grey) parts += "#define GREY\n";
  if (kind.shape) parts += "#define MASKED\n";
  // The parts must be joined in the order that Open uses. Grey is built for pictures only; at()
  // throws for other combinations.
  const Program& program = card->programs.at(parts);
  glUseProgram(program.id);
  return program;
}

GLuint MakeTexture() {
  GLuint id;
  glGenTextures(1, &id);
  glBindTexture(GL_TEXTURE_2D, id);
  // The default filter expects smaller copies of the picture; without them, the texture would
  // count as incomplete.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  return id;
}

void Bind(const Texture* texture) {
  if (!texture) return;
  const auto [found, isNew] = card->uploads.try_emplace(texture);
  Upload& upload = found->second;
  if (isNew) upload = {MakeTexture(), 0};
  glBindTexture(GL_TEXTURE_2D, upload.id);
  // Version 0 stands for a new id with nothing sent yet. From then on, an unchanged picture costs
  // only the binding.
  if (upload.version == texture->Version()) return;
  upload.version = texture->Version();
  const Texture::Pixels pixels = texture->HasPixels() ? texture->Read() : Texture::Pixels();
  const bool colors = texture->GetKind() != Texture::Kind::Distances;
  const auto make = [&] {
    // Without pixels this only reserves the room, which Paint can fill later.
    glTexImage2D(GL_TEXTURE_2D, 0, colors ? GL_RGBA8 : GL_R8, texture->Width(), texture->Height(), 0,
                 colors ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, pixels.empty() ? nullptr : pixels.data());
  };
  const bool isPage = pixels.empty() && colors;
  if (!isPage || !card->memory) return make();
  // Four bytes a pixel: a page of 2048 by 2048 needs 16 MiB.
  card->memory->Use(std::size_t{4} * texture->Width() * texture->Height(), make);
}

// The place of a screen's point on the mask's texture.
void SetMask(const Program& program, const DrawOrder::Mask& mask, const SpritePages::Spot& spot) {
  glActiveTexture(GL_TEXTURE1);
  Bind(spot.texture);
  // Back to unit 0, where Bind is expected to put the call's own picture.
  glActiveTexture(GL_TEXTURE0);
  const Vector2 full = spot.texture->AsSprite().size, low = spot.area.min / full, high = spot.area.max / full;
  // For a box from -50 to 50 and an area from 0.1 to 0.3 across, scale.x is 0.002 and the shift
  // 0.2, so x = -50 lands on 0.1 and x = 50 on 0.3. Down the texture, the top of the box lands on
  // low.y.
  const Vector2 scale = (high - low) / mask.box.Size();
  // The texture's rows run downwards.
  const Matrix toTexture{scale.x, 0, 0, -scale.y, low.x - mask.box.min.x * scale.x, high.y + mask.box.min.y * scale.y};
  // Read from the right: from the screen into the mask's own box, then onto the texture.
  const Matrix m = toTexture * mask.toScreen.Inverse();
  const std::array<float, 9> columns = {m.a, m.b, 0, m.c, m.d, 0, m.tx, m.ty, 1};
  glUniformMatrix3fv(program.toMask, 1, GL_FALSE, columns.data());
  glUniform4f(program.maskArea, low.x, low.y, high.x, high.y);
  glUniform1i(program.hidesInside, mask.hidesInside);
}

void SetLayout() {
  using Vertex = Batch::Vertex;
  const auto part = [](GLuint place, int count, GLenum type, std::size_t offset) {
    glEnableVertexAttribArray(place);
    // Colour bytes are normalised, so 255 arrives as 1; floats arrive as they are. The call also
    // records the buffer bound at that moment, so Open binds the vertices first.
    glVertexAttribPointer(place, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                          reinterpret_cast<void*>(offset));
  };
  part(0, 2, GL_FLOAT, offsetof(Vertex, position));
  part(1, 2, GL_FLOAT, offsetof(Vertex, texture));
  part(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
  part(3, 2, GL_FLOAT, offsetof(Vertex, look));
}

template <class T>
void Send(GLenum target, const std::vector<T>& list) {
  // Replaces the whole content of the buffer but keeps its name, so the layout stays valid.
  glBufferData(target, static_cast<GLsizeiptr>(list.size() * sizeof(T)), list.data(), GL_STREAM_DRAW);
}

void Clear(int width, int height) {
  glViewport(0, 0, width, height);
  glClearColor(0.18f, 0.09f, 0.27f, 1);
  // Clears the whole surface: the viewport does not limit it.
  glClear(GL_COLOR_BUFFER_BIT);
}

void DrawCalls(std::span<const Batch::Call> calls, Vector2 screenSize) {
  for (const Batch::Call& call : calls) {
    const Program& program = ProgramFor(call.kind);
    // Uniforms belong to a program, and the program may differ from call to call.
    glUniform2f(program.halfScreen, screenSize.x / 2, screenSize.y / 2);
    if (call.kind.shape) SetMask(program, *call.kind.shape, call.shapeSpot);
    Bind(call.kind.texture);
    Send(GL_ARRAY_BUFFER, call.vertices);
    Send(GL_ELEMENT_ARRAY_BUFFER, call.indices);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(call.indices.size()), GL_UNSIGNED_INT, nullptr);
  }
}

// Drawn small, in a corner of the same surface, and blurred here: programs and surfaces for that would take the card
// long to get ready.
void FillBlurred(const Texture& texture, std::span<const Batch::Call> callsBehind, Vector2 screenSize) {
  const int width = texture.Width(), height = texture.Height();
  Clear(width, height);
  DrawCalls(callsBehind, screenSize);
  Texture::Pixels pixels(std::size_t{4} * width * height);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  GraphicsCard::Paint(texture, {}, width, height, Blur::Soften(pixels));
}

// Paints it only when it has changed, else copies it.
void DrawGround(std::span<const Batch::Call> calls, std::uint64_t look, Vector2 screenSize, int width, int height) {
  GLint target = 0;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &target);
  // Windows lie upside down in memory, and only what lies alike is copied quickly.
  const bool isTurned = target == 0;
  // A surface of a new size holds no ground yet, so it is painted even when the look is the same.
  const bool isNew = card->ground.Fit({static_cast<float>(width), static_cast<float>(height)});
  if (isNew || look != card->groundLook) {
    glBindFramebuffer(GL_FRAMEBUFFER, card->ground.Id());
    Clear(width, height);
    // A negative height turns the picture over: y = 540 of 1080 lands on -1 instead of 1. The copy
    // below turns it back by swapping the target's lower and upper edge.
    DrawCalls(calls, isTurned ? screenSize * Vector2{1, -1} : screenSize);
  }
  glBindFramebuffer(GL_READ_FRAMEBUFFER, card->ground.Id());
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target);
  glBlitFramebuffer(0, 0, width, height, 0, isTurned ? height : 0, width, isTurned ? 0 : height, GL_COLOR_BUFFER_BIT,
                    GL_NEAREST);
  // Sets reading and drawing back to the target, where the remaining calls go.
  glBindFramebuffer(GL_FRAMEBUFFER, target);
}

}  // namespace

void GraphicsCard::Open() {
  card = new CardState;
  const std::string driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  // llvmpipe is Mesa's renderer on the processor. Only with it does memory exist, and with that
  // the kept ground.
  if (driver.find("llvmpipe") != driver.npos) card->memory.emplace();
  // Distances take one byte a pixel: with the default of 4, rows of 46 bytes would be read as 48.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glGenVertexArrays(1, &card->layout);
  // Must be bound before the index buffer, whose binding is part of the layout.
  glBindVertexArray(card->layout);
  glGenBuffers(1, &card->vertices);
  glGenBuffers(1, &card->indices);
  glBindBuffer(GL_ARRAY_BUFFER, card->vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, card->indices);
  SetLayout();
  glEnable(GL_BLEND);
  // The factor for the source is one because its colours already contain their alpha.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  // All at once, before the first picture: each would hold up the frame that needs it first.
  for (const char* look : {"", "#define CHARACTERS\n", "#define PICTURES\n", "#define PICTURES\n#define GREY\n"})
    for (const char* mask : {"", "#define MASKED\n"}) {
      const std::string parts = std::string(look) + mask;
      card->programs[parts] = Build(parts);
    }
  glReleaseShaderCompiler();
  malloc_trim(0);  // its memory serves others
}

// The context goes with all that was made in it.
void GraphicsCard::Close() {
  delete card;
  card = nullptr;
}

void GraphicsCard::Paint(const Texture& texture, Vector2 at, int width, int height,
                         const std::vector<std::uint8_t>& picture) {
  if (!card) return;
  // Makes the texture's storage if need be; the part painted below must lie inside it. The picture
  // holds four bytes a pixel, row after row.
  Bind(&texture);
  glTexSubImage2D(GL_TEXTURE_2D, 0, static_cast<int>(at.x), static_cast<int>(at.y), width, height, GL_RGBA,
                  GL_UNSIGNED_BYTE, picture.data());
}

void GraphicsCard::Draw(const Batch& batch, Vector2 screenSize, int width, int height) {
  const std::span<const Batch::Call> calls = batch.Calls();
  const Batch::Ground ground = card->memory ? batch.StillGround() : Batch::Ground{};
  // While the ground's look is the same, the blurred pictures within it still hold. Going in order
  // matters: a later one may show an earlier one, which is then filled already.
  for (std::size_t i = ground.look == card->groundLook ? ground.calls : 0; i < calls.size(); ++i)
    if (const Texture* texture = calls[i].kind.texture; texture && texture->GetKind() == Texture::Kind::Behind)
      FillBlurred(*texture, calls.first(i), screenSize);
  if (ground.calls > 0)
    DrawGround(calls.first(ground.calls), ground.look, screenSize, width, height);
  else
    Clear(width, height);
  // Only now, since DrawGround compares with the look of the frame before.
  card->groundLook = ground.look;
  // A copied ground sets no viewport, and FillBlurred may have left a small one.
  glViewport(0, 0, width, height);
  DrawCalls(calls.subspan(ground.calls), screenSize);
}

void GraphicsCard::ExpectPictures(bool areLikely) {
  if (card->memory) areLikely ? card->memory->Prepare() : card->memory->GiveBack();
}

void GraphicsCard::Forget(const Texture& texture) {
  if (!card) return;
  const auto found = card->uploads.find(&texture);
  // A texture that was never bound has nothing on the card.
  if (found == card->uploads.end()) return;
  glDeleteTextures(1, &found->second.id);
  card->uploads.erase(found);
}
