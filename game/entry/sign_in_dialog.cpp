#include "game/entry/sign_in_dialog.h"

#include <fmt/format.h>

#include <cstdio>

#include "engine/base/output.h"
#include "engine/ui/picture.h"
#include "engine/ui/ui.h"
#include "game/ui/banner.h"

namespace game {

using engine::Button;
using engine::Json;
using engine::Label;
using engine::LineEdit;
using engine::Task;

namespace {

constexpr std::size_t longest_email = 254, longest_password = 256, nonce_length = 36;
constexpr double narrow = 430;                // but still comfortable, for a panel
constexpr double width_beside_picture = 384;  // in points
constexpr double slender_ribbon = 112, slender_lift = 20, slender_form_top = 132;

// Tells whoever tries the game on a phone what reaches the way into the world.
class WatchedButton final : public Button {
public:
    using Button::Button;
    bool pointer(const engine::PointerEvent& event) override {
        const bool pressed = event.phase == engine::Phase::press;
        if (event.from_touch && event.phase != engine::Phase::move)
            engine::print_line(fmt::format("STARTING_AREA_GUEST_TOUCH {}", pressed));
        if (pressed) engine::print_line("STARTING_AREA_GUEST_BUTTON_DOWN");
        return Button::pointer(event);
    }
};

}  // namespace

SignInDialog::SignInDialog(engine::Services& services, const Interface& interface, SignInPolicy policy,
                           SignInHost& host, WalletPlugin* wallet)
    : services_(services),
      interface_(interface),
      policy_(std::move(policy)),
      host_(host),
      resized_(services.display.changed.connect([this] {
          if (window_) lay_out();
      })) {
    auto information = Information::load(services.package, services.host.platform());
    if (information)
        information_.emplace(services, interface, std::move(*information));
    else
        fmt::print(stderr, "Public information unavailable: {}\n", information.error());
    tallest_ = std::max(policy_.least_frame_height,
                        information_ ? information_->information().frame_height : interface.frame.panel.y);
    if (!wallet) return;
    wallet_.emplace(services.scheduler, wallet, host.connection().origin());
    wallet_told_ = wallet_->status_changed.connect([this](const std::string& status) {
        if (busy_) say(status);
    });
}

void SignInDialog::open(std::string news, bool keeps_guest) {
    if (window_) return;
    keeps_guest_ = keeps_guest && policy_.email_sign_in;
    ui_revision_.advance();
    auth_token_ = host_.connection().begin_auth_flow();
    news_ = std::move(news);
    build();
    lay_out();
    window_->show();
    tasks_.start(restore_session());
}

void SignInDialog::close() {
    if (!window_) return;
    ui_revision_.advance();
    if (auth_token_ > 0) host_.connection().cancel_auth_flow(auth_token_);
    auth_token_ = 0;
    busy_ = restoring_ = wants_to_enter_ = registration_mode_ = false;
    registration_nonce_.clear();
    if (wallet_) wallet_->cancel();
    for (LineEdit* field : {email_, password_, code_}) field->set_text({});
    if (information_) information_->close();
    window_.reset();
}

void SignInDialog::update(double seconds) {
    if (window_ && !typing_ && std::exchange(tells_, false)) {
        services_.ui.settle();
        notice_->reveal({0, 0, notice_->size().x, notice_->size().y});
    }
    if (!policy_.floating_terminal || !window_ || typing_ || beside_picture()) return;
    afloat_ = std::fmod(afloat_ + std::min(seconds, 0.2), 6);
    terminal_->place(panel_place().moved({0, std::round(6 * std::sin(afloat_ / 3 * engine::pi))}));
}

void SignInDialog::stay_clear_of(const engine::Rect& corner) {
    if (std::exchange(corner_, corner) != corner && window_) refresh();
}

// The picture.

void SignInDialog::build() {
    window_ = services_.ui.add<engine::Window>("Brackenfold");
    window_->fill();
    window_->on_close_request = [this] { say("Choose how to enter Brackenfold."); };
    window_->set_mark("asks_first");  // without it there is no way on
    terminal_ = &window_->add<engine::Control>();
    panel_ = &terminal_->add<engine::Panel>();
    panel_->fill();
    auto& column = panel_->add<engine::Column>(interface_.frame.form_gap);
    engine::Column* box = nullptr;
    if (policy_.actions_apart) {
        box = &column.add<engine::Column>(interface_.frame.form_gap);
        box->expand({0, 1});
        box->set_packing(engine::Align::center);
    }
    auto& area = column.add<engine::ScrollArea>();
    area.expand({0, 1});
    area.set_dead_zone(policy_.touch_dead_zone);
    area.set_visible(!box);
    form_ = &area.content().add<engine::Grid>(1, engine::Vec2{interface_.frame.form_gap, interface_.frame.form_gap});
    form_->align(engine::Align::fill, engine::Align::center);
    actions_ = box ? static_cast<engine::Control*>(box) : form_;
    build_form();
    if (information_) build_footer(column);

    banner_ = &terminal_->add<Banner>(interface_);
    close_button_ = &terminal_->add<Button>("", [this] { host_.dismiss_login(); });
    set_picture(*close_button_, "close");
    close_button_->set_accessible_name("Close login terminal");
    close_button_->set_tooltip("Close login terminal");
    if (!interface_.theme.mobile()) window_->set_first_focus(*email_);  // no on-screen keyboard before it is wanted
}

void SignInDialog::build_form() {
    engine::Grid& form = *form_;
    const engine::Color tint = interface_.theme.palette().green_ink;
    email_label_ = &form.add<Label>("Email");
    email_room_ = &form.add<engine::Margin>();
    email_ = &email_room_->add<LineEdit>("Email address");
    email_->set_max_length(longest_email);
    email_->set_text_kind(engine::TextKind::email);
    email_->on_submit = [this] { keeps_guest_ ? email_pressed() : password_->grab_focus(); };
    Glyph::add_to(*email_, "mail", tint, interface_.frame);

    password_label_ = &form.add<Label>("Password");
    password_room_ = &form.add<engine::Margin>();
    password_ = &password_room_->add<LineEdit>("Password");
    password_->set_max_length(longest_password);
    password_->set_masked(true);
    password_->set_text_kind(engine::TextKind::password);
    password_->on_submit = [this] { registration_mode_ ? finish_pressed() : email_pressed(); };
    Glyph::add_to(*password_, "lock", tint, interface_.frame);

    wallet_button_ = &actions_->add<Button>("Connect Solana wallet", [this] { tasks_.start(sign_in_by_wallet()); });
    email_button_ = &form.add<Button>(policy_.registration.entry_label, [this] { email_pressed(); });
    code_ = &form.add<LineEdit>("8-digit verification code");
    code_->set_max_length(policy_.registration.code_digits);
    code_->set_minimum_size({0, policy_.registration.code_height});
    code_->set_text_kind(engine::TextKind::number);
    code_->on_submit = [this] { finish_pressed(); };
    finish_ = &form.add<Button>(policy_.registration.finish_label, [this] { finish_pressed(); });
    set_leading(*finish_);
    back_ = &form.add<Button>(policy_.registration.back_label, [this] { leave_registration(); });
    set_purpose(*wallet_button_, Purpose::next);
    set_purpose(*back_, Purpose::previous);

    notice_ = &actions_->add<Label>("Restoring your account…");
    notice_->set_wrap(true);
    notice_->set_text_align(engine::Align::center);
    notice_->set_minimum_size({0, 26});
    add_entry_button();
    sign_out_ = &actions_->add<Button>("Use another account", [this] {
        if (!busy_) tasks_.start(sign_out());
    });
    set_picture(*sign_out_, "character");
    for (const auto& cell : form.children()) cell->expand({1, 0});
}

// It has its own place at the foot, or the next one in the form.
void SignInDialog::add_entry_button() {
    engine::Control& place = policy_.slender_terminal ? *actions_ : *terminal_;
    const auto enter = [this] { enter_pressed(); };
    enter_ = policy_.actions_apart ? &place.add<WatchedButton>(policy_.guest_label, enter)
                                   : &place.add<Button>(policy_.guest_label, enter);
    set_purpose(*enter_, Purpose::next);
}

// Quiet words below a thin line: they lead to the public documents.
void SignInDialog::build_footer(engine::Column& column) {
    const Information& information = information_->information();
    const engine::Color line = interface_.theme.palette().green_ink;
    auto& section = column.add<engine::Column>(information.footer_gap);
    section.add<engine::Separator>().restyle().fill =
        std::make_shared<engine::FlatStyle>(line.faded(float(information.separator_alpha)));
    if (wallet_) add_words(section, information.wallet_notice, Tone::quiet);
    auto& row = section.add<engine::Row>(information.footer_gap);
    footer_ = &section;
    for (const auto& item : information.footer) {
        auto& button = row.add<Button>(item.label, [this, &item] { information_->open(item.document); });
        button.expand({1, 0});
        button.set_minimum_size({0, information.footer_height});
        engine::Look& look = button.restyle();
        look.font = interface_.theme.fonts().text;
        look.normal = look.disabled = std::make_shared<engine::EmptyStyle>(engine::Insets{8, 8, 8, 8});
    }
}

void SignInDialog::lay_out() {
    const engine::Vec2 view = services_.display.size();
    typing_ = policy_.email_sign_in && services_.display.keyboard_height() > 0;
    sideways_ = interface_.theme.mobile() && view.x > view.y;
    form_->set_columns(sideways_ && typing_ ? 2 : 1);
    banner_->set_visible(!typing_ && !beside_picture());
    if (footer_)
        footer_->each([&](engine::Control& control) {
            if (control.kind() != engine::Kind::button) return;
            control.restyle().font_size =
                interface_.theme.mobile() ? interface_.theme.body_font() : information_->information().footer_font_size;
        });
    refresh();
}

// In the middle of the view, between the sound buttons' column and the same room on the other side, or below them where
// that is too narrow.
engine::Rect SignInDialog::panel_place() const {
    const FrameDefinition& frame = interface_.frame;
    const engine::Vec2 view = services_.display.size();
    const bool slender = policy_.slender_terminal;
    const double beside = view.x - 2 * (corner_.right() + frame.form_gap + frame.banner.overhang),
                 widest = beside < narrow ? view.x - 2 * frame.safe_gap : beside,
                 width = slender ? std::min(std::max(narrow, view.x / 4), view.x - 8) : std::min(frame.panel.x, widest),
                 left = std::floor((view.x - width) / 2),
                 top = left - frame.banner.overhang < corner_.right() ? corner_.bottom() : 0, room = view.y - top;
    const double inside = width - 2 * frame.padding,
                 needed = frame.form_top + actions_->least_height(inside) + footer_height(inside) + entry_room();
    const double height = slender ? std::min({room * 0.92, room - 24, 820.0})
                                  : std::min({tallest_, std::ceil(needed), room - 2 * frame.safe_gap});
    return {left, top + std::floor((room - height) / 2), width, height};
}

// With the gap above it.
double SignInDialog::footer_height(double width) const {
    return footer_ && footer_->visible() ? footer_->least_height(width) + interface_.frame.form_gap : 0;
}

double SignInDialog::entry_room() const { return interface_.theme.target_height() + 32; }

bool SignInDialog::on_top() const {
    const engine::Window* top = services_.ui.top_window();
    return !top || top == window_.get();
}

bool SignInDialog::beside_picture() const { return interface_.theme.mobile(); }

double SignInDialog::foot() const {
    return is_open() && beside_picture() && !typing_ && !sideways_ ? services_.display.size().y - terminal_->rect().y
                                                                   : 0;
}

double SignInDialog::side() const {
    const engine::Vec2 view = services_.display.size();
    return beside_picture() && view.x > view.y
               ? services_.display.safe_area().right + compact_width(width_beside_picture) +
                     2 * interface_.theme.points(policy_.compact.gap)
               : 0;
}

double SignInDialog::compact_width(double wish) const {
    const DesignTheme& theme = interface_.theme;
    const engine::Insets safe = services_.display.safe_area();
    return std::min(theme.points(wish),
                    services_.display.size().x - safe.left - safe.right - 2 * theme.points(policy_.compact.gap));
}

// A panel in the middle under an overhanging ribbon.
void SignInDialog::place_panel() {
    const FrameDefinition& frame = interface_.frame;
    const FrameDefinition::Banner& ribbon = frame.banner;
    const bool slender = policy_.slender_terminal;
    const double target = interface_.theme.target_height(), lift = slender ? slender_lift : ribbon.lift;
    const engine::Rect place = panel_place();
    terminal_->place(place);
    form_->set_gap({frame.form_gap, frame.form_gap});
    give_ground({frame.padding, slender ? slender_form_top : frame.form_top, frame.padding,
                 slender ? frame.padding : entry_room()});
    for (engine::Margin* room : {email_room_, password_room_}) room->set_margins({});

    banner_->place(engine::Rect{-ribbon.overhang, -lift, place.width + 2 * ribbon.overhang,
                                slender ? slender_ribbon : ribbon.height});
    close_button_->place(engine::Rect{place.width - target, 8 - lift, target, target});
    enter_->place(engine::Rect{20, place.height - target - 16, place.width - 40, target});
}

// A compact panel's, with so much of the view below its upper neighbour.
double SignInDialog::most_height(double rest) const {
    const auto points = [this](double length) { return interface_.theme.points(length); };
    const SignInPolicy::Compact& sizes = policy_.compact;
    const engine::Display& display = services_.display;
    const double gap = points(sizes.gap);
    if (!typing_) return std::min(points(tallest_), rest - std::max(display.safe_area().bottom, gap) - gap);
    return std::min(points(sizes.height),
                    std::max(points(sizes.least_room), rest - display.keyboard_height()) - 2 * gap);
}

// Above an on-screen keyboard there is room for what is typed and for what sends it. Sideways two stand in a row.
// Without a keyboard the same stands beside the picture.
void SignInDialog::place_compactly() {
    const engine::Display& display = services_.display;
    const engine::Insets safe = display.safe_area();
    const engine::Vec2 view = display.size();
    const DesignTheme& theme = interface_.theme;
    const SignInPolicy::Compact& sizes = policy_.compact;
    const double target = theme.target_height(), gap = theme.points(sizes.gap), cross = target + gap,
                 head = theme.points(sizes.top_padding), between = std::round(theme.points(sizes.form_gap)),
                 width = compact_width(sideways_ && !typing_ ? width_beside_picture : sizes.width);
    const bool pairs = sideways_ && typing_;
    const double side = pairs || !policy_.email_sign_in ? cross : 0, inside = width - 2 * gap - side;
    const bool beside_email = !pairs && email_room_->visible();
    email_room_->set_margins({0, 0, beside_email ? cross : 0, 0});
    password_room_->set_margins({0, 0, pairs || beside_email ? 0 : cross, 0});
    form_->set_gap({between, between});

    const double form = actions_->least_height(inside), half = std::floor((inside - between) / 2);
    const double documents = footer_height(inside);
    const double foot = enter_->visible() && !pairs && !policy_.slender_terminal ? target + gap : 0;
    const double above = sideways_ || typing_ ? safe.top : std::max(safe.top, corner_.bottom());
    const double high = std::min(std::ceil(head + form + documents + foot + gap), most_height(view.y - above)),
                 lowest = view.y - std::max(safe.bottom, gap) - high,
                 top = typing_     ? above + gap
                       : sideways_ ? std::floor((above + gap + lowest) / 2)
                                   : lowest,
                 left = sideways_ && !typing_ ? view.x - safe.right - gap - width
                                              : safe.left + (view.x - safe.left - safe.right - width) / 2;
    terminal_->place(engine::Rect{std::floor(left), top, width, high});
    give_ground({gap, head, gap + side, gap + foot});
    close_button_->place(engine::Rect{width - cross, head, target, target});
    enter_->place(pairs ? engine::Rect{gap + inside - half, head + form - target, half, target}
                        : engine::Rect{gap, high - gap - target, inside, target});
}

void SignInDialog::give_ground(engine::Insets margins) {
    const Palette& colors = interface_.theme.palette();
    const auto ground = interface_.theme.box(colors.paper.faded(interface_.frame.fill_alpha), colors.edge, true);
    ground->margins = margins;
    panel_->restyle().panel = ground;
}

void SignInDialog::refresh() {
    const bool email = policy_.email_sign_in, registering = registration_mode_, keeping = keeps_guest_ && !registering;
    const auto show = [](bool shown, std::initializer_list<engine::Control*> controls) {
        for (engine::Control* control : controls) control->set_visible(shown);
    };
    const bool labels = email && !typing_ && !beside_picture();
    show(labels, {email_label_});
    show(labels && !keeping, {password_label_});
    show(email && !(typing_ && registering), {email_room_, email_button_});
    show(email && !keeping, {password_room_});
    show(wallet_ && (email || policy_.wallet_sign_in) && !registering && !keeping && !typing_, {wallet_button_});
    show(registering, {code_, finish_});
    show((registering || keeping) && !typing_, {back_});
    show(!typing_, {notice_});
    show(signed_in() && !registering && !typing_, {sign_out_});
    show((policy_.guest_entry || signed_in()) && !(registering && beside_picture()), {enter_});
    if (footer_) footer_->set_visible(!registering && !typing_);  // its room is needed
    email_button_->set_text(registering ? policy_.registration.resend_label
                            : keeping   ? policy_.registration.keep_label
                                        : policy_.registration.entry_label);
    set_leading(set_purpose(*email_button_, keeping ? Purpose::plain : Purpose::next), keeping);
    set_leading(*enter_, !keeping && !registering);
    enter_->set_text(signed_in()             ? policy_.account_label
                     : host_.guest().empty() ? policy_.guest_label
                                             : policy_.known_guest_label);

    email_->set_read_only(busy_ || registering);
    password_->set_read_only(busy_);
    code_->set_read_only(busy_);
    for (Button* button : {email_button_, wallet_button_}) button->set_enabled(!busy_);
    enter_->set_enabled(!busy_ || restoring_);
    finish_->set_enabled(!busy_ && !registration_nonce_.empty());
    place();
}

void SignInDialog::place() { typing_ || beside_picture() ? place_compactly() : place_panel(); }

void SignInDialog::say(std::string_view text) {
    notice_->set_text(std::string(text));
    tells_ = true;
    place();  // it may take two lines
}

// An on-screen one leaves no room for the answer.
void SignInDialog::put_keyboard_away() {
    if (typing_) services_.ui.set_focus(nullptr);
}

void SignInDialog::set_busy(bool busy) {
    busy_ = busy;
    refresh();
}

// The account.

bool SignInDialog::registered() const { return host_.connection().session_profile().registered.value_or(false); }
bool SignInDialog::signed_in() const { return registered() || host_.connection().account_role() != "guest"; }

std::string SignInDialog::resting_notice() const {
    if (keeps_guest_) return fmt::format("Give an email address, and {} stays yours.", host_.guest());
    return policy_.email_sign_in ? policy_.registration.notice : policy_.platform_notice;
}

Task<> SignInDialog::restore_session() {
    const engine::Guard window(ui_revision_);
    if (!news_.empty()) say(news_);
    restoring_ = true;
    set_busy(true);
    co_await host_.connection().api("/api/session");
    if (!window.holds()) co_return;
    restoring_ = false;
    keeps_guest_ = keeps_guest_ && !host_.guest().empty();  // or somebody else is here now
    set_busy(false);
    if (news_.empty()) say(registered() ? "Your account is ready." : resting_notice());
    if (wants_to_enter_) enter_pressed();
}

void SignInDialog::enter_pressed() {
    wants_to_enter_ = restoring_;
    if (busy_) return say(policy_.busy_feedback);
    if (!policy_.guest_entry && !signed_in()) return;
    if (!host_.offers_sign_in()) return say(policy_.invalid_phase_feedback);
    engine::print_line("STARTING_AREA_ENTRY_REQUEST");
    say(policy_.entry_feedback);
    host_.enter_game();
}

Task<> SignInDialog::sign_out() {
    const engine::Guard window(ui_revision_);
    password_->set_text({});
    say("Signing out…");
    set_busy(true);
    co_await host_.connection().sign_out();  // the device is signed out whatever the answer is
    if (!window.holds()) co_return;
    auth_token_ = host_.connection().begin_auth_flow();
    set_busy(false);
    say(policy_.email_sign_in ? "Sign in with another account." : policy_.platform_notice);
}

// Attempts: an answer counts only for the newest, and only while its window is open.

SignInDialog::Attempt SignInDialog::begin_attempt() {
    host_.connection().cancel_auth_flow(auth_token_);
    auth_token_ = host_.connection().begin_auth_flow();
    return {auth_token_, engine::Guard(ui_revision_)};
}

bool SignInDialog::current(const Attempt& attempt) const {
    return attempt.window.holds() && host_.connection().auth_flow_current(attempt.token);
}

void SignInDialog::email_pressed() {
    if (busy_) return;
    put_keyboard_away();
    if (registration_mode_) return tasks_.start(send_code());
    if (!is_email_address(email_->text())) return say("Enter a valid email address.");
    tasks_.start(keeps_guest_ ? send_code() : sign_in_by_email());
}

Task<> SignInDialog::sign_in_by_email() {
    const engine::Guard window(ui_revision_);
    const bool has_account = !password_->text().empty();  // a new address needs none yet
    if (has_account && !co_await host_.may_lose_guest()) co_return;
    if (!window.holds()) co_return;
    const Attempt attempt = begin_attempt();
    Json body = Json::object();
    body["email"] = std::string(email_->text());
    body["password"] = std::string(password_->text());
    password_->set_text({});
    say("Checking your sign-in…");
    set_busy(true);
    const ApiResult reply = co_await enter_by_email(std::move(body), attempt.token);
    if (!current(attempt)) co_return;
    set_busy(false);
    if (!reply) co_return say(reply.error);
    const std::string stage = engine::text_or(reply.data, "stage");
    if (stage == "signed_in") co_return enter_game();
    if (stage != "verify_email" || !accept_registration(reply.data)) say("Invalid sign-in response.");
}

// Without a session there is nobody to sign in, and the last one may have ended. A registration ends it, for one, also
// where its answer is lost or was given up. That a guest takes the place of a player (401) is no matter here.
Task<ApiResult> SignInDialog::enter_by_email(Json body, int token) {
    WorldConnection& connection = host_.connection();
    ApiResult session = co_await connection.api("/api/session");
    if (!session && session.status != 401) co_return session;
    co_return co_await connection.api("/api/email/entry", std::move(body), "POST", token);
}

Task<> SignInDialog::sign_in_by_wallet() {
    WorldConnection& connection = host_.connection();
    const Attempt attempt = begin_attempt();
    password_->set_text({});
    say("Restoring current sign-in…");
    set_busy(true);
    auto cookie = co_await connection.prepare_auth_cookie(attempt.token);
    if (!current(attempt)) co_return;
    if (!cookie) co_return give_up(cookie.error());
    WalletSignIn::Outcome outcome = co_await wallet_->login(*std::move(cookie));
    if (!current(attempt)) co_return;
    if (!outcome.ok) co_return give_up(wallet_->description());
    const auto accepted = co_await connection.accept_wallet_headers(std::move(outcome.headers), attempt.token);
    if (!current(attempt)) co_return;
    if (!accepted) co_return give_up(accepted.error());
    set_busy(false);
    enter_game();
}

void SignInDialog::give_up(std::string_view why) {
    set_busy(false);
    say(why);
}

// Registration: a new address is sent a code, and the reply's nonce stands for it.

bool SignInDialog::accept_registration(const Json& reply) {
    const std::string nonce = engine::text_or(reply, "nonce");
    if (nonce.size() != nonce_length) return false;
    registration_nonce_ = nonce;
    registration_mode_ = true;
    for (LineEdit* field : {code_, password_}) field->set_text({});
    password_->set_max_length(policy_.registration.password_max_chars);
    password_->set_placeholder("New password (12–128)");
    set_busy(false);
    say("Check your email. Enter the code and choose a password.");
    if (!interface_.theme.mobile()) code_->grab_focus();
    return true;
}

Task<> SignInDialog::send_code() {
    const Attempt attempt = begin_attempt();
    registration_nonce_.clear();
    for (LineEdit* field : {code_, password_}) field->set_text({});
    say(registration_mode_ ? "Sending a new verification code…" : "Sending a verification code…");
    set_busy(true);
    Json body = Json::object();
    body["email"] = std::string(email_->text());
    const ApiResult reply =
        co_await host_.connection().api("/api/register/email/start", std::move(body), "POST", attempt.token);
    if (!current(attempt)) co_return;
    set_busy(false);
    if (!reply)
        say(reply.error);
    else if (!accept_registration(reply.data))
        say("Invalid verification response.");
}

void SignInDialog::finish_pressed() {
    if (busy_ || registration_nonce_.empty()) return;
    put_keyboard_away();
    const bool has_code = policy_.is_code(code_->text());
    if (!has_code || !policy_.is_new_password(password_->text())) {
        if (has_code && !interface_.theme.mobile()) password_->grab_focus();
        return say("Enter the eight-digit code and a password of 12–128 characters.");
    }
    tasks_.start(finish_registration());
}

Task<> SignInDialog::finish_registration() {
    const Attempt attempt = begin_attempt();
    Json body = Json::object();
    body["nonce"] = registration_nonce_;
    body["code"] = std::string(code_->text());
    body["password"] = std::string(password_->text());
    code_->set_text({});
    say("Verifying your email…");
    set_busy(true);
    const ApiResult reply =
        co_await host_.connection().api("/api/register/email/finish", std::move(body), "POST", attempt.token);
    if (!current(attempt)) co_return;
    set_busy(false);
    if (!reply) {  // the code can be typed again
        if (!interface_.theme.mobile()) code_->grab_focus();
        co_return say(reply.error);
    }
    enter_game();
}

void SignInDialog::leave_registration() {  // also while a request is out
    host_.connection().cancel_auth_flow(auth_token_);
    auth_token_ = host_.connection().begin_auth_flow();
    keeps_guest_ = keeps_guest_ && registration_mode_;  // step by step
    registration_mode_ = false;
    registration_nonce_.clear();
    for (LineEdit* field : {code_, password_}) field->set_text({});
    password_->set_max_length(longest_password);
    password_->set_placeholder("Password");
    set_busy(false);
    say(resting_notice());
}

void SignInDialog::enter_game() {
    host_.enter_game();
    close();
}

}  // namespace game
