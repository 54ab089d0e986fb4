/*
 * Turns characters into glyphs: FreeType renders each one at a fixed size, EdgeDistances makes
 * distances of its coverage, and one atlas shared by the fonts keeps the result. Fonts are looked
 * up by name and stay loaded, so pointers to them and to their glyphs hold. A request goes from
 * Find through Of, which tries this font and then the fallbacks, to FindOwn, which draws the
 * character on first use. HarfBuzz serves for kerning and for joined Arabic letters. The caches
 * are filled inside const methods, so even asking changes shared state.
 */
#include "engine/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include <algorithm>
#include <utility>

#include "engine/ArabicForms.h"
#include "engine/Distances.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Packing.h"
#include "engine/RunState.h"
#include "engine/Texture.h"

namespace {

constexpr int fontPixels = 64;  // size at which characters are measured
constexpr int glyphBorder = 8;  // room around them for outlines

// One texture for the characters of all fonts; it grows downwards.
class Atlas {
 public:
  // Where the pixels lie from now on.
  Box Add(const Texture::Pixels& picture, int pictureWidth, int pictureHeight) {
    int x, y;
    while (!packing.Put(pictureWidth, pictureHeight, x, y)) packing.Grow(height *= 2);
    // The width stays at 1024, so growing from 512 to 1024 rows only appends: old pixels keep
    // their offsets, and areas handed out before remain right.
    pixels.resize(static_cast<std::size_t>(width) * height);
    for (int row = 0; row < pictureHeight; ++row)
      std::copy_n(picture.begin() + row * pictureWidth, pictureWidth, pixels.begin() + (y + row) * width + x);
    texture.Changed(width, height);
    const Vector2 at{static_cast<float>(x), static_cast<float>(y)};
    return {at, at + Vector2{static_cast<float>(pictureWidth), static_cast<float>(pictureHeight)}};
  }

  const Texture& GetTexture() const { return texture; }

 private:
  static constexpr int width = 1024;
  int height = 512;
  // Must stand after height, which it reads when it is made.
  Packing packing{width, height};
  Texture::Pixels pixels;
  Texture texture{width, height, [this] { return pixels; }, Texture::Kind::Distances};
};

Atlas& TheAtlas() {
  static Atlas atlas;
  return atlas;
}

FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

RunState<std::vector<std::string>> fallbacks({"Fredoka-600", "NotoSans", "NotoKufiArabic", "NotoEmoji",
                                              "NotoSansSymbols2"});
// Counts up with each SetFallbacks, so that whoever keeps the number can tell that characters may
// now come from other fonts.
int fallbackChanges = 0;
RunState<bool> wasLacking;

// Japanese fonts may lack the half-width kana that names are written with; 0 for all else.
char32_t WideKana(char32_t character) {
  // The offset from here is the place in the list: 0xFF71 is 16 further and gives ア. The order of
  // the list must therefore stay as it is.
  constexpr char32_t first = 0xFF61;
  constexpr std::u32string_view wide =
      U"。「」、・ヲァィゥェォャュョッーアイウエオカキクケコサシスセソタチツテトナニヌネノハヒフヘホマミムメモヤユヨラ"
      U"リルレロワン”°";
  return character >= first && character - first < wide.size() ? wide[character - first] : 0;
}

}  // namespace

struct Font::Face {
  FT_Face face = nullptr;
  hb_font_t* pairs = nullptr;  // knows how far neighbours stand apart
};

Font::Font(const std::string& path) : face(std::make_unique<Face>()) {
  if (FT_New_Face(Library(), path.c_str(), 0, &face->face) != 0) return;
  FT_Set_Pixel_Sizes(face->face, 0, fontPixels);
  // Font units become shares of the size: with 1000 units, a descender of -250 gives a descent of
  // 0.25.
  const auto unit = static_cast<float>(face->face->units_per_EM);
  ascent = static_cast<float>(face->face->ascender) / unit;
  descent = -static_cast<float>(face->face->descender) / unit;
  hb_blob_t* file = hb_blob_create_from_file(path.c_str());
  hb_face_t* tables = hb_face_create(file, 0);
  face->pairs = hb_font_create(tables);
  // HarfBuzz counts references: the font keeps the table data alive after these two are let go.
  hb_face_destroy(tables);
  hb_blob_destroy(file);
}

Font::~Font() {
  if (!face->face) return;
  hb_font_destroy(face->pairs);
  FT_Done_Face(face->face);
}

const Font* Font::Find(std::string_view name) {
  static std::map<std::string, std::unique_ptr<Font>, std::less<>> fonts;
  auto found = fonts.find(name);
  if (found == fonts.end()) {
    // One that was downloaded is named by its file.
    const bool isFile = name.starts_with('/');
    const std::string path =
        isFile ? std::string(name) : Files::Below(Files::Built() + "/fonts", std::string(name) + ".ttf");
    // A font that failed to load is kept too, so its file is tried and its error logged just once.
    // Since such a font is never handed out, the other methods use the face without a check.
    found = fonts.emplace(name, std::unique_ptr<Font>(new Font(path))).first;
    found->second->isDownloaded = isFile;
    if (!found->second->face->face) Log::Error("[Font] There is no font " + std::string(name));
  }
  return found->second->face->face ? found->second.get() : nullptr;
}

void Font::SetFallbacks(const std::vector<std::string>& names) {
  *fallbacks = names;
  // Glyphs are cached in the font that drew them, so no cache has to be emptied here.
  ++fallbackChanges;
}
const std::vector<std::string>& Font::Fallbacks() { return *fallbacks; }
int Font::FallbackChanges() { return fallbackChanges; }
bool Font::WasLacking() { return *wasLacking; }

bool Font::IsEmpty(char32_t character) {
  constexpr std::pair<char32_t, char32_t> empty[] = {
      {0, ' '},         {0x7F, 0xA0},     {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},
      {0x115F, 0x1160}, {0x1680, 0x1680}, {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x2000, 0x200F},
      {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
      {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB}, {0xE0000, 0xE0FFF}};
  // Both ends of a range belong to it: the joiner 0x200D lies in 0x2000 to 0x200F.
  return std::ranges::any_of(
      empty, [character](const auto& range) { return range.first <= character && character <= range.second; });
}

const Glyph* Font::Find(char32_t character) const {
  constexpr char32_t unknown = 0xFFFD;
  // Emojis are drawn in the text's colour, whatever tone their skin should have.
  constexpr char32_t lightest = 0x1F3FB, darkest = 0x1F3FF;
  if (lightest <= character && character <= darkest) return nullptr;
  if (const Font* font = Of(character)) return font->FindOwn(character);
  // Also ends the recursion below: when no font has the sign for unknown characters either, the
  // result is none.
  if (character == unknown || IsEmpty(character)) return nullptr;
  *wasLacking = true;
  return Find(unknown);
}

const Font* Font::Of(char32_t character) const {
  if (FindOwn(character)) return this;
  // Asks the fallbacks for their own glyphs only; going through their Find would lead back into
  // this list.
  for (const std::string& name : *fallbacks)
    if (const Font* other = Find(name); other && other->FindOwn(character)) return other;
  return nullptr;
}

const Glyph* Font::FindOwn(char32_t character) const {
  const auto [found, isNew] = glyphs.try_emplace(character);
  // An empty entry counts as an answer: a character that this font lacks is not looked up again.
  if (!isNew) return found->second.get();
  const FT_UInt index = IndexOf(character);
  if (!index || FT_Load_Glyph(face->face, index, FT_LOAD_NO_HINTING) != 0) return nullptr;
  const FT_GlyphSlot slot = face->face->glyph;
  found->second = std::make_unique<Glyph>();
  Glyph& glyph = *found->second;
  // FreeType gives this advance in 65536ths of a pixel: 2097152 are 32 pixels, or 0.5 of the size.
  glyph.advance = static_cast<float>(slot->linearHoriAdvance) / 65536 / fontPixels;
  FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL);
  const FT_Bitmap& bitmap = slot->bitmap;
  // A blank has an advance but no picture, and takes no room on the atlas.
  if (bitmap.width == 0) return &glyph;

  // The border goes on all four sides: 30 by 45 pixels become 46 by 61.
  const int width = static_cast<int>(bitmap.width) + 2 * glyphBorder,
            height = static_cast<int>(bitmap.rows) + 2 * glyphBorder;
  Texture::Pixels coverage(static_cast<std::size_t>(width) * height);
  // Rows in FreeType's bitmap lie pitch bytes apart, which may be more than their width.
  for (int row = 0; row < static_cast<int>(bitmap.rows); ++row)
    std::copy_n(bitmap.buffer + row * bitmap.pitch, bitmap.width,
                coverage.begin() + (row + glyphBorder) * width + glyphBorder);
  glyph.area = TheAtlas().Add(EdgeDistances(coverage, width, height, 2 * glyphBorder), width, height);
  const Vector2 topLeft{static_cast<float>(slot->bitmap_left - glyphBorder),
                        static_cast<float>(slot->bitmap_top + glyphBorder)};
  const Vector2 size = glyph.area.Size();
  // Heights count upwards from the pen's line. With bitmap_left 2, bitmap_top 45 and a bitmap of
  // 30 by 45, the box goes from (-6, -8) to (40, 53) pixels, each then divided by 64.
  glyph.box = {Vector2{topLeft.x, topLeft.y - size.y} / fontPixels,
               Vector2{topLeft.x + size.x, topLeft.y} / fontPixels};
  return &glyph;
}

unsigned Font::IndexOf(char32_t character) const {
  // Index 0 is FreeType's answer for a missing character, so 0 leads on to the replacements.
  if (const unsigned index = FT_Get_Char_Index(face->face, character)) return index;
  const char32_t wide = WideKana(character);
  return wide ? FT_Get_Char_Index(face->face, wide) : IndexOfJoined(character);
}

// Arabic fonts know their letters' joined forms, but no longer by characters of their own.
unsigned Font::IndexOfJoined(char32_t character) const {
  const ArabicForm form = ArabicForm::Of(character);
  if (form.letters.empty() || !FT_Get_Char_Index(face->face, form.letters[0])) return 0;
  constexpr char32_t joiner = 0x200D;
  std::u32string text = form.letters;
  // A joiner at a side makes HarfBuzz shape the letter as if a neighbour were connected there;
  // with both, it takes the middle form.
  if (form.joinsBefore) text.insert(text.begin(), joiner);
  if (form.joinsAfter) text += joiner;

  hb_buffer_t* buffer = hb_buffer_create();
  hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(text.data()), static_cast<int>(text.size()), 0,
                      -1);
  hb_buffer_set_direction(buffer, HB_DIRECTION_RTL);
  hb_buffer_set_script(buffer, HB_SCRIPT_ARABIC);
  // Takes the joiners out of the result, so that they are not among the glyphs compared below.
  hb_buffer_set_flags(buffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
  hb_shape(face->pairs, buffer, nullptr, 0);
  unsigned count = 0;
  const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
  // Dots may be glyphs of their own; the letter is the widest.
  const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, nullptr);
  unsigned widest = 0;
  for (unsigned i = 1; i < count; ++i)
    if (positions[i].x_advance > positions[widest].x_advance) widest = i;
  // After shaping, codepoint holds the glyph's index in the font, no longer a character.
  const unsigned index = count ? glyphs[widest].codepoint : 0;
  hb_buffer_destroy(buffer);
  return index;
}

float Font::Kerning(char32_t left, char32_t right) const {
  // The 0 stored here remains the answer when shaping does not give exactly two glyphs.
  const auto [found, isNew] = kernings.try_emplace({left, right}, 0.f);
  if (!isNew) return found->second;
  hb_buffer_t* pair = hb_buffer_create();
  const std::uint32_t characters[] = {left, right};
  hb_buffer_add_utf32(pair, characters, 2, 0, 2);
  hb_buffer_set_direction(pair, HB_DIRECTION_LTR);
  hb_buffer_set_script(pair, HB_SCRIPT_LATIN);
  // Ligatures would make one character of two.
  const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u}, {HB_TAG('c', 'l', 'i', 'g'), 0, 0, ~0u}};
  hb_shape(face->pairs, pair, features, 2);
  unsigned count = 0;
  const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(pair, &count);
  const hb_glyph_info_t* glyph = hb_buffer_get_glyph_infos(pair, nullptr);
  if (count == 2) {
    const hb_position_t alone = hb_font_get_glyph_h_advance(face->pairs, glyph[0].codepoint);
    // The pair's first advance less its advance alone: 560 - 600 in a font of 1000 units gives
    // -0.04, so the two move together.
    found->second = static_cast<float>(positions[0].x_advance - alone) / static_cast<float>(face->face->units_per_EM);
  }
  hb_buffer_destroy(pair);
  return found->second;
}

const Texture& Font::Atlas() { return TheAtlas().GetTexture(); }
// The border counts inwards and outwards from the edge: 16 of 64 pixels, or 0.25.
float Font::DistanceRange() { return 2.f * glyphBorder / fontPixels; }
