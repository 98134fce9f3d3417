#pragma once
// The pictures behind the start screen, the first thing a player ever sees. The sign-in panel covers the middle, so the
// story lives on the left, a second small joke on the right, and between them light, floor or water.
#include "art/core/picture.h"
#include "art/core/view.h"

namespace art::gallery {

// In the kitchen.
Picture breakfast(const View& view, int frame);
Picture dough(const View& view, int frame);
Picture midnight(const View& view, int frame);
// In the classroom.
Picture classroom(const View& view, int frame);
Picture drawing_lesson(const View& view, int frame);
Picture night_school(const View& view, int frame);
// At the fair.
Picture carnival(const View& view, int frame);
Picture carousel(const View& view, int frame);
Picture morning_after(const View& view, int frame);
// Over the glow.
Picture duo_dungeon(const View& view, int frame);
Picture runaway(const View& view, int frame);
Picture marshmallows(const View& view, int frame);
// In the king's hall.
Picture party_dungeon(const View& view, int frame);
Picture crown_thieves(const View& view, int frame);
Picture bath_day(const View& view, int frame);

Picture name();                     // the game's, above them
Picture walkers(const View& view);  // the atlas of small figures that cross the screen

std::string page_look(const View& view);  // the style sheet with the look of the page around the browser build

}  // namespace art::gallery
