// Boards with all blockers, to be opened while a level is played.

#include "board/SessionInfo.h"
#include "board/levels/LevelDesign.h"
#include "pilot/LevelSketch.h"
#include "pilot/Sample.h"
#include "session/FieldAssistant.h"
#include "session/SessionAssistant.h"
#include "session/rules/LevelRule.h"

namespace {

// Swaps the board under a running level for one drawn from rows of characters. The legend tells
// which blocker a character stands for. It needs a level in play, because it starts from the
// current session's rule and field.
void PlayInstead(const std::vector<std::string>& rows, const std::map<char, std::string>& legend) {
  // The order matters: the old rule's routines stop while their field is still there, and the new
  // session starts only after that field was removed.
  SessionInfo::current->rule->StopRoutines();
  FieldAssistant::main->RemoveField();
  SessionAssistant::main->StartSession(LevelSketch::Draw(rows, legend));
}

}  // namespace

// Eight rows of nine cells. The digits are one kind of blocker, a crate, with one to three layers.
// 'B' and 'G' each form a square of two by two cells with their dots, the letter in the upper left
// corner.
static const Sample layers("blockers with layers", [] {
  PlayInstead({"?????????",  //
               "?123?abc?",  //
               "?????????",  //
               "?TLJ?DPC?",  //
               "?????????",  //
               "?B.?G.?K?",  //
               "?..?..???",  //
               "?????????"},
              {{'1', "Crate layer=1"},
               {'2', "Crate layer=2"},
               {'3', "Crate layer=3"},
               {'a', "Pineapple layer=3"},
               {'b', "GoldbarCement layer=4"},
               {'c', "TeaCup"},
               {'T', "TreasureChest"},
               {'L', "LightBulb"},
               {'J', "JewelleryBox"},
               {'D', "Durian"},
               {'P', "PaintBucket"},
               {'C', "CuckooClock"},
               {'B', "Cup"},
               {'G', "GiantPiggyBank"},
               {'K', "BoltNut"}});
});

// The legend tells capitals from small letters: 'C' is a ColorCrate and 'c' a Cactus. A letter
// holds for its own board only, as 'C' is a CuckooClock on the board above. 'H' is the one blocker
// here with dots, again two by two cells.
static const Sample others("blockers without layers", [] {
  PlayInstead({"?????????",  //
               "?CGV?LSP?",  //
               "?????????",  //
               "?IXB?H.??",  //
               "?????..??",  //
               "?c???????",  //
               "?????????",  //
               "??T???M??"},
              {{'C', "ColorCrate"},
               {'G', "ColorGiftBox"},
               {'V', "Vase"},
               {'L', "PaperLantern"},
               {'S', "CoinSafe open=1"},
               {'P', "PiggyBank"},
               {'I', "IronCrate"},
               {'X', "StoneChip"},
               {'B', "GiftBox"},
               {'H', "BigCactus"},
               {'c', "Cactus"},
               {'T', "Toaster"},
               {'M', "ConcreteMixer"}});
});

// There are two ways to cover several cells. 'W' and 'K' are repeated in each cell, six and five
// of them, and needn't form a rectangle. 'L', 'V' and 'U' are written once, and dots fill the
// rest: the dot lies to the right of 'V', with direction 0, and below 'U', with direction 3.
static const Sample areas("blockers that cover several cells", [] {
  PlayInstead({"?????????",  //
               "?WWW??KK?",  //
               "??WWW?KK?",  //
               "??????K??",  //
               "?L.??????",  //
               "?..?V.???",  //
               "???????U?",  //
               "???????.?"},
              {{'W', "Wallpaper"},
               {'K', "WoodConveyor"},
               {'L', "LavaLamp layer=4"},
               {'V', "VacuumCleaner fill=6 direction=0"},
               {'U', "VacuumCleaner fill=9 direction=3"}});
});

// 'S' and 'R' are the same blocker with different directions, so each needs a letter of its own;
// 'R' stands in the last column. The five bubbles leave a gap in the middle of their lower row.
static const Sample covers("blockers that cover others", [] {
  PlayInstead({"?????????",  //
               "?bbb?ccc?",  //
               "?b?b?????",  //
               "??????ss?",  //
               "?fO??sss?",  //
               "?????????",  //
               "?A??S???R",  //
               "UU????G??"},
              {{'b', "Bubble"},
               {'c', "Cage"},
               {'s', "Sand"},
               {'f', "Foam"},
               {'O', "Sponge"},
               {'A', "Balloon"},
               {'S', "BubbleShooter direction=0"},
               {'R', "BubbleShooter direction=1"},
               {'G', "SantaClausBag"},
               {'U', "UndeadBlocker"}});
});
