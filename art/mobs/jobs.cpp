#include "art/jobs.h"

#include "art/mobs/mobs.h"

namespace art {
namespace {

const std::string folder = "ports/anime-art-direction-v1/", policy_file = folder + "mob-policy-v1.json";

std::string page_of(const std::string& home) { return folder + home + "-mobs-v1"; }

}  // namespace

void add_mob_jobs(Bakery& files) {
    std::map<std::string, std::vector<const mobs::Mob*>> homes;
    for (const mobs::Mob& mob : mobs::mobs()) homes[mob.home].push_back(&mob);
    for (const auto& [home, who] : homes)
        files.add(
            {"mobs/" + home, {}, [home = home, who = who](Tray& tray) { write_pages(tray, page_of(home), who); }});
    files.add({"mobs/policy", {}, [](Tray& tray) {
                   engine::Json policy = tray.json(policy_file);
                   for (const mobs::Mob& mob : mobs::mobs())
                       policy["atlases"][mob.profile] = page_of(mob.home) + ".json";
                   tray.write_json(policy_file, policy);
               }});
}

void add_mob_sheets(Bakery& sheets) {
    for (const mobs::Mob& e : mobs::mobs())
        sheets.add({"mobs/" + e.profile, {}, [&e](Tray& tray) { draw_sheet(tray, e); }});
}

}  // namespace art
