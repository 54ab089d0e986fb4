#pragma once

class ISlotContent;

// Blockers of which goals count the pieces on the board: the cups, not the stacks of them. What
// changes their number announces it, and counters with the kind's name show it.
class CountedPieces {
 public:
  virtual int Pieces() const = 0;
  // Of all on the board that are like this one or its template.
  int PiecesOnBoard() const;

 protected:
  virtual ~CountedPieces() = default;
  void AnnouncePieces() const;
};
