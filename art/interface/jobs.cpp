/*
 * Pairs names under interface/ with the functions that do the work, in two separate lists: one of
 * baking functions, one of functions that draw sheets. The functions are only handed over here,
 * not called.
 */
#include "art/jobs.h"

#include "art/interface/interface.h"

namespace art {

void add_interface_jobs(Bakery& files) {
    files.add({"interface/fonts", {}, bake_fonts});
    files.add({"interface/letters", {}, bake_letters});
    files.add({"interface/frames", {}, bake_frames});
    files.add({"interface/policies", {}, bake_policies});
    files.add({"interface/information", {}, bake_information});
    files.add({"interface/icons", {}, bake_icons});
    files.add({"interface/equipment-icons", {}, bake_equipment_icons});
    files.add({"interface/cut-icons", {}, bake_cut_icons});
    files.add({"interface/skill-icons", {}, bake_skill_icons});
    files.add({"interface/turntables", {}, bake_turntables});
}

// Independent of the list above: a name can be baked without having a sheet.
void add_interface_sheets(Bakery& sheets) {
    sheets.add({"interface/fonts", {}, draw_font_sheet});
    sheets.add({"interface/icons", {}, draw_icon_sheet});
    sheets.add({"interface/frames", {}, draw_frame_sheet});
}

}  // namespace art
