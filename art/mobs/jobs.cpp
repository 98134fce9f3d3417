#include "art/jobs.h"

#include "art/mobs/mobs.h"

namespace art {

void add_mob_jobs(Bakery& files) {
    // Who lives together shares a page, so that nobody loads what lives elsewhere. mob-policy-v1.json leads to them.
    const std::vector<std::pair<std::string, std::vector<std::string>>> pages{
        {"meadow", {"green", "blossom", "horn", "ember"}},
        {"sluice", {"mire", "mire_blossom", "mire_horn", "mire_ember"}},
        {"foreman", {"foreman"}},
        {"king", {"king"}}};
    for (const auto& page : pages)
        files.add({"mobs/" + page.first, {}, [page](Tray& tray) {
                       std::vector<const mobs::Mob*> who;
                       for (const std::string& profile : page.second) who.push_back(&mobs::mob(profile));
                       write_pages(tray, "ports/anime-art-direction-v1/" + page.first + "-mobs-v1", who);
                   }});
}

void add_mob_sheets(Bakery& sheets) {
    for (const mobs::Mob& e : mobs::mobs())
        sheets.add({"mobs/" + e.profile, {}, [&e](Tray& tray) { draw_sheet(tray, e); }});
}

}  // namespace art
