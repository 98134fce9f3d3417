#pragma once
// A game master looks an item up and gives it to a player. Nothing is given twice, and no grant is lost: it is saved
// before it is sent, and until the server has confirmed or refused it, the dialog offers nothing but to ask again.
#include "engine/ui/list.h"
#include "engine/ui/number_field.h"
#include "engine/ui/tabs.h"
#include "game/items/thumbnails.h"
#include "game/masters/gate.h"
#include "game/masters/item_grant.h"
#include "game/ui/inquiry.h"
#include "game/ui/sheet.h"

namespace game {

class ItemLookup {
public:
    ItemLookup(engine::Services& services, const Interface& interface, WorldConnection& connection, MasterGate& gate,
               const Thumbnails& thumbnails);

    void open();

    struct Article {
        std::string kind, name, category, type, description, restriction, icon;
        bool grantable = false;

        static Article read(const engine::Json& item);
        bool fits(std::string_view search) const;  // capitals, blanks, hyphens and underscores don't matter
    };

private:
    using Player = ItemGrant::Player;

    void add_items();
    void add_grant();
    void fit();

    engine::Task<> load();
    void take_up(ItemGrant grant);  // one that was left open
    void search();
    void choose(const Article* article);
    engine::Task<> find_players(bool next);
    void show_players(std::vector<Player> players);
    const Player* recipient() const;
    engine::Icon icon_of(const Article& article, double points = 48) const;

    bool connected();
    void press_grant();
    void confirm();
    engine::Task<> send();
    void settle(const ApiResult& answer);
    engine::Task<> renew_bag();
    void refresh();

    engine::Services& services_;
    const Interface& interface_;
    WorldConnection& connection_;
    const MasterGate& gate_;
    const Thumbnails& thumbnails_;
    GrantFile file_;

    std::vector<Article> articles_;
    std::vector<const Article*> shown_;
    const Article* selected_ = nullptr;
    std::vector<Player> players_;
    std::string self_, cursor_;                 // the own id; where the next page of players begins
    std::optional<ItemGrant> asked_, pending_;  // to be confirmed by the game master, and by the server

    engine::Owned<Sheet> sheet_, question_;
    engine::Tabs* sections_;
    engine::Box* halves_;
    engine::Column *items_, *grant_;
    engine::LineEdit *search_, *player_;
    engine::ScrollArea* area_;
    engine::List* list_;
    engine::Picture *picture_, *asked_picture_;
    engine::Label *name_, *about_, *heading_, *words_;
    engine::DropDown* recipients_;
    engine::NumberField* quantity_;
    engine::Button *find_, *next_, *give_;
    StateLine* line_;
    Inquiry inquiry_;
    engine::Connection closed_;
    engine::Tasks tasks_;
};

}  // namespace game
