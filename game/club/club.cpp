#include "game/club/club.h"

#include "engine/base/output.h"
#include "game/live/disc_jockey.h"

namespace game {

namespace {

constexpr double near_door = 24, far_away = 40;  // metres; the former is a walk of some seconds
constexpr engine::Color dark = engine::Color::rgb(0x0b1325);

}  // namespace

Club::Club(engine::Services& services, const GameFonts& fonts, WorldLink world, const Preferences& preferences,
           Parts parts)
    : services_(services), fonts_(fonts), world_(world), preferences_(preferences), parts_(std::move(parts)) {}

Club::Visit::Visit(const Club& club)
    : crowd(club.parts_.plan.dance, club.parts_.plan.dancers),
      prices(club.services_, club.world_.origin(), club.parts_.market) {}

void Club::read(const Tables& tables) {
    jockey_.reset();
    if (!visit_) return;
    if (const Row* row = find_disc_jockey(tables))
        jockey_ = {(*row)["clipTime"].number(), services_.clock.seconds(), (*row)["clipPaused"].boolean()};
}

void Club::update(const Moment& now, MapPlaylist& music) {
    const bool inside = now.place.is(club_place);
    const double away = now.place.away_from(club_place, now.self);
    if (!asked_ && away < near_door) {
        asked_ = true;
        tasks_.start(load());
    } else if (asked_ && away > far_away) {
        asked_ = false;
        tasks_.stop();
        hall_.reset();
    }
    if (!inside) return visit_.reset();
    if (!visit_) visit_.emplace(*this);
    visit_->seconds += now.dt;
    visit_->music = music.listen(now.dt);
    visit_->crowd.update(now.dt, visit_->music, preferences_.values().reduced_motion);
    visit_->prices.update(world_.ready());
}

engine::Task<> Club::load() {
    auto hall = co_await ClubHall::load(services_.package, services_.scheduler, parts_.plan, fonts_);
    if (hall)
        hall_ = *std::move(hall);
    else
        engine::print_line("CLUB_UNAVAILABLE " + hall.error());
}

void Club::draw(engine::Painter painter, const Moment& now, OwnShape& own) {
    if (!now.place.is(club_place)) {
        if (hall_) hall_->prepare(painter);
        return;
    }
    if (!hall_ || !visit_) return painter.rect(now.screen.viewport(), dark);
    std::optional<double> dance;
    if (jockey_) dance = jockey_->clip_time + (jockey_->paused ? 0 : services_.clock.seconds() - jockey_->read_at);
    hall_->draw(painter, now,
                {.crowd = visit_->crowd,
                 .music = visit_->music,
                 .prices = visit_->prices.prices(),
                 .jockey = dance,
                 .seconds = visit_->seconds,
                 .still = preferences_.values().reduced_motion},
                own);
}

}  // namespace game
