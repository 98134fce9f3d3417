/*
 * Keeps small frames for the other members and one button for a pending invite, beside the
 * player's plate or under the map. read() takes in the company once per revision, fills the
 * frames, tells by toast who left or who invites, and calls place(); lay_out() stores the space
 * and calls it too. place() leaves what is covered in bottom_ and beside_plate_, and read()
 * compares these to tell its caller whether that has changed.
 */
#include "game/social/party_hud.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/utf8.h"
#include "game/social/chat_log.h"

namespace game {

using engine::Color;
using engine::Rect;

namespace {

constexpr engine::Vec2 frame_size{154, 54};
constexpr double beside = 12, below_edge = 8, step = 60, print = 16;
constexpr double inset = 7, bar = frame_size.x - 2 * inset;

}  // namespace

class PartyHud::Frame final : public engine::Control {
public:
    Frame(const DesignTheme& theme, const PortraitPolicy::Palette& colors) : theme_(theme), colors_(colors) {}

    void show(const Company::Member& member) {
        if (member == member_) return;
        member_ = member;
        name_ = short_name(member.name);
        details_ = !member.online            ? "OFFLINE"
                   : !member.pastime.empty() ? engine::upper_case(member.pastime)
                                             : fmt::format("{:.0f}/{:.0f} HP", member.health, member.max_health);
        told_ = name_ + " · " + details_;
        redraw();
    }
    std::string_view text() const override { return told_; }

protected:
    void draw(const engine::Painter& painter) const override {
        engine::Painter pen = painter;
        const engine::FontRef& font = theme_.fonts().small;
        theme_.glass(colors_.fill, 0.76f).draw(painter, {0, 0, frame_size.x, frame_size.y});
        pen.text(font, print, name_, {inset, 16}, member_.online ? colors_.text : colors_.muted);
        draw_bar(pen, 23, 7, member_.health / std::max(1.0, member_.max_health), colors_.hp);
        draw_bar(pen, 34, 4, member_.mana / std::max(1.0, member_.max_mana), colors_.mp);
        pen.text(font, print, details_, {inset, 49}, colors_.muted);
    }

private:
    void draw_bar(engine::Painter& pen, double y, double height, double share, Color color) const {
        pen.rect({inset, y, bar, height}, colors_.track);
        // Half a share fills 70 of the 140; the clamp holds the bar within its track when a value
        // passes its maximum.
        pen.rect({inset, y, std::round(bar * std::clamp(share, 0.0, 1.0)), height},
                 member_.online ? color : colors_.inner);
    }

    const DesignTheme& theme_;
    const PortraitPolicy::Palette& colors_;
    Company::Member member_;
    std::string name_, details_, told_;
};

// invite_ refers to a button on the canvas of layer_, so layer_ has to be declared before it. A
// click runs open_dialog; it accepts nothing by itself.
PartyHud::PartyHud(const Foreground& front, const PortraitPolicy& policy, std::function<void()> open_dialog)
    : toasts_(front.toasts),
      layer_(front.services.ui),
      invite_(layer_.canvas().add<GlassButton>(front.interface.theme, "", std::move(open_dialog))) {
    invite_.set_visible(false);
    invite_.restyle().font = front.interface.theme.fonts().text;
    set_tone(invite_, Tone::news);
    for (Frame*& frame : frames_) {
        frame = &layer_.canvas().add<Frame>(front.interface.theme, policy.palette);
        frame->set_visible(false);
    }
}

bool PartyHud::read(const Company& company) {
    // read_ starts at 0, so a company at revision 0 counts as read.
    if (std::exchange(read_, company.revision()) == company.revision()) return false;
    const std::pair before(bottom_, beside_plate_);
    auto frame = frames_.begin();
    std::vector<std::string> friends;
    for (const Company::Member& member : company.members()) {
        // The player needs no frame, and members beyond the last frame are left out, also from the
        // list of friends.
        if (member.self || frame == frames_.end()) continue;
        friends.push_back(shown_line(member.name));
        (*frame)->show(member);
        (*frame++)->set_visible(true);
    }
    for (; frame != frames_.end(); ++frame) (*frame)->set_visible(false);

    tell_who_left(std::move(friends));

    std::string host;  // who asked last
    for (const Company::Request& request : company.requests())
        if (request.incoming && request.kind == "party") host = shown_line(request.name);
    // Whoever is still the last to have asked gets no second toast; once the request is gone, a
    // new one from the same name shows it again.
    if (host != invited_by_ && !host.empty()) toasts_.show(host + " invites you to a party");
    invited_by_ = std::move(host);
    invite_.set_text("Join " + short_name(invited_by_) + "?");
    invite_.set_visible(!invited_by_.empty());
    place();
    return std::pair(bottom_, beside_plate_) != before;
}

// Without friends it may be the player who left.
void PartyHud::tell_who_left(std::vector<std::string> friends) {
    const std::vector<std::string> before = std::exchange(friends_, std::move(friends));
    // Only a smaller party is news: if one goes as another comes, the count stays and nothing is
    // told.
    if (friends_.size() >= before.size()) return;
    if (friends_.empty()) return toasts_.add("You're on your own again");
    for (const std::string& name : before)
        if (std::ranges::count(friends_, name) == 0) toasts_.add(name + " left your party");
}

void PartyHud::lay_out(const HudSpace& space, const engine::Rect& map) {
    space_ = space;
    map_ = map;
    layer_.lay_out(space);
    // place() asks for the button's least width, so the letters must have their size first.
    invite_.restyle().font_size = space.letters;
    place();
}

// Below each other, as large as the player's own plate; the invite stands after those who are there. Where there is no
// room between plate and map, all of them stand under the map.
void PartyHud::place() {
    const double scale = space_.plate_scale,
                 width = std::max(frame_size.x * scale, invite_.visible() ? invite_.least_width() + 16 : 0);
    double left = space_.plate().right() + beside, y = space_.plate().y + below_edge;
    // At scale 1 with a plate that ends at 300, left is 312, and a width of 154 plus the gap
    // reaches 478. A map that begins at 470 then sends all of them below it, flush with its right
    // edge.
    const bool under_map = left + width + beside > map_.x;
    if (under_map) left = map_.right() - width, y = map_.bottom();
    const double top = y;
    for (Frame* frame : frames_) {
        if (!frame->visible()) continue;
        frame->set_scale(scale);
        frame->place({left, y, frame_size.x, frame_size.y});
        y += step * scale;
    }
    const double height = std::max(frame_size.y, space_.finger);
    invite_.place({left, y, width, height});
    if (invite_.visible()) y += height + beside;
    bottom_ = under_map ? y : map_.bottom();
    // Empty when nobody stands there, as y has not moved, and also under the map, where bottom_
    // tells it instead.
    beside_plate_ = under_map || y == top ? engine::Rect() : engine::Rect{left, top, width, y - top};
}

}  // namespace game
