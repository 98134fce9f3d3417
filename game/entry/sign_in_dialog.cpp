#include "game/entry/sign_in_dialog.h"

#include <fmt/format.h>

#include "engine/base/output.h"
#include "engine/ui/ui.h"

namespace game {

using engine::Json;
using engine::Task;

namespace {

constexpr std::size_t nonce_length = 36;
constexpr double next_try = 5;  // seconds after which a world that was away is asked again

}  // namespace

SignInDialog::SignInDialog(engine::Services& services, const Interface& interface, SignInPolicy policy,
                           SignInHost& host, WalletPlugin* wallet)
    : services_(services), interface_(interface), policy_(std::move(policy)), host_(host) {
    if (!wallet) return;
    wallet_.emplace(services.scheduler, wallet, host.connection().origin());
    wallet_told_ = wallet_->status_changed.connect([this](const std::string& status) {
        if (busy()) form_->say(status);
    });
}

void SignInDialog::open(std::string news, bool keeps_guest) {
    if (form_) return;
    keeps_guest_ = keeps_guest && policy_.email_sign_in;
    ui_revision_.advance();
    auth_token_ = host_.connection().begin_auth_flow();
    news_ = std::move(news);
    form_.emplace(services_, interface_, policy_, corner_, uses());
    tasks_.start(restore_session());
}

SignInForm::Uses SignInDialog::uses() {
    SignInForm::Uses uses{.go_on = [this] { email_pressed(); },
                          .finish = [this] { finish_pressed(); },
                          .back = [this] { leave_registration(); },
                          .enter = [this] { enter_pressed(); },
                          .sign_out =
                              [this] {
                                  if (!busy()) tasks_.start(sign_out());
                              },
                          .dismiss = [this] { host_.dismiss_login(); }};
    if (wallet_) uses.wallet = [this] { tasks_.start(sign_in_by_wallet()); };
    return uses;
}

void SignInDialog::close() {
    if (!form_) return;
    ui_revision_.advance();
    if (auth_token_ > 0) host_.connection().cancel_auth_flow(auth_token_);
    auth_token_ = 0;
    wait_ = Wait::none;
    registration_.reset();
    if (wallet_) wallet_->cancel();
    form_.reset();
}

void SignInDialog::update(double seconds) {
    if (form_) form_->update(seconds);
}

bool SignInDialog::on_top() const {
    const engine::Window* top = services_.ui.top_window();
    return !top || (form_ && top == form_->window());
}

void SignInDialog::stay_clear_of(const engine::Rect& corner) {
    corner_ = corner;
    if (form_) form_->stay_clear_of(corner);
}

void SignInDialog::set_wait(Wait wait) {
    using Step = SignInForm::Step;
    using Visitor = SignInForm::Visitor;
    wait_ = wait;
    form_->show({.step = registration_  ? Step::registration
                         : keeps_guest_ ? Step::keep_guest
                                        : Step::sign_in,
                 .visitor = signed_in()             ? Visitor::account
                            : host_.guest().empty() ? Visitor::newcomer
                                                    : Visitor::guest,
                 .busy = busy(),
                 .may_enter = wait != Wait::answer,
                 .may_finish = !busy() && awaits_code()});
}

// The account.

bool SignInDialog::registered() const { return host_.connection().session_profile().registered.value_or(false); }
bool SignInDialog::signed_in() const { return registered() || host_.connection().account_role() != "guest"; }

std::string SignInDialog::resting_notice() const {
    if (keeps_guest_) return fmt::format("Give an email address, and {} stays yours.", host_.guest());
    return policy_.email_sign_in ? policy_.registration.notice : policy_.platform_notice;
}

bool SignInDialog::writes() const { return services_.display.keyboard_height() > 0 || !form_->email().text().empty(); }

// Until the world has answered, or the player does something else.
Task<> SignInDialog::restore_session() {
    const engine::Guard window(ui_revision_);
    const int token = auth_token_;
    if (!news_.empty()) form_->say(news_);
    while (co_await ask_for_session()) {
        do {  // nobody is disturbed in writing
            co_await services_.scheduler.seconds(next_try);
            if (!window.holds() || auth_token_ != token) co_return;
        } while (busy() || writes());
    }
}

// Whether a later answer may be another.
Task<bool> SignInDialog::ask_for_session() {
    const engine::Guard window(ui_revision_);
    set_wait(Wait::session);
    const ApiResult session = co_await host_.connection().api("/api/session");
    if (!window.holds()) co_return false;
    const bool enters = wait_ == Wait::session_to_enter;
    keeps_guest_ = keeps_guest_ && !host_.guest().empty();  // or somebody else is here now
    set_wait(Wait::none);
    if (news_.empty())
        form_->say(session.may_pass() ? session.error : registered() ? "Your account is ready." : resting_notice());
    if (signed_in()) form_->lead_in();
    if (enters) enter_pressed();
    co_return session.may_pass() && window.holds();
}

void SignInDialog::enter_pressed() {
    if (wait_ == Wait::session) wait_ = Wait::session_to_enter;
    if (busy()) return form_->say(policy_.busy_feedback);
    if (!policy_.guest_entry && !signed_in()) return;
    if (!host_.offers_sign_in()) return form_->say(policy_.invalid_phase_feedback);
    engine::print_line("STARTING_AREA_ENTRY_REQUEST");
    form_->say(policy_.entry_feedback);
    host_.enter_game();
}

Task<> SignInDialog::sign_out() {
    const engine::Guard window(ui_revision_);
    form_->password().set_text({});
    form_->say("Signing out…");
    set_wait(Wait::answer);
    co_await host_.connection().sign_out();  // the device is signed out whatever the answer is
    if (!window.holds()) co_return;
    auth_token_ = host_.connection().begin_auth_flow();
    set_wait(Wait::none);
    form_->say(policy_.email_sign_in ? "Sign in with another account." : policy_.platform_notice);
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
    if (busy()) return;
    form_->put_keyboard_away();
    if (registration_) return tasks_.start(send_code());
    if (!is_email_address(form_->email().text())) {
        form_->lead_to(form_->email());
        return form_->say("Enter a valid email address.");
    }
    tasks_.start(keeps_guest_ ? send_code() : sign_in_by_email());
}

Task<> SignInDialog::sign_in_by_email() {
    const engine::Guard window(ui_revision_);
    const bool has_account = !form_->password().text().empty();  // a new address needs none yet
    if (has_account && !co_await host_.may_lose_guest()) co_return;
    if (!window.holds()) co_return;
    const Attempt attempt = begin_attempt();
    std::string password(form_->password().text());
    form_->password().set_text({});
    form_->say("Checking your sign-in…");
    set_wait(Wait::answer);
    co_await enter_by_email(std::move(password), attempt);
}

// Without a session there is nobody to sign in, and the last one may have ended. A registration ends it, for one, also
// where its answer is lost or was given up. That a guest takes the place of a player (401) is no matter here.
Task<> SignInDialog::enter_by_email(std::string password, Attempt attempt) {
    WorldConnection& connection = host_.connection();
    Json body = Json::object();
    body["email"] = std::string(form_->email().text());
    body["password"] = std::move(password);
    ApiResult reply = co_await connection.api("/api/session");
    if (reply || reply.status == 401)
        reply = co_await connection.api("/api/email/entry", std::move(body), "POST", attempt.token);
    if (!current(attempt)) co_return;
    set_wait(Wait::none);
    if (!reply) co_return form_->say(reply.error);
    const std::string stage = engine::text_or(reply.data, "stage");
    if (stage == "signed_in") co_return enter_game();
    if (stage != "verify_email" || !accept_registration(reply.data)) form_->say("Invalid sign-in response.");
}

Task<> SignInDialog::sign_in_by_wallet() {
    WorldConnection& connection = host_.connection();
    const Attempt attempt = begin_attempt();
    form_->password().set_text({});
    form_->say("Restoring current sign-in…");
    set_wait(Wait::answer);
    auto cookie = co_await connection.prepare_auth_cookie(attempt.token);
    if (!current(attempt)) co_return;
    if (!cookie) co_return give_up(cookie.error());
    WalletSignIn::Outcome outcome = co_await wallet_->login(*std::move(cookie));
    if (!current(attempt)) co_return;
    if (!outcome.ok) co_return give_up(wallet_->description());
    const auto accepted = co_await connection.accept_wallet_headers(std::move(outcome.headers), attempt.token);
    if (!current(attempt)) co_return;
    if (!accepted) co_return give_up(accepted.error());
    set_wait(Wait::none);
    enter_game();
}

void SignInDialog::give_up(std::string_view why) {
    set_wait(Wait::none);
    form_->say(why);
}

// Registration: a new address is sent a code, and the reply's nonce stands for it.

bool SignInDialog::accept_registration(const Json& reply) {
    const std::string nonce = engine::text_or(reply, "nonce");
    if (nonce.size() != nonce_length) return false;
    registration_ = nonce;
    clear_secrets();
    set_wait(Wait::none);
    form_->say("Check your email. Enter the code and choose a password.");
    form_->lead_to(form_->code());
    return true;
}

Task<> SignInDialog::send_code() {
    const Attempt attempt = begin_attempt();
    if (registration_) registration_->clear();
    clear_secrets();
    form_->say(registration_ ? "Sending a new verification code…" : "Sending a verification code…");
    set_wait(Wait::answer);
    Json body = Json::object();
    body["email"] = std::string(form_->email().text());
    const ApiResult reply =
        co_await host_.connection().api("/api/register/email/start", std::move(body), "POST", attempt.token);
    if (!current(attempt)) co_return;
    set_wait(Wait::none);
    if (!reply)
        form_->say(reply.error);
    else if (!accept_registration(reply.data))
        form_->say("Invalid verification response.");
}

void SignInDialog::finish_pressed() {
    if (busy() || !awaits_code()) return;
    form_->put_keyboard_away();
    const bool has_code = policy_.is_code(form_->code().text());
    if (!has_code || !policy_.is_new_password(form_->password().text())) {
        if (has_code) form_->lead_to(form_->password());
        return form_->say("Enter the eight-digit code and a password of 12–128 characters.");
    }
    tasks_.start(finish_registration());
}

Task<> SignInDialog::finish_registration() {
    const Attempt attempt = begin_attempt();
    Json body = Json::object();
    body["nonce"] = *registration_;
    body["code"] = std::string(form_->code().text());
    body["password"] = std::string(form_->password().text());
    form_->code().set_text({});
    form_->say("Verifying your email…");
    set_wait(Wait::answer);
    const ApiResult reply =
        co_await host_.connection().api("/api/register/email/finish", std::move(body), "POST", attempt.token);
    if (!current(attempt)) co_return;
    if (reply.status == 401)  // it had worked before, and only the answer was lost
        co_return co_await enter_by_email(std::string(form_->password().text()), attempt);
    set_wait(Wait::none);
    if (!reply) {  // the code can be typed again
        form_->lead_to(form_->code());
        co_return form_->say(reply.error);
    }
    enter_game();
}

void SignInDialog::leave_registration() {  // also while a request is out
    host_.connection().cancel_auth_flow(auth_token_);
    auth_token_ = host_.connection().begin_auth_flow();
    keeps_guest_ = keeps_guest_ && registration_;  // step by step
    registration_.reset();
    clear_secrets();
    set_wait(Wait::none);
    form_->say(resting_notice());
}

void SignInDialog::clear_secrets() {
    for (engine::LineEdit* field : {&form_->code(), &form_->password()}) field->set_text({});
}

void SignInDialog::enter_game() {
    host_.enter_game();
    close();
}

}  // namespace game
