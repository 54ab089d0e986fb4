/*
 * Paints the marks in list order, each as a box filled with its own colour.
 */
#include "engine/TextMarks.h"

#include "engine/Classes.h"
#include "engine/Painter.h"

template struct Registered<TextMarks>;

void TextMarks::Draw(Painter& painter) {
  for (const Mark& mark : marks) painter.Fill(mark.box, mark.color);
}
