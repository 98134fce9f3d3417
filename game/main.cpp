// The native game: a desktop window, or none, around the first scene.
#include <fmt/format.h>

#include "engine/app/play_script.h"
#include "engine/host/desktop_host.h"
#include "engine/host/headless_host.h"
#include "engine/net/clients.h"
#include "engine/sound/desktop_speaker.h"
#include "engine/sound/recording.h"
#include "game/boot/startup_policy.h"
#include "game/game.h"
#include "game/options.h"
#include "game/training/gearing_capture.h"

namespace {

using engine::Error;
using engine::Result;

// This is joined to the last of the package folders, so it first climbs out of that one.
constexpr char gearing_folder[] = "../ports/synchronization-v1/sprite-gearing-v1/evidence";

Result<std::unique_ptr<engine::Host>> open_host(const game::Options& options, engine::UserFiles& user_files) {
    // It is generic, so that the result of either factory will do: an error is passed on, a host
    // moves into a pointer to the base class.
    const auto as_host = [](auto opened) -> Result<std::unique_ptr<engine::Host>> {
        if (!opened) return Error{opened.error()};
        return std::unique_ptr<engine::Host>(std::move(*opened));
    };
    if (options.headless) return as_host(engine::HeadlessHost::create());
    // Only a game that somebody plays gives the window the user files. Scripts and captures pass
    // null here.
    const bool played = options.script.empty() && !options.gearing_capture;
    return as_host(engine::DesktopHost::open("Brackenfold", played ? &user_files : nullptr));
}

// Only the silent speaker writes into the recording, and with a window the vector stays as it was.
// A null recording means that no sound was asked for.
std::unique_ptr<engine::Speaker> open_speaker(bool headless, std::vector<float>* recording) {
    if (!headless) return std::make_unique<engine::DesktopSpeaker>();
    auto silent = std::make_unique<engine::SilentSpeaker>();
    silent->record_into(recording);
    return silent;
}

// The frame itself is the loop's condition, so the game ends with the first one that returns
// false, without another wait. The pace takes seconds for each frame: 50 frames a second make
// 0.02.
Result<void> play(engine::Application& application, int frames_per_second) {
    for (engine::FramePace pace(1.0 / frames_per_second); application.frame();)
        pace.wait([&] { return application.hurry(); });
    return {};
}

// The clock must be the one that the application was built with, or the script would move a time
// that the game doesn't read.
Result<void> play_script(engine::Application& application, engine::ManualClock& clock, const game::Options& options) {
    const auto script = engine::PlayScript::load(options.script);
    if (!script) return Error{script.error()};
    // Without a server nobody has to be waited for, and without a window nobody watches.
    const bool at_once = options.headless && options.url.empty();
    engine::Player player(application, clock,
                          at_once ? engine::Player::Pace::at_once : engine::Player::Pace::real_time);
    return script->play(player, options.pictures);
}

// Each part is declared after those that it is given, and so is destroyed before them. Keep that
// order when adding one.
Result<void> run(const game::Options& options) {
    const engine::SystemClock system_clock;
    engine::ManualClock script_clock(system_clock.unix_msec());
    const bool scripted = !options.script.empty();
    // The cast gives both arms a common base. The result still names one of the two clocks above
    // and copies neither.
    const engine::Clock& clock = scripted ? static_cast<const engine::Clock&>(script_clock) : system_clock;

    engine::Random random = engine::Random::unseeded();
    engine::Scheduler scheduler(clock);
    const engine::FolderPackage package(options.packages);
    const auto build = game::Build::choose(package, options.build);
    if (!build) return Error{build.error()};
    const auto frames_per_second = game::most_frames_per_second(package);
    if (!frames_per_second) return Error{frames_per_second.error()};
    engine::FolderUserFiles user_files(options.user);
    const engine::ClientOptions clients{.trust_file = options.trust};
    const auto http = engine::make_http(scheduler, clients);
    const auto web_sockets = engine::make_web_sockets(clients);

    const auto host = open_host(options, user_files);
    if (!host) return Error{host.error()};
    // The speaker may hold this vector's address, so it is declared first and outlives the
    // speaker.
    std::vector<float> heard;
    const auto speaker = open_speaker(options.headless, options.sound.empty() ? nullptr : &heard);
    engine::Application application(
        {clock, random, scheduler, package, user_files, *http, *web_sockets, **host, *speaker});
    const auto game = game::Game::start(application.services(), {.server = options.url, .build = *build});
    if (!game) return Error{game.error()};
    // A capture goes before a script if both are asked for. It needs at least one package folder,
    // for back() of an empty list is undefined.
    if (options.gearing_capture) return game::capture_gearing(application, options.packages.back() / gearing_folder);
    if (!scripted) return play(application, *frames_per_second);
    // Only a script gets this far. If it fails, its error is returned and no recording is saved.
    if (auto played = play_script(application, script_clock, options); !played) return played;
    return options.sound.empty() ? Result<void>() : engine::save_recording(heard, options.sound);
}

}  // namespace

// The exit code is 0 after a good end or a call for help, 1 if the run failed and 2 if the options
// could not be read.
int main(int count, char** arguments) {
    const auto options = game::Options::read(count, arguments);
    if (!options || options->help) {
        fmt::print(stderr, "{}\n{}", options ? "" : options.error(), game::Options::usage());
        return options ? 0 : 2;
    }
    if (const Result<void> ended = run(*options); !ended) {
        fmt::print(stderr, "{}\n", ended.error());
        return 1;
    }
    return 0;
}
