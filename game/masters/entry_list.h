#pragma once
// Everybody of one kind on a live map, a row each: who, how much health is left, and where. A new reading changes what
// differs and nothing else; the rows in sight stay where they are.
#include "engine/ui/list.h"
#include "game/masters/live_signs.h"
#include "game/ui/interface.h"

namespace game {

class EntryList final : public engine::List {
public:
    EntryList(const Interface& interface, const LiveSigns& signs, std::function<void(const std::string&)> on_choose);

    void show(LiveKind kind, const std::vector<LiveEntry>& entries, std::string_view chosen, bool sure);
    bool key(const engine::KeyEvent& event) override;  // who is led to is chosen

protected:
    void draw(const engine::Painter& painter) const override;
    double draw_row(engine::Painter painter, int index, engine::Vec2 size) const override;

private:
    void keep_in_place(const std::vector<LiveEntry>& now);

    const Interface& interface_;
    const LiveSigns& signs_;
    LiveKind kind_ = LiveKind::player;
    std::vector<LiveEntry> entries_;
    bool sure_ = false;
};

// What is known of one of them: keys and values, in as many columns as fit.
class EntryDetails final : public engine::Control {
public:
    explicit EntryDetails(const Interface& interface) : interface_(interface) {}
    void set_text(std::string text);
    std::string_view text() const override { return text_; }

protected:
    double measure_width() const override { return 0; }
    double measure_height(double width) const override;
    void draw(const engine::Painter& painter) const override;

private:
    int columns(double width) const;
    const Interface& interface_;
    std::string text_;
    std::vector<std::string_view> lines_;
};

// How many there are of each kind: in a row, or below one another where there is no room.
class EntryTotals final : public engine::Control {
public:
    EntryTotals(const Interface& interface, const LiveSigns& signs) : interface_(interface), signs_(signs) {}
    void show(const LiveMap* map);
    std::string_view text() const override { return text_; }

protected:
    double measure_width() const override { return 0; }
    double measure_height(double width) const override;
    void draw(const engine::Painter& painter) const override;

private:
    engine::Lettering letters(const engine::FontRef& font) const;
    double width_of(std::size_t kind) const;
    bool fits(double width) const;  // in a row

    const Interface& interface_;
    const LiveSigns& signs_;
    std::string text_;
    std::array<std::string, live_kinds> counts_;
};

constexpr std::array<const char*, live_kinds> live_kind_names = {"Players", "Mobs", "Bosses", "Actors", "Events"};

}  // namespace game
