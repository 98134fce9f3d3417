/*
 * Fills a column with two labelled drop-downs, each bound to one text field of the preferences. A
 * constant table gives the labels and the stored values, and a member pointer names the field, so
 * one function serves both.
 */
#include "extras/reserve/model_settings.h"

#include "engine/ui/label.h"
#include "engine/ui/list.h"

namespace reserve {

using Values = game::Preferences::Values;

namespace {

struct Choice {
    const char *label, *value;
};
constexpr Choice resolutions[] = {{"Auto · performance", "auto"},
                                  {"720p · default", "720"},
                                  {"1080p", "1080"},
                                  {"1440p", "1440"},
                                  {"Native display", "native"}};
constexpr Choice styles[] = {{"Muted palette + ink", "palette"}, {"Color toon", "toon"}, {"Monochrome + ink", "ink"}};

// The callback keeps a reference to the preferences and a view of the table, so both have to
// outlive the control. The tables here are static.
void add_choices(engine::Control& into, game::Preferences& preferences, const char* name, std::span<const Choice> all,
                 std::string Values::*kept) {
    into.add<engine::Label>(name);
    std::vector<engine::ListItem> items;
    // Stays -1 when the kept value is in none of the choices.
    int selected = -1;
    for (const Choice& choice : all) {
        if (preferences.values().*kept == choice.value) selected = int(items.size());
        items.push_back({choice.label, int(items.size())});
    }
    into.add<engine::DropDown>(std::move(items), selected,
                               [&preferences, all, kept](const engine::ListItem& picked) {
                                   // Copies the values as they are at the time of picking, so that
                                   // changing one field leaves the others alone. The id is the
                                   // index into the table.
                                   Values values = preferences.values();
                                   values.*kept = all[std::size_t(picked.id)].value;
                                   (void)preferences.set(values);
                               })
        .set_accessible_name(name);
}

}  // namespace

ModelSettings::ModelSettings(game::Preferences& preferences) {
    add_choices(*this, preferences, "Display resolution", resolutions, &Values::resolution);
    add_choices(*this, preferences, "Render style", styles, &Values::render_mode);
}

}  // namespace reserve
