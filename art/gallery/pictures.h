#pragma once
// The five pictures behind the start screen, the first thing a player ever sees. The sign-in panel covers the middle,
// so the story lives on the left, a second small joke on the right, and between them light, floor or water.
#include "art/core/picture.h"
#include "art/core/view.h"

namespace art::gallery {

Picture breakfast(const View& view, int frame);
Picture classroom(const View& view, int frame);
Picture carnival(const View& view, int frame);
Picture duo_dungeon(const View& view, int frame);
Picture party_dungeon(const View& view, int frame);

Picture name();                     // the game's, above them
Picture walkers(const View& view);  // the atlas of small figures that cross the screen

std::string page_look(const View& view);  // the style sheet with the look of the page around the browser build

}  // namespace art::gallery
