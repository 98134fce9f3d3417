#include "art/interface/interface.h"
#include "art/jobs.h"

namespace art {

void add_interface_jobs(Bakery& files) {
    files.add({"interface/fonts", {}, bake_fonts});
    files.add({"interface/frames", {}, bake_frames});
}

void add_interface_sheets(Bakery& sheets) { sheets.add({"interface/fonts", {}, draw_font_sheet}); }

}  // namespace art
