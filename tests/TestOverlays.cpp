/*
 * Plays moves on small boards written as rows of letters and checks what covers, foam and other
 * special contents do in answer. A BlockerLevel builds the board, Place and BoardContents::Add put
 * in what the rows can't say, Play carries out the moves, and Read gives the rows back for
 * comparison. Simple rules stand in tables of a board before, the moves and the board after; rules
 * about counts, drawing order or names have tests of their own.
 */
#include <algorithm>
#include "BlockerFixture.h"

#include "board/BoardContents.h"
#include "board/Project.h"
#include "board/SimpleChip.h"
#include "board/blockers/Bubble.h"
#include "board/bombs/GrayBomb.h"
#include "board/effects/CollectionEffect.h"
#include "engine/Engine.h"
#include "engine/Sprite.h"
#include "engine/SpriteRenderer.h"
#include "engine/Templates.h"

TEST_CASE("Blocks that lie over a chip") {
  // Rows are written from the top, but y counts from the bottom: in the first case tap 0 1 hits
  // the upper of two rows. A capital is a chip under the cover, a small letter a bare chip. In the
  // second case the three b go and R lands at the bottom as r, while its bubble stays on top as 1.
  CheckBlocker("Bubble",
               {{"it goes with its chip", {"Rr.", "bgg"}, "tap 0 1", {"...", "bgg"}},
                {"and keeps none from falling", {"R.", "b.", "bg", "bg"}, "tap 0 0", {"1.", "..", ".g", "rg"}},
                {"a bomb bursts it", {"@R", "gb"}, "tap 0 1", {"..", ".."}}});
  // Beside means sharing an edge. In the second case the cleared pair lies at 1 0 and 2 0 and the
  // cage at 0 1, a diagonal away, so it stays shut. In the third the match right below opens the
  // cage, and the chip then falls two cells.
  CheckBlocker("Cage", {{"a match beside it frees the chip", {"Gr", "br"}, "tap 1 0", {"g.", "b."}},
                        {"one across doesn't", {"Gb.", "brr"}, "tap 1 0", {"G..", "bb."}},
                        {"it holds its chip", {"G.", "r.", "r."}, "tap 0 0", {"..", "..", "g."}},
                        {"a bomb breaks only the cage", {"@G"}, "tap 0 0", {".g"}}});
  CheckBlocker("Sand", {{"a match beside it clears it", {"Gr", "br"}, "tap 1 0", {"g.", "b."}},
                        {"chips fall through it", {"b.", "1.", "rr"}, "tap 0 0", {"..", "..", "b."}}});
  // In the second case the blast hits the block in the middle row. The b above it stays up
  // although the lowest cell is empty.
  CheckBlocker("UndeadBlocker", {{"nothing breaks it", {"1r", "gr"}, "tap 1 0 blast 0 1 vacuum 0 1", {"1.", "g."}},
                                 {"nothing falls into it", {"b", "1", "."}, "blast 0 1", {"b", "1", "."}}});
}

TEST_CASE("A chip sits between the bars of its cage") {
  const BlockerLevel level("Cage", {"g.", ".G"});
  const auto orderOf = [](const SceneObject& part) { return part.GetBelow<SpriteRenderer>()->sortingOrder; };
  const SceneObject& cage = *level.At(1, 0).block->object;
  const int chip = level.At(1, 0).SortingOrder();
  // Higher sorting orders are drawn later, so the chip covers the back bars and is covered by the
  // front ones.
  CHECK(orderOf(*cage.FindBelow("Back")) < chip);
  CHECK(orderOf(*cage.FindBelow("Front")) > chip);
}

TEST_CASE("Foam spreads after each move in which none was cleared away") {
  const auto count = [](const BlockerLevel& level) {
    int foam = 0;
    for (const std::string& row : level.Read()) foam += static_cast<int>(std::ranges::count(row, '1'));
    return foam;
  };
  BlockerLevel level("Foam", {"1gbg", "brbg", "gbrr", "rr1b"});
  level.Play("tap 2 1");
  // The tapped pair lies at 2 1 and 3 1, right above the foam at 2 0. That foam goes, and because
  // one was cleared the other doesn't spread: 2 - 1 = 1.
  CHECK(count(level) == 1);  // the match was beside the other
  level.Play("tap 0 0");
  // This match and the next touch no foam, so the count grows by one each time, to 2 and then 3.
  CHECK(count(level) == 2);
  level.Play("tap 3 2");
  CHECK(count(level) == 3);
}

TEST_CASE("Foam never takes what a goal asks for, nor what is caged") {
  BlockerLevel level("Foam", {"rr.1", "...g"});
  level.Place("Cage", 3, 0);
  BoardContents::Add(Content::GetTemplate<ISlotContent>("Crate"), &level.At(2, 1), ItemColor::Unknown, true);
  // The foam at 3 1 has two neighbours, the crate at 2 1 and the caged chip at 3 0. The tapped
  // pair doesn't touch it, so it is due to spread and has to refuse both.
  level.Play("tap 0 1");
  CHECK(level.Read()[0].back() == '1');
  CHECK(level.At(2, 1).chip->object->name == "Crate");
  CHECK(level.ChipAt(3, 0).object->name == "SimpleChip");
}

TEST_CASE("Foam never grows where nothing could clear it away") {
  BlockerLevel level("Foam", {"rr.1"});
  level.Place("UndeadBlocker", 2, 0);
  level.Play("tap 0 0");
  CHECK_FALSE(level.At(2, 0).chip);
}

TEST_CASE("A sponge covers all around it with bubbles, but no wall and no second cover") {
  BlockerLevel level("Sponge", {"bgbg", "g1rb", "bgrg"});
  BoardContents::Add(Content::GetTemplate<ISlotContent>("Toaster"), &level.At(0, 0), ItemColor::Unknown, true);
  level.Place("Cage", 0, 1);
  level.Play("tap 2 0");
  CHECK(Bubble::CountOnBoard() == 7);
  CHECK(level.At(0, 1).block->object->name == "Cage");
  // This cell is two columns away from the sponge at 1 1, and the bubbles reach one cell far.
  CHECK_FALSE(level.At(3, 0).block);
}

TEST_CASE("Shooters bring what the goal asks for, and then stop") {
  BlockerLevel level("BubbleShooter", {"gbgb", "bgbg", "1rgb"}, 3);
  // The last 3 is the point: with as many bubbles on the board as the goal wants, a fourth blast
  // adds none.
  for (const int bubbles : {1, 2, 3, 3}) {
    level.Play("blast 0 0");
    CHECK(Bubble::CountOnBoard() == bubbles);
  }
  BlockerLevel without("BubbleShooter", {"gbgb", "bgbg", "1rgb"});
  without.Play("blast 0 0");
  CHECK(Bubble::CountOnBoard() == 0);
}

TEST_CASE("A bag throws presents among the chips, once a move") {
  BlockerLevel level("SantaClausBag", {"gbgb", "rgbg", "1rgb"}, 3);
  const auto gifts = [] {
    return ILiveContent::GetAll<ISlotContent>(nullptr, Content::GetTemplate<ISlotContent>("GiftBox")).size();
  };
  level.Play("blast 0 0");
  CHECK(gifts() == 1);
  level.Play("hit 1 0");  // the chip beside it, but not by a match
  CHECK(gifts() == 1);
  // The gift already there and one for each of these blasts would make 4, but the goal of 3 is the
  // limit.
  level.Play("blast 0 0 blast 0 0 blast 0 0");
  CHECK(gifts() == 3);
}

TEST_CASE("What flies looks like what it stands for") {
  const BlockerLevel level("Crate", {"3."});
  const auto pictureOf = [](const ISlotContent& item, ItemColor color) {
    auto* shot = Content::Emit<CollectionEffect>("ChipFlight");
    shot->SetItem(item, color);
    return shot->icon->sprite->name;
  };
  CHECK(pictureOf(*Content::GetTemplate<ISlotContent>("ColorGiftBox"), ItemColor::Green) == "green_gift_box");
  // A sweep takes all layers before the goal hears of it.
  level.ChipAt(0, 0).As<ILayered>()->OnChangeLayer(0);
  Engine::Frame(0.02f);
  CHECK(pictureOf(level.ChipAt(0, 0), ItemColor::Unknown).starts_with("crate"));
}

TEST_CASE("A balloon rises by a cell after each action, unless something below it moved") {
  // In the first case the balloon changes places with the g above it. In the second the two r
  // below it vanish, so it drops two cells and doesn't rise in that move. In the third it is in
  // the top row already and stays there.
  const BlockerCase cases[] = {
      {"it rises", {"b..g", "g..g", "1.rr"}, "tap 2 0", {"b...", "1..g", "g..g"}},
      {"it falls with its column", {"b..g", "1..g", "r...", "r..."}, "tap 0 0", {"....", "....", "b..g", "1..g"}},
      {"it passes no stone", {"1.g", "b.g"}, "tap 2 0", {"1..", "b.."}}};
  for (const BlockerCase& one : cases) {
    CAPTURE(one.what);
    BlockerLevel level("Balloon", one.before);
    for (int i = 0; i < 60; ++i) Engine::Frame(0.01f);  // it looks around first
    level.Play(one.acts);
    CHECK(level.Read() == one.after);
  }
}

TEST_CASE("A balloon leaves with the move that brings it to its exit") {
  BlockerLevel level("Balloon", {"b..g", "1..g", "g.rr"});
  level.Place("DropSlot", 0, 2);
  Project::main->chip_start_velosity = Project::main->chip_max_velocity;  // as in the game
  for (int i = 0; i < 60; ++i) Engine::Frame(0.01f);
  level.Play("tap 2 0");
  // The balloon rises from 0 1 to its exit at 0 2 and is gone within the same move. The b it
  // passed has come down to 0 1.
  CHECK(level.Read() == Rows{"....", "b..g", "g..g"});
}

TEST_CASE("Foam knows by their names what it must not grow over") {
  BlockerLevel level("Foam", {"."});
  for (ISlotContent* content : Content::GetTemplateList<ISlotContent>()) {
    const auto* chip = content->As<IChip>();
    // Contents that are no chips, or have no template among the blockers, are skipped. An empty
    // short name is thus left as the mark of a plain chip, which the last check confirms.
    if (!chip || !Templates::Find("Board/Blockers/" + content->object->name)) continue;
    CAPTURE(content->object->name);
    CHECK_FALSE(chip->shortName.empty());
  }
  CHECK(Content::GetTemplate<SimpleChip>()->shortName.empty());
}
