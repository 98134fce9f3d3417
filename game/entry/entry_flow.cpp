#include "game/entry/entry_flow.h"

#include "engine/app/stage.h"
#include "engine/base/output.h"
#include "engine/ui/ui.h"
#include "game/entry/scene_hand_over.h"
#include "game/ui/labels.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Align;
using engine::Button;
using engine::Color;
using engine::Json;

namespace {

constexpr double patience_seconds = 35, silence_seconds = 6;  // the latter: until one asks whether there is a network

class Cover final : public engine::Layer {
public:
    explicit Cover(float strength) : Layer(layer::entry), strength_(strength) {
        set_pointer_use(engine::PointerUse::stop);
        set_visible(false);
    }
    bool modal() const override { return true; }

protected:
    void draw(const engine::Painter& painter) const override {
        engine::Painter pen = painter;
        pen.rect({0, 0, size().x, size().y}, Color::rgb(0x0a1512, strength_));
    }

private:
    const float strength_;
};

}  // namespace

EntryFlow::EntryFlow(engine::Services& services, const Interface& interface, std::function<void(Opening)> show_opening)
    : farewell(services, interface, [this] { leave_world(); }),
      services_(services),
      interface_(interface),
      show_opening_(std::move(show_opening)),
      // A picture lies behind it, but none in a browser: there the page shows one until the world has come.
      cover_(services.ui.add<Cover>(services.host.page() ? 232.0f / 255 : 0.5f)),
      notices_(services.ui.add<engine::Layer>(layer::notices)),
      resized_(services.display.changed.connect([this] { lay_out(); })) {
    panel_ = &cover_->add<engine::Panel>();
    auto& column = panel_->add<engine::Margin>(16).add<engine::Column>(20);
    auto& heading = column.add<engine::Label>("ENTERING BRACKENFOLD");
    heading.set_text_align(Align::center);
    heading.restyle().font = interface.theme.fonts().title;
    detail_ = &column.add<engine::Label>();
    detail_->set_wrap(true);
    detail_->set_text_align(Align::center);
    bar_ = &column.add<engine::ProgressBar>();
    retry_ = &column.add<Button>("Retry connection", [this] { retry_entry(); });
    back_ = &column.add<Button>("Back to sign in", [this] { return_to_login(); });
    set_purpose(*retry_, Purpose::refresh);
    set_purpose(*back_, Purpose::previous);

    banner_ = &notices_->add<engine::Panel>();
    banner_->set_pointer_use(engine::PointerUse::ignore);
    banner_->set_visible(false);
    banner_->attach({0.5, 0}, {0, 16});
    banner_text_ = &banner_->add<engine::Label>();
    banner_text_->restyle().font_size = 16;

    offer(false, false);
    lay_out();
    if (engine::Page* page = services.host.page()) page->listen("brackenfold-entry-retry", [this] { retry_entry(); });
}

void EntryFlow::lay_out() {
    const double width = std::min(600.0, services_.display.size().x - 32);
    panel_->attach({0.5, 0.5}, {}, {width, 0});
    detail_->set_minimum_size({std::max(180.0, width - 32), 0});
}

void EntryFlow::offer(bool retry, bool back) {
    retry_->set_visible(retry);
    back_->set_visible(back);
    if (retry || back) words_.reset();  // they say that all goes well
}

void EntryFlow::tell_page(const char* function, const Json& arguments) {
    if (engine::Page* page = services_.host.page()) page->call(function, arguments);
}

void EntryFlow::show_banner(std::string text) {
    banner_text_->set_text(std::move(text));
    banner_->set_visible(true);
}

void EntryFlow::hide_cover() {
    active_ = false;
    stop_timer();
    cover_->set_visible(false);
    banner_->set_visible(false);
    picture_.reset();
    words_.reset();
}

// An attempt.

void EntryFlow::begin() {
    active_ = true;
    failed_ = false;
    percent_ = 0;
    began_at_ = services_.clock.seconds();
    cover_->set_visible(true);
    offer(false, false);
    start_timer();
    step(5, "Preparing your adventure…");
}

void EntryFlow::step(double value, const std::string& message) {
    if (!active_) return;
    percent_ = std::max(percent_, std::min(value, 99.0));
    bar_->set_value(percent_);
    if (!failed_) detail_->set_text(message);  // why it failed stays to be read while something still goes on
    tell_page("BrackenfoldBoot.stage", Json::array({percent_, message}));
}

void EntryFlow::error(const std::string& message) {
    const WorldConnection* connection = world_ ? &world_->connection() : nullptr;
    if (!active_ || (connection && connection->recovery_pending())) return;
    failed_ = true;
    stop_timer();
    detail_->set_text(said_to_hand(message, services_.ui));
    const bool over =
        connection && (!connection->terminal_failure().empty() || connection->session_renew_status() == "expired");
    retry_->set_text(connection && !connection->pending_trip().empty() ? "Return to city" : "Retry connection");
    offer(!over, true);
    tell_page("BrackenfoldBoot.fail", Json::array({message}));
}

void EntryFlow::cancel() {
    failed_ = false;
    hide_cover();
}

engine::Task<> EntryFlow::time_out() {
    const engine::Guard running(timer_);
    co_await services_.scheduler.seconds(patience_seconds);
    if (running.holds()) error("The world is taking too long to respond. Please retry.");
}

void EntryFlow::start_timer() {
    stop_timer();
    services_.stage.hurries = true;
    tasks_.start(time_out());
}

void EntryFlow::stop_timer() {
    services_.stage.hurries = false;
    timer_.advance();
}

// The world.

void EntryFlow::bind_world(EnteredWorld& world) {
    heard_.clear();
    entered_world_ = logging_out_ = false;
    world_ = &world;
    WorldConnection& connection = world.connection();
    heard_.push_back(connection.status_changed.connect([this](const auto& status) { status_changed(status.text); }));
    heard_.push_back(connection.snapshot.connect([this](const Tables&) { check_ready_later(); }));
    heard_.push_back(
        connection.entry_step.connect([this](int percent, const std::string& text) { step(percent, text); }));
    if (!active_) begin();
    step(72, "Connecting to the shared world…");
    check_ready_later();
}

void EntryFlow::keep(engine::Owned<engine::Layer> picture, engine::Owned<engine::Layer> words) {
    if (!active_) return;
    picture_ = std::move(picture);
    words_ = std::move(words);
}

void EntryFlow::world_left() {
    heard_.clear();
    world_ = nullptr;
    entered_world_ = false;
    hide_cover();
}

// In this order: the first that holds decides.
void EntryFlow::status_changed(const std::string& message) {
    const WorldConnection& connection = world_->connection();
    if (!connection.world_ready()) world_->rest_movement();  // also while logging out
    if (logging_out_) return;
    if (connection.recovery_pending()) return recover();
    if (!connection.active() && !connection.world_ready()) {  // it won't come back by itself
        entered_world_ = false;
        banner_->set_visible(false);
        services_.ui.close_windows();  // they would hide why
        if (!active_) begin();
        return error(message);
    }
    if (connection.active() && !connection.world_ready() && !entered_world_) {
        if (!active_) begin();
        failed_ = false;
        offer(false, false);
        start_timer();
        step(72, "Connecting to the shared world…");
    }
}

void EntryFlow::recover() {
    failed_ = false;
    offer(false, !entered_world_);  // it may never succeed: the way back stays open
    if (entered_world_) {           // the world stays in sight
        hide_cover();
        if (world_->connection().interrupted()) show_banner("Connection interrupted · reconnecting…");
        return;
    }
    if (!active_) begin();
    stop_timer();
    std::string message = "Connecting automatically…";
    if (services_.clock.seconds() - began_at_ > silence_seconds) message += "\nNo answer yet. Is this device online?";
    step(72, message);
}

void EntryFlow::check_ready_later() {
    services_.stage.at_frame_end([this] { check_ready(); });
}

void EntryFlow::check_ready() {
    if (entered_world_ && !active_ && !banner_->visible()) return;
    if (logging_out_ || !world_ || !world_->connection().character_ready() || !world_->did_spawn()) return;
    failed_ = false;
    bar_->set_value(100);
    hide_cover();
    if (std::exchange(entered_world_, true)) return;
    engine::print_line("ENTRY_CHARACTER_READY");
    tell_page("BrackenfoldBoot.entered", Json::array());
}

// Ways on.

void EntryFlow::retry_entry() {
    if (!failed_) return;
    if (!world_) return return_to_login();
    begin();
    step(72, "Reconnecting to your world…");
    WorldConnection& connection = world_->connection();
    if (!connection.pending_trip().empty()) return connection.return_to_city();
    connection.disconnect_world("Reconnecting…");
    connection.connect_world();
}

void EntryFlow::return_to_login(Opening opening) {
    if (world_) world_->connection().stop_world("Returning to sign in");
    logging_out_ = false;
    world_left();
    if (engine::Page* page = services_.host.page())
        page->call("location.reload", Json::array());
    else
        show_opening_(opening);
}

void EntryFlow::leave_world() {
    services_.stage.at_frame_end([this] { return_to_login(); });
}

void EntryFlow::hand_over(std::string scene, std::unique_ptr<WorldConnection> connection) {
    services_.stage.show(
        std::make_unique<SceneHandOver>(services_, interface_, std::move(scene), std::move(connection), *this));
}

void EntryFlow::logout_failed() {
    show_banner("Logout needs a connection · retry in Menu");
    logging_out_ = true;
}

}  // namespace game
