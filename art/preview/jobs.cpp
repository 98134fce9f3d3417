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
    view("place-turned", {.x = 12, .z = 8, .quarter = 1});
}

}  // namespace art
