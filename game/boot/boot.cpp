#include "game/boot/boot.h"

#include <fmt/format.h>

#include <cstdio>

#include "engine/base/output.h"
#include "engine/ui/ui.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Json;
using engine::Task;

namespace {

constexpr const char* load_problem = "Unable to load the world. Try again.";

}  // namespace

Boot::Boot(const Surroundings& surroundings)
    : around_(surroundings),
      services_(surroundings.services),
      page_(surroundings.services.host.page()),
      timing_(surroundings.services.clock) {}

void Boot::enter() {
    const Build& build = around_.build;
    auto policy = StartupPolicy::load(services_.package, build.policy);
    auto sign_in = SignInPolicy::load(services_.package, services_.host.platform());
    auto data = ConnectionData::load(services_.package);
    for (const std::string& problem :
         {policy ? "" : policy.error(), sign_in ? "" : sign_in.error(), data ? "" : data.error()})
        if (!problem.empty()) return refuse(problem);
    policy_ = std::move(*policy);
    for (const std::string& feature : build.without) data->leave_out(feature);
    sign_in->floating_terminal = build.floating_terminal;
    sign_in->slender_terminal = build.slender_terminal;
    connection_ = std::make_unique<WorldConnection>(services_.scheduler, services_.random, services_.http,
                                                    services_.web_sockets, std::move(*data),
                                                    ServiceOptions{.origin = around_.server,
                                                                   .browser_keeps_cookie = page_ != nullptr,
                                                                   .secure_session = around_.kept_session});
    connection_->enter_scene();
    around_.entry_flow.farewell.follow(*connection_);
    if (page_) return start_for_page();

    build_screen();
    dialog_.emplace(services_, around_.interface, std::move(*sign_in), static_cast<SignInHost&>(*this), around_.wallet);
    lay_out();
    if (around_.entry_flow.farewell.keeps_guest()) {
        show_login();
        gallery_->set_blend(1);
        dialog_->open({}, true);
    }
    timing_.note("bootReadyTicks");
    if (!build.loads_at_start) return;
    request_scene();
    if (!load_) return load_failed();
    engine::print_line(timing_.line("RESIDENT_BOOT_READY"));
}

// There is nothing to play, but one may know why.
void Boot::refuse(const std::string& problem) {
    const std::string news = "Startup policy unavailable\n" + problem;
    fmt::print(stderr, "{}\n", news);
    if (page_) page_->call("BrackenfoldBoot.fail", Json::array({news}));
    layer_ = services_.ui.add<engine::Layer>(layer::start);
    auto& text = layer_->add<engine::Label>(news);
    text.set_wrap(true);
    text.fill({24, 24, 24, 24});
}

void Boot::leave() {
    dialog_.reset();
    if (!connection_) return;
    connection_->cancel_auth_flow();
    connection_->disconnect_world("Startup closed");
}

void Boot::notice(engine::HostNotice notice) {
    if (notice == engine::HostNotice::paused) paused_ = true;
    if (notice == engine::HostNotice::resumed) paused_ = false;
    if (connection_) connection_->notice(notice);
}

void Boot::update(double seconds) {
    if (!connection_) return;
    connection_->update();
    if (page_) return poll_page();

    gallery_->leave_free(dialog_->foot());
    if (!paused_) gallery_->update(seconds);
    dialog_->update(seconds);
    place_name();
    sparkles_->set_active(phase_ != Phase::intro);
    sparkles_->update(seconds);
    if (tips_layer_) tips_->update(seconds);

    const double step = std::min(seconds, policy_.max_frame_delta);  // a long stall doesn't skip the intro
    if (phase_ == Phase::intro && !wait_for_continue_) {
        elapsed_ += step;
        if (elapsed_ >= policy_.intro_seconds) show_login();
    } else if (phase_ == Phase::login && !dialog_->is_open()) {
        gallery_->set_blend(gallery_->blend() + step / policy_.transition_seconds);
        if (gallery_->blend() >= 1) dialog_->open();
    }
}

// The start screen.

void Boot::build_screen() {
    layer_ = services_.ui.add<engine::Layer>(layer::start);
    const auto& scenes = LoginGallery::scene_keys;
    const auto scene = std::size_t(services_.random.integer(0, std::int64_t(scenes.size()) - 1));
    gallery_ = &layer_->add<LoginGallery>(services_.package, around_.build.art, scenes[scene]);
    continue_ = &layer_->add<engine::Button>("Continue", [this] { show_login(); });
    set_leading(set_purpose(*continue_, Purpose::next));
    sparkles_ = &layer_->add<Sparkles>();
    name_ = &layer_->add<NameSign>(services_.package);
    add_sound_buttons();
    resized_ = services_.display.changed.connect([this] { lay_out(); });
    around_.sounds.music.set_context("intro");
    services_.ui.offer_focus(continue_);
}

void Boot::lay_out() {
    const engine::Insets safe = services_.display.safe_area();
    continue_->attach({1, 1}, {-24 - safe.right, -24 - safe.bottom}, {160, 48});
    place_sound_buttons();
    place_name();
}

// One below the other, or in a row where the screen is low and the sign-in leaves room for it.
void Boot::place_sound_buttons() {
    const FrameDefinition::SoundButtons& sounds = around_.interface.frame.sounds;
    const engine::Insets safe = services_.display.safe_area();
    const engine::Vec2 view = services_.display.size();
    const auto points = [this](double length) { return around_.interface.theme.points(length); };
    const double left = safe.left + points(sounds.at.x),
                 row = points(sounds.widths_in_row.music + sounds.gap + sounds.widths_in_row.controls);
    sounds_in_row_ = view.x < points(sounds.in_row_below.x) && view.y < points(sounds.in_row_below.y) &&
                     left + row < view.x - dialog_->side();
    const auto& widths = sounds_in_row_ ? sounds.widths_in_row : sounds.widths;
    sound_buttons_->set_axis(sounds_in_row_ ? engine::Box::Axis::across : engine::Box::Axis::along);
    sound_buttons_->set_gap(points(sounds.gap));
    sound_buttons_->place(engine::Rect{left, safe.top + points(sounds.at.y), 0, 0});
    if (music_) music_->set_minimum_size({points(widths.music), points(sounds.height)});
    ui_sounds_->set_minimum_size({points(widths.controls), points(sounds.height)});
}

// Above the picture, and below the sound buttons where they would meet. On a phone it goes where the sign-in leaves no
// room for both it and the faces; elsewhere a ribbon over that says the name too.
void Boot::place_name() {
    constexpr double sky = 0.33;  // of a picture: nobody's face is there
    const engine::Vec2 view = services_.display.size();
    const bool stays = dialog_->beside_picture(), typing = services_.display.keyboard_height() > 0;
    const double entering = gallery_->blend();
    const engine::Insets safe = services_.display.safe_area();
    const bool meet = view.x < view.y || sounds_in_row_ || (stays && entering > 0);
    const double top = (meet ? sound_buttons_->rect().bottom() : safe.top) + 28;
    const double right = std::max(safe.right, dialog_->side() * entering);
    name_->place({safe.left, top, view.x - safe.left - right, 0});
    const bool room = entering == 0 || top < sky * (view.y - dialog_->foot());
    name_->set_opacity(float(!stays ? 1 - entering : typing || phase_ == Phase::loading || !room ? 0 : 1));
    sound_buttons_->set_visible(phase_ != Phase::loading && !typing && dialog_->on_top());
    dialog_->stay_clear_of(sound_buttons_->rect());
}

void Boot::add_sound_buttons() {
    sound_layer_ = services_.ui.add<engine::Layer>(engine::Layer::windows + 1);
    sound_buttons_ = &sound_layer_->add<engine::Box>(engine::Box::Axis::along);
    const auto add = [this](std::string label, const char* icon, SavedMute& mute) {
        auto& button = sound_buttons_->add<engine::Button>();
        set_picture(button, icon);
        button.set_mark("ui_sound_silent");  // it tells by itself
        button.on_press = [this, &mute] {
            mute.set(!mute.on());
            around_.sounds.controls.cue("toggle_on");
        };
        const auto show = [&button, label = std::move(label)](bool muted) {
            button.set_text(fmt::format("{}: {}", label, muted ? "Off" : "On"));
        };
        mutes_shown_.push_back(mute.changed.connect(show));
        show(mute.on());
        return &button;
    };
    if (around_.sounds.music.offered()) music_ = add("Music", "playlists", around_.sounds.music.mute);
    ui_sounds_ = add("UI sounds", "sound", around_.sounds.controls.mute);
}

void Boot::show_login() {
    wait_for_continue_ = false;
    if (phase_ != Phase::intro) return;
    phase_ = Phase::login;  // the dialog opens when the picture has changed
    around_.sounds.music.set_context("login");
    continue_->set_visible(false);
}

void Boot::dismiss_login() {
    if (phase_ != Phase::login) return;
    dialog_->close();
    phase_ = Phase::intro;
    elapsed_ = 0;
    wait_for_continue_ = true;
    continue_->set_visible(true);
    services_.ui.offer_focus(continue_);
    gallery_->set_blend(0);
}

void Boot::load_failed() {
    tips_layer_.reset();
    around_.entry_flow.cancel();
    phase_ = Phase::login;
    around_.sounds.music.set_context("login");
    continue_->set_visible(false);
    gallery_->set_blend(1);
    dialog_->open(load_problem);
}

// Into the world.

// Nothing loads while the table of routes is damaged, however often the player tries.
void Boot::request_scene() {
    if (load_ && load_->status() != engine::SceneLoad::Status::failed) return;
    load_.reset();
    if (policy_.check_route(services_.package) != StartupPolicy::RouteFault::none)
        return engine::print_line(policy_.entry_policy + ": it doesn't lead into the world");
    timing_.note("resourceRequestTicks");
    load_ = services_.stage.load(policy_.game_scene);
    timing_.set("requestError", load_ ? 0 : 1);
}

void Boot::enter_game() {
    if (phase_ != Phase::login) return;
    timing_.note("entryRequestTicks");
    if (around_.build.entry_overlay) around_.entry_flow.begin();

    const auto& scenes = LoginGallery::scene_keys;
    const auto now = std::find(scenes.begin(), scenes.end(), gallery_->scene_key()) - scenes.begin();
    gallery_->transition_to_scene(scenes[std::size_t(now + 1 + services_.random.integer(0, 3)) % scenes.size()]);
    tips_layer_ = services_.ui.add<engine::Layer>(layer::start_tips);
    tips_ = &tips_layer_->add<LoadingTips>("Entering the pixel starting area…", LoadingTips::any_tip(services_.random),
                                           around_.interface.theme);

    phase_ = Phase::loading;
    dialog_->close();
    tasks_.start(load_world());
}

Task<> Boot::load_world() {
    co_await services_.scheduler.next_frame();
    co_await services_.scheduler.drawn_frame();  // the overlay is seen before any further work
    request_scene();
    if (!co_await scene_loaded(10, 60)) co_return load_failed();
    std::unique_ptr<ConnectedScene> world = co_await open_scene(65);
    if (!world) co_return load_failed();
    hand_over(std::move(world));
}

Task<bool> Boot::scene_loaded(double from, double to) {
    using Status = engine::SceneLoad::Status;
    while (load_ && load_->status() == Status::loading) {
        co_await services_.scheduler.next_frame();
        around_.entry_flow.step(engine::lerp(from, to, load_->progress()), "Loading your world…");
    }
    timing_.note("resourceReadyTicks");
    co_return load_ && load_->status() == Status::ready;
}

Task<std::unique_ptr<ConnectedScene>> Boot::open_scene(double percent) {
    timing_.note("instantiateBeginTicks");
    around_.entry_flow.step(percent, "Building your starting area…");
    co_await services_.scheduler.next_frame();
    co_await services_.scheduler.drawn_frame();
    std::unique_ptr<engine::Scene> scene = load_->take();
    load_.reset();
    timing_.note("instantiateDoneTicks");
    auto* world = dynamic_cast<ConnectedScene*>(scene.get());
    if (world) scene.release();
    co_return std::unique_ptr<ConnectedScene>(world);
}

namespace {

Task<> report_first_frame(engine::Scheduler& scheduler, EntryTiming timing, engine::Page* page) {
    co_await scheduler.next_frame();
    co_await scheduler.drawn_frame();
    timing.note("firstDrawTicks");
    if (page)
        page->call("BrackenfoldBoot.gameReady", Json::array());
    else
        engine::print_line(timing.line("RESIDENT_STARTUP_MEASURED"));
}

}  // namespace

// The world has the connection before it enters. The boot is freed at the end of this frame.
void Boot::hand_over(std::unique_ptr<ConnectedScene> world) {
    phase_ = Phase::game;
    around_.sounds.music.leave();
    world->startup_connection = std::move(connection_);
    timing_.note("attachBeginTicks");
    services_.stage.show(std::move(world));
    if (continue_) continue_->discard();
    around_.entry_flow.keep(std::move(layer_), std::move(tips_layer_));
    timing_.note("attachDoneTicks");
    engine::print_line("STARTING_AREA_ENTERED");
    around_.tasks.start(report_first_frame(services_.scheduler, timing_, page_));
}

// The page around the game.

void Boot::start_for_page() {
    using Fault = StartupPolicy::RouteFault;
    switch (policy_.check_route(services_.package)) {
        case Fault::manifest:
            return fail_for_page("The world manifest could not be verified.");
        case Fault::route:
            return fail_for_page("The world route could not be verified.");
        case Fault::none:
            request_scene();
            page_->set("BrackenfoldBoot.musicOff", around_.sounds.music.mute.on());
            page_->call("BrackenfoldBoot.setReady", Json::array());
            engine::print_line("WEB_STARTUP_READY");
    }
}

void Boot::poll_page() {
    if (phase_ == Phase::game || page_attempt_) return;
    MusicPlayer& music = around_.sounds.music;
    music.set_context("login");  // once it has come
    if (const Json off = page_->get("BrackenfoldBoot.musicOff"); off.is_boolean() && off != music.mute.on())
        music.mute.set(off == true);
    const Json wish = page_->get("BrackenfoldBoot.requestEntry");
    if (wish.is_null() || wish == false || wish == 0 || wish == "") return;
    page_attempt_ = true;
    engine::print_line("WEB_ENTRY_REQUEST");
    tasks_.start(load_world_for_page());
}

void Boot::fail_for_page(const std::string& message) {
    around_.entry_flow.cancel();
    page_->set("BrackenfoldBoot.requestEntry", false);
    page_->call("BrackenfoldBoot.fail", Json::array({message}));
    page_attempt_ = false;
}

Task<> Boot::load_world_for_page() {
    if (around_.build.entry_overlay) around_.entry_flow.begin();
    around_.entry_flow.step(60, "Preparing your session…");
    co_await services_.scheduler.next_frame();
    const ApiResult session = co_await connection_->api("/api/session");
    if (!session || engine::text_or(session.data, "id").empty())
        co_return fail_for_page("Your session is not ready. Return to sign in and try again.");
    request_scene();
    if (!co_await scene_loaded(60, 65)) co_return fail_for_page("The world could not load. Please retry.");
    connection_->connect_world();  // while the scene is built
    std::unique_ptr<ConnectedScene> world = co_await open_scene(68);
    if (!world) {
        connection_->stop_world("The world could not open");
        co_return fail_for_page("The world could not open. Please retry.");
    }
    hand_over(std::move(world));
}

}  // namespace game
