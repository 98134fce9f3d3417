/*
 * Runs a world server and a game client in one process and offers the steps by which a script acts
 * on both. open() builds them in the order in which they need each other; from then on each frame
 * of the player first moves the server and the invited guests on, so waiting through the player is
 * what lets the world go on. Luggage gathered before enter() is put into the server's store while
 * the client is on its way in. Blows go through the game's keys, but places are set and mobs
 * looked up on the server itself.
 */
#include "bench/film/studio.h"

#include <boost/asio/co_spawn.hpp>
#include <cmath>
#include <fstream>

#include "bench/data.h"
#include "engine/sound/recording.h"

namespace film {

using engine::Key;
using local_world::MobRow;
using local_world::Point;

namespace {

constexpr float near_meters = 30;
constexpr double longest_absence = 60;  // seconds until who has fallen is back

// Height is left out: a mob on a ledge above counts by its distance along the ground.
double distance(const Point& a, const Point& b) { return std::hypot(a.x - b.x, a.z - b.z); }

// Rules of their own for the world: with each level a blow grows thirtyfold as much.
void strengthen(const std::filesystem::path& data) {
    // One relative path serves for reading and writing, so the changed copy lies in the first of
    // the folders that the constructor gives to package_.
    constexpr std::string_view rules = "local-world/fights.json";
    engine::Json fights = bench::sound(bench::package().read_json(rules));
    engine::Json& growth = fights["people"]["levels"]["damagePerLevel"];
    // growth refers into fights, so the product lands in the document written below: a growth of 2
    // becomes 60.
    growth = growth.get<double>() * 30;
    std::filesystem::create_directories((data / rules).parent_path());
    // The nameless stream closes at the end of this statement, so the file is complete before
    // open() makes the Studio and its package.
    std::ofstream(data / rules) << fights;
}

}  // namespace

engine::Result<std::unique_ptr<Studio>> Studio::open(const std::filesystem::path& folder, Guest guest) {
    if (guest == Guest::mighty) strengthen(folder / "data");
    std::unique_ptr<Studio> studio(new Studio(folder));
    Studio& s = *studio;
    local_world::Server::Options options;
    options.state = folder / "world";
    // The server keeps pointers into the Studio, which therefore lives on the heap: handing the
    // unique_ptr to the caller doesn't move what they point at.
    options.package = &s.package_;
    options.clock = &s.conductor_.clock();
    // The beats come from conductor_.frame() in before_frame instead, which ties them to the
    // game's frames.
    options.beats_by_itself = false;
    options.api.password_cost = {.log2_n = 4};
    options.api.all_masters = guest == Guest::master;
    options.api.send_code = [](std::string_view, std::string_view) {};
    auto server = local_world::Server::start(std::move(options));
    if (!server) return engine::Error{server.error()};
    // The server has to run before the clients are made, as they take its authority, and later the
    // game its origin.
    s.server_ = *std::move(server);
    s.http_ = engine::make_http(s.scheduler_, {.trust_file = s.server_->authority()});
    s.sockets_ = engine::make_web_sockets({.trust_file = s.server_->authority()});
    auto host = engine::HeadlessHost::create({.width = 1280, .height = 720});
    if (!host) return engine::Error{host.error()};
    s.host_ = *std::move(host);
    s.host_->seen = false;  // the camera asks for each picture
    s.application_ = std::make_unique<engine::Application>(engine::Machine{
        s.clock_, s.random_, s.scheduler_, s.package_, s.user_files_, *s.http_, *s.sockets_, *s.host_, s.speaker_});
    s.player_ = std::make_unique<engine::Player>(*s.application_, s.clock_);
    s.player_->before_frame = [&s] {
        s.conductor_.frame(*s.server_);
        s.company_.restart();  // it stops whenever nobody is there
        s.company_.poll();
    };
    auto game = game::Game::start(s.application_->services(), {.server = s.server_->origin()});
    if (!game) return engine::Error{game.error()};
    s.game_ = *std::move(game);
    return studio;
}

Studio::Studio(const std::filesystem::path& folder) : package_({folder / "data", bench::baked(), "data"}) {}

// Members go in reverse order of their declaration, so the game goes before its player and
// application, and the server after everything that talks to it.
Studio::~Studio() = default;

void Studio::pack(local_world::Item item) {
    // The number is the place in the luggage: packed:0, then packed:1, so no two pieces share an
    // id.
    item.id = fmt::format("packed:{}", luggage_.size());
    item.created_at = conductor_.clock().unix_msec();
    luggage_.push_back(std::move(item));
}

void Studio::start(const std::string& build) {
    // Chosen before the running game is dropped: a build that can't be had leaves that game as it
    // is.
    const auto earlier = game::Build::choose(package_, build);
    if (!earlier) return player_->complain(earlier.error());
    game_.reset();
    game_ = *game::Game::start(application_->services(), {.server = server_->origin(), .build = *earlier});
}

void Studio::enter() {
    player_->click("Continue");
    constexpr char for_guests[] = "Explore as guest", for_masters[] = "Enter world";
    player_->wait_until([&] { return player_->sees(for_guests) || player_->sees(for_masters); }, 60);
    // A button may show while the account is still being restored, so which of the two counts is
    // decided after this notice has gone.
    player_->wait_until([&] { return !player_->sees("Restoring your account…"); }, 60);
    player_->click(player_->sees(for_masters) ? for_masters : for_guests);
    equip();
    player_->wait_for_line("ENTRY_CHARACTER_READY", 600);
    player_->wait(1.5);
}

// Between the making of the account and its way into the world.
void Studio::equip() {
    // With nothing to wear in the luggage, the newcomer's own clothes stay on.
    const bool dresses = std::ranges::any_of(luggage_, &local_world::Item::equipped);
    bool known = false;
    // The condition does the work itself: while account 1 is missing it answers false and is asked
    // again; once it is there, everything is written in one visit to the server and the wait ends.
    player_->wait_until(
        [&] {
            server_->inside([&](const auto& workings) {
                local_world::Store& store = workings.store;
                known = bool(store.account(1));
                if (!known) return;
                (void)store.save_conditions({condition});
                // The items are read before the luggage is added, so this takes off the newcomer's
                // clothes and not the packed ones. Hair and skin stay, being part of the body.
                if (const auto owned = store.items(1); owned && dresses)
                    for (local_world::Item item : *owned)
                        if (item.equipped && !item.kind.starts_with("hair") && !item.kind.starts_with("skin")) {
                            item.equipped = false;
                            (void)store.put_item(1, item);
                        }
                for (const local_world::Item& item : luggage_) (void)store.put_item(1, item);
            });
            return known;
        },
        60);
}

// Part of an id is enough, and the first match with health left wins; the fallen are passed over.
std::optional<MobRow> Studio::living(std::string_view mob) {
    for (MobRow& row : stagehand().mobs())
        if (row.id.find(mob) != std::string::npos && row.health > 0) return std::move(row);
    return {};
}

// Waits up to longest_absence, so one who has just fallen can come back first. With a mob at x 10,
// z 5, right -2.1 and down 0.4 lead to x 7.9, z 5.4, at the mob's own height.
void Studio::stand_beside(std::string_view mob, double right, double down) {
    std::optional<MobRow> row;
    if (!player_->wait_until([&] { return (row = living(mob)).has_value(); }, longest_absence))
        return player_->complain(fmt::format("no \"{}\" lives", mob));
    stagehand().stand_at({row->place.x + float(right), row->place.y, row->place.z + float(down)});
    player_->wait(0.1);
}

void Studio::invite(const Point& place) {
    // Held by pointer, so the reference in the coroutine below stays good when guests_ grows.
    local_world::Player& guest = *guests_.emplace_back(std::make_unique<local_world::Player>(
        company_, local_world::WorldAddress{server_->origin(), server_->authority()}));
    boost::asio::co_spawn(
        company_,
        [&guest]() -> local_world::Player::Task<> {
            co_await guest.enter();
            for (;;) co_await guest.hear();
        },
        [](const std::exception_ptr&) {});
    // The studio's own player has account 1, so the first guest is awaited as 2 and the second as
    // 3. This counts on enter() having come first.
    const auto visitor = std::int64_t(guests_.size()) + 1;
    if (!player_->wait_until([&] { return stagehand().in_world(visitor); }, 60))
        return player_->complain("the guest doesn't come");
    stagehand().stand_at(place, visitor);
    player_->wait(0.1);
}

void Studio::slay() {
    // Taken once, since each fight moves the player: the circle stays around where it began.
    const Point here = stagehand().row_of().place;
    for (const MobRow& row : stagehand().mobs())
        if (distance(row.place, here) < near_meters) slay(row.id, 1.2);
}

void Studio::slay(std::string_view mob, double away) {
    constexpr int patience = 400;  // blows
    for (int blow = 0; living(mob); ++blow) {
        if (blow == patience) return player_->complain(fmt::format("\"{}\" doesn't fall", mob));
        // Blow 0 stands to the left and turns right with d, blow 1 stands to the right and turns
        // left with a, so the player faces the mob either way.
        const bool right = blow % 2;  // what is thrown at the last place misses
        stand_beside(mob, right ? away : -away, 0.4);
        player_->tap(right ? Key::a : Key::d);
        player_->tap(Key::e);
        player_->wait_until([&] { return !living(mob); }, 0.4);
    }
}

void Studio::record(const std::filesystem::path& sound) {
    // Saves a recording that still runs; it must come before heard_ is cleared.
    cut();
    recording_ = sound;
    heard_.clear();
    speaker_.record_into(&heard_);
}

void Studio::cut() {
    speaker_.record_into(nullptr);
    if (recording_.empty()) return;
    // The exchange empties recording_ even if saving fails, so another cut() writes nothing.
    const auto saved = engine::save_recording(heard_, std::exchange(recording_, {}));
    if (!saved) player_->complain(saved.error());
}

}  // namespace film
