#include "art/jobs.h"

#include "art/core/files.h"
#include "art/preview/starting_area.h"

namespace art {

void add_preview_sheets(Bakery& sheets) {
    auto view = [&](const std::string& name, const preview::Moment& moment) {
        sheets.add({"preview/" + name, {}, [=](Tray& tray) {
                        tray.write(name + ".png", png(preview::starting_area(tray, moment)));
                    }});
    };
    view("place-day", {});
    view("place-night", {.night = true});
    view("place-door", {.x = 12, .z = -19});
    view("place-path", {.x = 11.5, .z = -3});
    view("place-slope", {.x = 18.5, .z = 11});
    view("place-meadow", {.x = 12, .z = 25});
    view("place-turned", {.x = 12, .z = 8, .quarter = 1});
}

}  // namespace art
