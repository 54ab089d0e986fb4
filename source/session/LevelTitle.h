#pragma once

class Text;

// The title of the windows before and after a try: which level it is. Challenges stand out.
namespace LevelTitle {

// On the window's ribbon.
void Show(Text& title);

}  // namespace LevelTitle
