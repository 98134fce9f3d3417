#include "art/jobs.h"

#include "art/enemies/enemies.h"

namespace art {

void add_enemy_jobs(Bakery& files) {
    // Who lives together shares a page, so that nobody loads what lives elsewhere. mob-policy-v1.json leads to them.
    const std::vector<std::pair<std::string, std::vector<std::string>>> pages{
        {"meadow", {"green", "blossom", "horn", "ember"}},
        {"sluice", {"mire", "mire_blossom", "mire_horn", "mire_ember"}},
        {"foreman", {"foreman"}},
        {"king", {"king"}}};
    for (const auto& page : pages)
        files.add({"enemies/" + page.first, {}, [page](Tray& tray) {
                       std::vector<const enemies::Enemy*> who;
                       for (const std::string& profile : page.second) who.push_back(&enemies::enemy(profile));
                       write_pages(tray, "ports/anime-art-direction-v1/" + page.first + "-mobs-v1", who);
                   }});
}

void add_enemy_sheets(Bakery& sheets) {
    for (const enemies::Enemy& e : enemies::enemies())
        sheets.add({"enemies/" + e.profile, {}, [&e](Tray& tray) { draw_sheet(tray, e); }});
}

}  // namespace art
