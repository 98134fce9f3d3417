#include "game/social/chat_pane.h"

#include <limits>

#include "game/ui/purpose.h"

namespace game {
namespace {

constexpr double pad = 10, gap = 6;

}  // namespace

ChatPane::ChatPane(const Interface& interface, const std::function<void()>& on_send, std::function<void()> close)
    : GlassPane(interface.theme, {}),
      tabs(add<engine::Tabs>()),
      field(add<engine::LineEdit>()),
      send(add<engine::Button>("Send", on_send)),
      interface_(interface),
      area_(add<engine::ScrollArea>()),
      lines_(area_.content().add<engine::Document>()),
      notice_(add<engine::Label>()),
      cross_(set_purpose(add<engine::Button>("", std::move(close)), Purpose::close)) {
    set_pointer_use(engine::PointerUse::stop);
    field.on_submit = on_send;
    set_leading(send);
    send.set_focusable(false);  // the keyboard stays where one writes
    cross_.set_focusable(false);
    lines_.set_focusable(false);
    set_tone(notice_, Tone::quiet);
    area_.set_follows_end(true);
}

void ChatPane::fit(const HudSpace& space) {
    space_ = space;
    const double letters = interface_.theme.body_font() / space.scale;
    each([&](engine::Control& control) { control.restyle().font_size = letters; });
    for (const auto& tab : tabs.children())  // a mouse meets what is as low as the head
        tab->restyle().least_height = space.touch ? std::nullopt : std::optional(0.0);
    cross_.set_visible(space.touch);
    set_over_words(space.touch);  // of the skills
    tabs.set_axis(space.touch && !space.upright() ? engine::Box::Axis::along : engine::Box::Axis::across);
    remeasure();
}

void ChatPane::show(std::vector<engine::TextRun> lines) {
    area_.scroll_to({0, std::numeric_limits<double>::infinity()});
    lines_.set_runs(std::move(lines));
}

void ChatPane::say(std::string notice) {
    notice_.set_visible(!notice.empty());
    notice_.set_text(std::move(notice));
}

engine::Vec2 ChatPane::size_with(int lines, int letters) const {
    const engine::Lettering lettering = lines_.lettering();
    const double line = lettering.line_height();
    return {2 * pad + letters * lettering.width("n"),
            2 * pad + head() + gap + lines * line + gap + space_.finger + gap + line};
}

double ChatPane::head() const {
    return std::max(cross_.visible() ? space_.finger : 0.8 * space_.finger, tabs.least_size().y);
}

void ChatPane::arrange() {
    const bool sideways = space_.touch && !space_.upright();
    const double width = size().x - 2 * pad, finger = space_.finger,
                 button = std::max(1.5 * finger, send.least_width());
    double bottom = size().y - pad;
    const auto give_notice = [&](double left, double room) {
        if (!notice_.visible()) return;
        const double height = notice_.least_height(room);
        bottom -= height;
        give(notice_, {left, bottom, room, height});
        bottom -= gap;
    };
    if (!sideways) give_notice(pad, width);
    bottom -= finger;
    give(field, {pad, bottom, width - button - gap, finger});
    give(send, {pad + width - button, bottom, button, finger});
    bottom -= gap;

    const double cross = cross_.visible() ? finger : 0;
    give(cross_, {pad + width - finger, pad, finger, finger});
    if (sideways) {
        const double tab = std::max(2.2 * finger, tabs.least_width()), left = pad + tab + 2 * gap,
                     room = width - tab - cross - 4 * gap;
        give(tabs, {pad, pad, tab, bottom - pad});
        give_notice(left, room);
        give(area_, {left, pad, room, bottom - pad});
        return;
    }
    give(tabs, {pad, pad, std::min(width - cross - gap, 5 * finger), head()});
    give(area_, {pad, pad + head() + gap, width, bottom - pad - head() - gap});
}

}  // namespace game
