/*
 * Sorts the kinds that an actor wears into an Outfit and shows it in the tables. The catalogue
 * from load() tells outfit_of() where each kind belongs. wear() and undress() must cover the same
 * five tables, or rows stay behind.
 */
#include "local_world/outfits.h"

namespace local_world {

engine::Result<Wearables> Wearables::load(const engine::Package& package) {
    return engine::read_document(package, "inventory-dor119.json", [](const engine::JsonReader& read) {
        Wearables catalog;
        for (const engine::JsonReader& kind : read["kinds"].members()) {
            // Checked while it has 64 bits: cast first, 4294967296 would pass as 0, which means
            // "no bit".
            const std::int64_t bit = kind.has("bit") ? kind["bit"].integer() : 0;
            if (bit < 0 || bit > UINT32_MAX) kind.refuse("has no 32-bit \"bit\"");
            catalog.kinds_[kind.key()] = {kind["slot"].text(), static_cast<std::uint32_t>(bit)};
        }
        return catalog;
    });
}

const Wearables::Kind* Wearables::find(const std::string& kind) const {
    const auto found = kinds_.find(kind);
    return found == kinds_.end() ? nullptr : &found->second;
}

// Unknown kinds count as formal wear, like those without a bit, so nothing worn is lost. Armour
// adds up: bits 4 and 8 give 12. Of two weapons or mounts the last one stays.
Outfit outfit_of(const Wearables& catalog, const std::vector<std::string>& worn, bool mounted) {
    Outfit outfit;
    for (const std::string& name : worn) {
        const Wearables::Kind* kind = catalog.find(name);
        if (!kind || (kind->bit == 0 && kind->slot != "weapon" && kind->slot != "mount"))
            outfit.formal_wear.push_back(name);
        else if (kind->slot == "weapon")
            outfit.weapon = name;
        else if (kind->slot == "mount")
            outfit.mount = name;
        else
            outfit.armor |= kind->bit;
    }
    outfit.mounted = mounted && !outfit.mount.empty();
    return outfit;
}

// Puts a row in each table even for what isn't worn, so that taking off a weapon overwrites the
// earlier true with false.
void wear(WorldTables& tables, const std::string& actor, const Outfit& outfit) {
    tables.armor.put({actor, outfit.armor});
    tables.lightsabers.put({actor, outfit.weapon == "lightsaber"});
    tables.guns.put({actor, outfit.weapon == "pixel_blaster"});
    tables.mounts.put({actor, outfit.mounted, outfit.mount});
    tables.formal_wear.put({actor, outfit.formal_wear});
}

void undress(WorldTables& tables, const std::string& actor) {
    tables.armor.erase(actor);
    tables.lightsabers.erase(actor);
    tables.guns.erase(actor);
    tables.mounts.erase(actor);
    tables.formal_wear.erase(actor);
}

}  // namespace local_world
