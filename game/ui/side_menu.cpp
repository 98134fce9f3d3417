/*
 * Builds the menu of a scene anew whenever it is opened, from a policy document that names the
 * entries of its pages. toggle() drops the last sheet and calls build(), unless that sheet was
 * still to be seen. build() turns those items of the policy that have a registered entry into
 * buttons, and fit() dresses these for the sheet's shape. A press goes through choose(), which
 * hides the sheet before it opens the entry. update() hides it as well, once the role differs from
 * the one noted in build().
 */
#include "game/ui/side_menu.h"

#include "engine/ui/ui.h"
#include "game/ui/button_margins.h"

namespace game {

using engine::Button;

namespace {

constexpr char policy_file[] = "ports/ui-icon-parity-v2/policy-v1.json";

}  // namespace

engine::Result<SideMenu::Policy> SideMenu::Policy::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const engine::JsonReader& json) {
        const auto items = [&](const char* page) {
            std::vector<Item> found;
            for (const engine::JsonReader& item : json[page].items())
                found.push_back({static_cast<int>(item["id"].integer()), item["label"].text()});
            return found;
        };
        return Policy{.player = items("playerItems"),
                      .game_master = items("gmItems"),
                      .width = json["width"].number(),
                      .edge_gap = json["edgeGap"].number()};
    });
}

SideMenu::SideMenu(engine::Ui& ui, const Interface& interface, Policy policy, std::function<bool()> is_game_master)
    : ui_(ui), interface_(interface), policy_(std::move(policy)), is_game_master_(std::move(is_game_master)) {}

// Visibility is read before the sheet is let go. One that was hidden by choose() or update()
// counts as closed, so the next call builds a new one, with the role and the labels of that
// moment.
void SideMenu::toggle() {
    const bool open = sheet_ && sheet_->visible();
    sheet_.reset();
    if (!open) build();
}

void SideMenu::update() {
    if (sheet_ && sheet_->visible() && is_game_master_() != for_master_) sheet_->hide();
}

void SideMenu::build() {
    sheet_ = ui_.add<Sheet>(interface_, SheetForm{.title = "MENU",
                                                  .icon = "menu",
                                                  .width = policy_.width,
                                                  .closer = interface_.theme.mobile() ? "Close" : "",
                                                  .corner = {1, 0.5},
                                                  .apart = {-policy_.edge_gap, 0}});
    // These still point into the sheet that toggle() has let go of, and fit() walks over all of
    // them.
    buttons_.clear();
    engine::Control& player = add_page(policy_.player, false);
    for_master_ = is_game_master_();
    if (for_master_) {
        auto& tabs = sheet_->aside().add<engine::Tabs>();
        tabs.add_tab("Player", player);
        tabs.add_tab("GM tools", add_page(policy_.game_master, true));
    }
    // Set once the pages are filled, since fit() works on buttons_, and before the sheet opens.
    sheet_->on_fit = [this] { fit(); };
    sheet_->open();
}

engine::Control& SideMenu::add_page(const std::vector<Policy::Item>& items, bool for_game_masters) {
    const int tiles = items.size() % 3 == 1 ? 2 : 3;  // none stands alone
    auto& page = sheet_->add_grid({.upright = tiles, .sideways = tiles, .desktop = 2});
    for (const Policy::Item& item : items) {
        const MenuEntries::Entry* entry = entries_.find(item.id);
        // The policy may name entries that nobody has registered; they get no button.
        if (!entry) continue;
        // Asked while building, so a label that changes later shows at the next opening. Without
        // one, or where it is empty, the policy's own label stands.
        const std::string now = entry->label ? entry->label() : "";
        auto& button = page.add<Button>(now.empty() ? item.label : now,
                                        [this, id = item.id, for_game_masters] { choose(id, for_game_masters); });
        if (for_game_masters) button.set_mark("ui_role", "gm");
        set_picture(button, std::string(interface_.icons.menu_role(item.id)));
        button.expand({1, 0});
        buttons_.push_back(&button);
    }
    return page;
}

// Two columns at the right edge. For thumbs it is a sheet of tiles: so many rows would be out of their reach.
void SideMenu::fit() {
    const bool list = sheet_->shape() == Sheet::Shape::desktop;
    for (Button* button : buttons_) {
        button->set_icon_above(!list);
        button->set_text_align(list ? engine::Align::start : engine::Align::center);
        engine::Look& own = button->restyle();
        own.normal = own.hover = own.pressed = own.disabled = nullptr;
        // Both shapes set the font and the size, because the shape may change under the same
        // buttons: a list has to lose what the tiles were given.
        own.font = list ? nullptr : interface_.theme.fonts().text;
        own.font_size = list ? std::nullopt : std::optional(interface_.theme.small_font());
        list ? button->dress() : set_margins(*button, {4, 8, 4, 8});  // three have to fit side by side
    }
}

// The pressed button belongs to the sheet, so that is merely hidden here and let go in toggle().
// The role is asked again, as it may have changed since the page was built, and the entry is
// looked up afresh by its id.
void SideMenu::choose(int id, bool for_game_masters) {
    sheet_->hide();
    if (for_game_masters && !is_game_master_()) return;  // not any more
    if (const MenuEntries::Entry* entry = entries_.find(id)) entry->open();
}

}  // namespace game
