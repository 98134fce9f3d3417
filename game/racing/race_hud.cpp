#include "game/racing/race_hud.h"

#include "engine/base/utf8.h"
#include "game/ui/purpose.h"

namespace game {

using engine::Color;
using engine::Painter;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr double inset = 24, gap = 12, map_side = 150;
constexpr double number_column = 40;  // of the results
constexpr double pad = 10;            // of the plate
constexpr int motor_steps = 29;
constexpr double stuck_msec = 1200;
constexpr std::string_view longest_name = "Somebody Else", on_the_road = "on the road";  // of the results
constexpr Color track_color = Color::rgb(0x6fbdad), own_color = Color::rgb(0xeafef3),
                other_color = Color::rgb(0xc394ed), glass_color = Color::rgb(0x101a2c);
constexpr struct {
    const char *name, *icon;
} signs[] = {{"LEFT", "steer_left"}, {"RIGHT", "steer_right"}, {"GO", "go"}, {"BRAKE", "brake"}, {"DRIFT", "drift"}};
constexpr Color medals[] = {Color::rgb(0xf6cb5e), Color::rgb(0xc7ccd8), Color::rgb(0xd08a5a)};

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
    score_.restyle().font = interface.theme.fonts().title;
    timer_.restyle().font = interface.theme.fonts().title;
    timer_.set_text_align(engine::Align::center);
    for (std::size_t i = 0; i < pedal_count; ++i) {
        pedals_[i] = &layer_.canvas().add<GlassButton>(interface.theme, signs[i].name, nullptr);
        set_picture(*pedals_[i], signs[i].icon);
        pedals_[i]->set_icon_above(true);
        pedals_[i]->set_hold_time(1e9);
    }
    set_picture(recover_, "refresh");
    set_purpose(leave_, Purpose::leave);
    for (GlassButton* button : {pedals_[0], pedals_[1], pedals_[2], pedals_[3], pedals_[4], &recover_}) {
        button->set_mark("ui_sound_press", "gameplay_press");
        button->set_mark("ui_sound_hover", "gameplay_hover");
    }
}

void RaceHud::show(bool shown) {
    layer_.canvas().set_visible(shown);
    for (GlassButton* pedal : pedals_) pedal->set_visible(false);
    recover_.set_visible(false);
}

engine::Lettering RaceHud::letters(const engine::FontRef& font, double size) const {
    return {.font = font, .size = size, .scale = space_.scale};
}

void RaceHud::lay_out(const HudSpace& space) {
    space_ = space;
    layer_.lay_out(space);
    const engine::Insets& safe = space.safe_area;
    // Where there are keys, one stands beside each name.
    const double left = safe.left + inset, right = space.size.x - safe.right - inset, top = safe.top + inset * 0.8,
                 bottom = space.size.y - safe.bottom - inset, tall = std::max(64.0, space.finger * 1.2),
                 least = space.touch ? 108 : 140,
                 wide = space.upright() ? std::min(least, (right - left - 3 * gap) / 4) : std::max(least, tall * 1.5);
    status_.restyle().font_size = score_.restyle().font_size = space.letters;
    leave_.restyle().font_size = recover_.restyle().font_size = space.letters;
    const auto width_with = [](auto& control, const char* longest) {
        control.set_text(longest);
        const double width = control.least_width();
        control.set_text("");
        return width;
    };
    const double words = std::max(width_with(score_, "P8 / 8  ·  140 km/h  ·  LAP 2 / 2"),
                                  width_with(status_, "Reconnect window ended · return to the city")),
                 leave_width = width_with(leave_, "Return · save result") + 24,
                 line = std::ceil(std::max(score_.least_height(words), status_.least_height(words)));
    shown_ = {};  // its words come anew
    name_leaving();
    plate_ = {left - pad, top - pad, words + 2 * pad, 2 * line + 8 + 2 * pad};
    status_.place({left, top, words, line});
    score_.place({left, top + line, words, line});
    const double leave = std::max(50.0, space.finger), leave_top = space.upright() ? plate_.bottom() + gap : top;
    timer_.restyle().font_size = 44;

    const double lower = bottom - tall, upper = lower - gap - tall;
    pedals_top_ = upper;
    pedal(Pedal::left).place({left, lower, wide, tall});
    pedal(Pedal::right).place({left + wide + gap, lower, wide, tall});
    recover_.place({left, upper, 2 * wide + gap, tall});
    pedal(Pedal::throttle).place({right - wide, upper, wide, tall});
    pedal(Pedal::brake).place({right - wide, lower, wide, tall});
    pedal(Pedal::drift).place({right - 2 * wide - gap, lower, wide, tall});
    leave_.place({space.upright() ? plate_.x : right - leave_width, leave_top, leave_width, leave});
    place_clock();
    const bool shows_keys = !space.touch && wide >= least;
    for (std::size_t i = 0; i < pedal_count; ++i) {
        const std::string key = engine::upper_case(engine::key_name(Pedals::key_of(static_cast<Pedal>(i))));
        pedals_[i]->set_key(shows_keys ? key : "");
        pedals_[i]->restyle().font = space.touch ? interface_.theme.fonts().text : interface_.theme.fonts().small;
        pedals_[i]->restyle().font_size = space.touch ? space.letters : space.small_letters();
    }
    recover_.set_key(space.touch ? "" : "R");

    map_ = {right - map_side, space.upright() ? leave_top : leave_top + leave + gap, map_side, map_side};
    track_.clear();
    for (const Vec2 node : course_.nodes) track_.push_back(on_map(node));
}

// In the middle; once there are results beside them, or upright where the pedals were.
void RaceHud::place_clock() {
    constexpr Vec2 size{320, 60};
    const bool over = !results_.empty();
    const double middle = (space_.size.x - size.x) / 2;
    if (space_.upright())
        timer_.place({middle, over ? pedals_top_ : leave_.rect().bottom() + gap, size.x, size.y});
    else
        timer_.place(
            {over ? std::max(middle, results_area().right() + gap) : middle, plate_.bottom() + gap, size.x, size.y});
}

// North is up, so a bend to the right looks like one.
Vec2 RaceHud::on_map(Vec2 place) const {
    const Rect &land = course_.bounds, inner = map_.grown(-10);
    const double scale = inner.width / std::max({1.0, land.width, land.height});
    return {inner.x + (place.x - land.x) * scale, inner.bottom() - (place.y - land.y) * scale};
}

std::optional<Pedal> RaceHud::pedal_at(Vec2 point) const {
    for (std::size_t i = 0; i < pedal_count; ++i)
        if (pedals_[i]->global_rect().contains(point)) return static_cast<Pedal>(i);
    return {};
}

void RaceHud::set_leaving(bool leaving) {
    leaving_ = leaving;
    leave_.set_enabled(!leaving);
    name_leaving();
}

void RaceHud::name_leaving() {
    leave_.set_text(leaving_ ? "Returning…" : results_.empty() ? "Leave race" : "Return · save result");
}

void RaceHud::update(const RaceMatch& match, const std::optional<Car>& own) {
    if (status_.text() != match.status()) status_.set_text(match.status());
    if (!own) return;
    const RaceState& state = *match.state();
    show_score(state, *own);
    show_clock(match);
    light_pedals(match, *own);
    if (std::exchange(told_at_, state.server_time) == state.server_time) return;
    for (GlassButton* pedal : pedals_) pedal->set_visible(!state.over_for_self());
    recover_.set_visible(!state.over_for_self());
    note_results(state);
    place_clock();
    name_leaving();
}

void RaceHud::show_score(const RaceState& state, const Car& own) {
    const Score score{state.place_of(state.self()), static_cast<int>(state.racers.size()),
                      static_cast<int>(std::lround(std::abs(own.forward) * 3.6)), std::min(2, state.self().lap + 1)};
    if (std::exchange(shown_, score) == score) return;
    score_.set_text(
        fmt::format("P{} / {}  ·  {} km/h  ·  LAP {} / 2", score.place, score.racers, score.speed, score.lap));
}

void RaceHud::show_clock(const RaceMatch& match) {
    const RaceState& state = *match.state();
    const auto seconds_to = [&](std::int64_t time) {
        return std::lround(std::ceil((double(time) - match.clock()) / 1000));
    };
    if (state.phase == RaceState::Phase::countdown)
        timer_.set_text(std::to_string(std::max(1L, seconds_to(state.starts_at))));
    else if (state.over_for_self())
        timer_.set_text(state.self().finished ? "FINISH" : "TIME'S UP");
    else
        timer_.set_text(fmt::format("{}s", std::max(0L, seconds_to(state.ends_at))));
}

// Also what keys hold. Who doesn't get on, or goes back, is shown the way out.
void RaceHud::light_pedals(const RaceMatch& match, const Car& own) {
    const CarControls& controls = match.controls();
    pedal(Pedal::left).set_on(controls.steer < 0);
    pedal(Pedal::right).set_on(controls.steer > 0);
    pedal(Pedal::throttle).set_on(controls.throttle > 0);
    pedal(Pedal::brake).set_on(controls.brake > 0);
    pedal(Pedal::drift).set_on(controls.handbrake > 0);
    if (!match.drives() || controls.throttle == 0 || std::abs(own.forward) > 1) moved_at_ = match.clock();
    recover_.set_on(match.clock() - moved_at_ > stuck_msec ||
                    (match.drives() && course_.is_back(course_.nearest(own.place), own.yaw)));
}

void RaceHud::note_results(const RaceState& state) {
    results_.clear();
    if (!state.over_for_self()) return;
    const engine::Lettering title = letters(interface_.theme.fonts().title, space_.letters);
    std::vector<const Racer*> order;
    for (const Racer& racer : state.racers) order.push_back(&racer);
    std::ranges::stable_sort(order, {}, [&](const Racer* racer) { return state.place_of(*racer); });
    for (const Racer* racer : order) {
        const bool self = racer == &state.self();
        results_.push_back({self ? "You" : title.shorten(racer->name, title.width(longest_name)), racer->bot, self,
                            racer->finished                             ? ""
                            : state.phase == RaceState::Phase::complete ? "out of time"
                                                                        : on_the_road});
    }
}

void RaceHud::draw(Painter painter, const RaceMatch& match, const std::optional<Car>& own) const {
    painter = painter.transformed(engine::Transform::scaling(space_.scale));
    interface_.theme.glass(glass_color, 0.84f).draw(painter, plate_);
    if (!own) return;
    draw_motor(painter, own->rpm);
    draw_map(painter, match, *own);
    if (!results_.empty()) draw_results(painter);
}

void RaceHud::draw_motor(Painter& painter, double rpm) const {
    const Palette& colors = interface_.theme.palette();
    const double step = std::floor((plate_.width - 2 * pad) / motor_steps);
    for (int i = 0; i < motor_steps; ++i) {
        const bool on = rpm > 850 + i * 5400.0 / motor_steps;
        painter.rect({plate_.x + pad + i * step, plate_.bottom() - pad - 6, step - 2, 8}, !on ? colors.edge.faded(0.8f)
                                                                                          : i > 24 ? colors.pink_ink
                                                                                          : i > 17 ? colors.news
                                                                                                   : colors.green_ink);
    }
}

void RaceHud::draw_map(Painter& painter, const RaceMatch& match, const Car& own) const {
    interface_.theme.glass(glass_color, 0.84f).draw(painter, map_);
    painter.polyline(track_, track_color, 3, true);
    const RaceState& state = *match.state();
    for (const Racer& racer : state.racers)
        if (&racer != &state.self()) painter.circle(on_map(match.seen(racer).place), 3, other_color, 12);
    const Vec2 here = on_map(own.place), way = own.ahead();
    painter.line(here, here + Vec2{way.x, -way.y} * 10, own_color, 2);
    painter.circle(here, 4, own_color, 16);
}

Rect RaceHud::results_area() const {
    const GameFonts& fonts = interface_.theme.fonts();
    const double top = (space_.upright() ? leave_.rect().bottom() : plate_.bottom()) + gap,
                 lines = double(results_.size()) + 1, free = space_.size.y - space_.safe_area.bottom - gap - top - 16,
                 row = std::floor(std::min(space_.letters * 1.7, free / lines)),
                 wide = number_column + letters(fonts.title, space_.letters).width(longest_name) +
                        letters(fonts.small, space_.small_letters()).width("CPU") +
                        letters(fonts.text, space_.letters).width(on_the_road) + 48;
    return {plate_.x, top, wide, row * lines + 16};
}

void RaceHud::draw_results(Painter& painter) const {
    const Palette& colors = interface_.theme.palette();
    const GameFonts& fonts = interface_.theme.fonts();
    const engine::Lettering title = letters(fonts.title, space_.letters), text = letters(fonts.text, space_.letters),
                            small = letters(fonts.small, space_.small_letters());
    const Rect area = results_area();
    const double row = (area.height - 16) / double(results_.size() + 1), left = area.x + 12;
    interface_.theme.glass(glass_color, 0.84f).draw(painter, area);
    title.draw(painter, "RACE RESULT", {left, area.y + 8}, colors.green_ink);
    for (std::size_t i = 0; i < results_.size(); ++i) {
        const Row& racer = results_[i];
        const double y = area.y + 8 + row * (double(i) + 1), middle = y + title.line_height() / 2;
        if (racer.self) painter.rect({area.x + 4, y - 4, area.width - 8, row}, colors.action.faded(0.6f));
        const bool medal = i < std::size(medals) && racer.unfinished.empty();
        if (medal) painter.circle({left + 8, middle}, 11, medals[i], 8);
        const char place[] = {static_cast<char>('1' + i), 0};
        title.draw(painter, place, {left + 8 - title.width(place) / 2, y}, medal ? colors.edge : colors.muted);
        title.draw(painter, racer.name, {left + number_column, y}, colors.ink);
        const double end = left + number_column + title.width(racer.name) + 8;
        if (racer.bot) small.draw(painter, "CPU", {end, middle - small.line_height() / 2}, colors.muted);
        const double right = area.right() - 12 - text.width(racer.unfinished);
        text.draw(painter, racer.unfinished, {right, y}, colors.muted);
    }
}

}  // namespace game
