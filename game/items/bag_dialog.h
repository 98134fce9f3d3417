#pragma once
// The character's belongings: what it wears around a living picture of it, the bag with its cards, and what can be done
// with one. Every change is a question to the world; the dialog shows what the last answer said.
#include "engine/ui/tabs.h"
#include "game/avatar/character_preview.h"
#include "game/items/card_tile.h"
#include "game/items/name_row.h"
#include "game/items/slot_button.h"
#include "game/ui/sheet.h"

namespace game {

class BagDialog {
public:
    BagDialog(engine::Services& services, const Interface& interface, WorldConnection& connection,
              const ItemParts& items, std::shared_ptr<Wardrobe> wardrobe);
    // Puts potions at hand, and says what became of it. May be empty.
    std::function<std::optional<std::string>(std::size_t place, const std::string& kind)> quick_slots;
    enum class Contents { everything, potions };
    void open(Contents contents = Contents::everything);

private:
    static constexpr std::size_t page_size = 48;

    void add_character(std::shared_ptr<Wardrobe> wardrobe);
    void add_bag();
    void fit();
    void close();

    void populate();
    void fill_slots();
    std::vector<CardStack> shown() const;  // those of the chosen slot, or potions alone
    void press_slot(const std::string& slot);
    void turn_page(int by);
    engine::Task<> request(engine::Json body);

    void show_details(std::string id);
    void fill_details();
    void act(const std::string& action);
    void confirm_destroy();
    engine::Task<> dispose(std::string action);  // "drop", "destroy"

    const Interface& interface_;
    WorldConnection& connection_;
    const ItemParts& items_;
    GearCards cards_;

    engine::Owned<Sheet> sheet_, details_, question_;
    engine::Box& halves_;
    engine::Control &character_, &bag_;
    engine::Tabs* sections_;
    engine::Label *equipped_, *words_;  // the latter: of the question
    CharacterPreview* preview_;
    std::vector<SlotButton*> slots_;
    engine::Control *others_, *tiles_;
    engine::Control* pager_;
    engine::Button *previous_, *next_, *refresh_, *all_;
    engine::Handle<NameRow> name_;

    Contents contents_ = Contents::everything;
    std::size_t page_ = 0;
    bool newest_first_ = true;  // the next cards open on the page of the newest
    std::string slot_filter_, selected_;
    Inquiry inquiry_, detail_inquiry_;
    engine::Tasks tasks_;
};

}  // namespace game
