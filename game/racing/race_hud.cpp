#include "game/racing/race_hud.h"

#include "engine/ui/lettering.h"

namespace game {

using engine::Color;
using engine::Painter;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr double inset = 24, gap = 12, map_side = 150;
constexpr int motor_steps = 29;
constexpr Color track_color = Color::rgb(0x6fbdad), own_color = Color::rgb(0xeafef3),
                other_color = Color::rgb(0xc394ed);

engine::Label& add_line(HudLayer& layer, const Palette& colors) {
    auto& line = layer.canvas().add<engine::Label>();
    line.set_pointer_use(engine::PointerUse::ignore);
    line.restyle().outline = colors.edge;
    line.restyle().outline_width = 2;
    return line;
}

}  // namespace

RaceHud::RaceHud(engine::Ui& ui, const Interface& interface, const Course& course, std::function<void()> recover,
                 std::function<void()> leave)
    : interface_(interface),
      course_(course),
      layer_(ui),
      status_(add_line(layer_, interface.theme.palette())),
      score_(add_line(layer_, interface.theme.palette())),
      timer_(add_line(layer_, interface.theme.palette())),
      recover_(layer_.canvas().add<GlassButton>(interface.theme, "Recover", std::move(recover))),
      leave_(layer_.canvas().add<GlassButton>(interface.theme, "Leave race", std::move(leave))) {
    set_tone(status_, Tone::heading);
    timer_.set_text_align(engine::Align::center);
    struct Sign {
        const char *name, *icon;
    };
    constexpr Sign signs[] = {
        {"LEFT", "steer_left"}, {"RIGHT", "steer_right"}, {"GO", "go"}, {"BRAKE", "brake"}, {"DRIFT", "drift"}};
    for (std::size_t i = 0; i < pedal_count; ++i) {
        pedals_[i] = &layer_.canvas().add<GlassButton>(interface.theme, signs[i].name, nullptr);
        pedals_[i]->set_icon(interface.icon(signs[i].icon));
        pedals_[i]->set_icon_above(true);
        pedals_[i]->set_hold_time(1e9);
    }
    recover_.set_icon(interface.icon("refresh"));
    for (GlassButton* button : {pedals_[0], pedals_[1], pedals_[2], pedals_[3], pedals_[4], &recover_}) {
        button->set_mark("ui_sound_press", "gameplay_press");
        button->set_mark("ui_sound_hover", "gameplay_hover");
    }
}

void RaceHud::lay_out(const HudSpace& space) {
    space_ = space;
    layer_.lay_out(space);
    const engine::Insets& safe = space.safe_area;
    const double left = safe.left + inset, right = space.size.x - safe.right - inset, top = safe.top + inset * 0.8,
                 bottom = space.size.y - safe.bottom - inset, tall = std::max(64.0, space.finger * 1.2),
                 wide = space.upright() ? std::min(108.0, (right - left - 3 * gap) / 4) : std::max(108.0, tall * 1.5);
    status_.place({left, top, 420, space.letters * 1.5});
    score_.place({left, top + space.letters * 1.6, 460, space.letters * 1.7});
    status_.restyle().font_size = space.letters, score_.restyle().font_size = space.letters * 1.1;
    const double clock_top = space.upright() ? top + space.letters * 8 : top + 70;
    timer_.place({space.size.x / 2 - 160, clock_top, 320, 60});
    timer_.restyle().font_size = 44;

    const double lower = bottom - tall, upper = lower - gap - tall;
    pedals_[steer_left]->place({left, lower, wide, tall});
    pedals_[steer_right]->place({left + wide + gap, lower, wide, tall});
    recover_.place({left, upper, 2 * wide + gap, tall});
    pedals_[throttle]->place({right - wide, upper, wide, tall});
    pedals_[brake]->place({right - wide, lower, wide, tall});
    pedals_[drift]->place({right - 2 * wide - gap, lower, wide, tall});
    const double leave = std::max(50.0, space.finger), leave_top = space.upright() ? top + space.letters * 3.6 : top;
    leave_.place(space.upright() ? Rect{left, leave_top, 250, leave} : Rect{right - 250, leave_top, 250, leave});
    for (GlassButton* button : pedals_) button->restyle().font_size = space.letters;
    recover_.restyle().font_size = leave_.restyle().font_size = space.letters;

    map_ = {right - map_side, space.upright() ? leave_top : leave_top + leave + gap, map_side, map_side};
    track_.clear();
    for (const Vec2 node : course_.nodes) track_.push_back(on_map(node));
}

// North is up, so a bend to the right looks like one.
Vec2 RaceHud::on_map(Vec2 place) const {
    const Rect &land = course_.bounds, inner = map_.grown(-10);
    const double scale = inner.width / std::max({1.0, land.width, land.height});
    return {inner.x + (place.x - land.x) * scale, inner.bottom() - (place.y - land.y) * scale};
}

CarControls RaceHud::pedals() const {
    const auto down = [this](Pedal pedal) { return pedals_[pedal]->held() ? 1.0 : 0.0; };
    return {.throttle = down(throttle),
            .steer = down(steer_right) - down(steer_left),
            .brake = down(brake),
            .handbrake = down(drift)};
}

void RaceHud::set_leaving(bool leaving) {
    leaving_ = leaving;
    leave_.set_enabled(!leaving);
    if (leaving) leave_.set_text("Returning…");
}

void RaceHud::update(const RaceMatch& match, const Car& own) {
    status_.set_text(match.status());
    if (!match.state()) return;
    const RaceState& state = *match.state();
    score_.set_text(fmt::format("P{} / {}  ·  {} km/h  ·  LAP {} / 2", state.place_of(state.self()),
                                state.racers.size(), std::lround(std::abs(own.forward) * 3.6),
                                std::min(2, state.self().lap + 1)));
    if (!leaving_) leave_.set_text(state.over_for_self() ? "Return · save result" : "Leave race");
    const double clock = match.clock();
    if (state.phase == RaceState::Phase::countdown)
        timer_.set_text(std::to_string(std::max(1L, std::lround(std::ceil((double(state.starts_at) - clock) / 1000)))));
    else if (state.over_for_self())
        timer_.set_text("FINISH");
    else
        timer_.set_text(
            fmt::format("{}s", std::lround(std::ceil(std::max(0.0, double(state.ends_at) - clock) / 1000))));
}

void RaceHud::draw(Painter painter, const RaceMatch& match, const Car& own) const {
    painter = painter.transformed(engine::Transform::scaling(space_.scale));
    const Palette& colors = interface_.theme.palette();
    const Vec2 motor = score_.rect().position() + Vec2{0, score_.rect().height + 2};
    for (int i = 0; i < motor_steps; ++i) {
        const bool on = own.rpm > 850 + i * 5400.0 / motor_steps;
        painter.rect({motor.x + i * 12, motor.y, 10, 8}, !on      ? colors.edge.faded(0.8f)
                                                         : i > 24 ? colors.pink_ink
                                                         : i > 17 ? colors.news
                                                                  : colors.green_ink);
    }
    draw_map(painter, match, own);
    if (match.state() && match.state()->over_for_self()) draw_results(painter, *match.state());
}

void RaceHud::draw_map(Painter& painter, const RaceMatch& match, const Car& own) const {
    painter.rect(map_, Color::rgb(0x101a2c, 0.82f));
    painter.polyline(track_, track_color, 3, true);
    if (match.state())
        for (const Racer& racer : match.state()->racers)
            if (&racer != &match.state()->self()) painter.circle(on_map(match.seen(racer).place), 3, other_color, 12);
    const Vec2 here = on_map(own.place), way = own.ahead();
    painter.line(here, here + Vec2{way.x, -way.y} * 10, own_color, 2);
    painter.circle(here, 4, own_color, 16);
}

void RaceHud::draw_results(Painter& painter, const RaceState& state) const {
    const Palette& colors = interface_.theme.palette();
    const engine::Lettering letters{
        .font = interface_.theme.fonts().text, .size = space_.letters, .outline = colors.edge, .outline_width = 2};
    std::vector<const Racer*> order;
    for (const Racer& racer : state.racers) order.push_back(&racer);
    std::ranges::stable_sort(order, {}, [&](const Racer* racer) { return state.place_of(*racer); });
    const double row = space_.letters * 1.5, wide = 370;
    const Vec2 corner = score_.rect().position() + Vec2{-10, score_.rect().height + 24};
    painter.rect({corner.x, corner.y, wide, row * (double(order.size()) + 1) + 16}, Color::rgb(0x101a2c, 0.84f));
    letters.draw(painter, "RACE RESULT", corner + Vec2{12, 8}, colors.green_ink);
    for (std::size_t i = 0; i < order.size(); ++i) {
        const Racer& racer = *order[i];
        const bool self = &racer == &state.self();
        const Vec2 at = corner + Vec2{12, 8 + row * (double(i) + 1)};
        if (self) painter.rect({corner.x + 4, at.y - 2, wide - 8, row}, colors.green.faded(0.35f));
        const std::string name = self ? "You" : racer.name + (racer.bot ? " · CPU" : "");
        letters.draw(painter, fmt::format("{}  {}", i + 1, name), at, self ? colors.green_ink : colors.ink);
        if (!racer.finished) letters.draw(painter, "on the road", at + Vec2{230, 0}, colors.muted);
    }
}

}  // namespace game
