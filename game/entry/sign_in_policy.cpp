#include "game/entry/sign_in_policy.h"

#include "engine/base/utf8.h"

namespace game {

using engine::Error;
using engine::JsonReader;

namespace {

constexpr std::string_view blanks = " \t\n\r\f\v";
constexpr std::size_t longest_address = 254;

std::size_t characters(std::string_view text) {
    std::size_t count = 0;
    for (std::size_t at = 0; at < text.size(); ++count) engine::next_character(text, at);
    return count;
}

}  // namespace

engine::Result<SignInPolicy> SignInPolicy::load(const engine::Package& package, const std::string& platform) {
    SignInPolicy policy;
    const bool android = platform == "Android";
    const auto read = [&package](const char* file, auto take) { return engine::read_document(package, file, take); };
    const engine::Result<void> results[] = {
        read("ports/startup-login-v1/entry-policy-v30.json",
             [&](const JsonReader& json) {
                 policy.account_label = json["accountLabel"].text();
                 policy.guest_label = json["guestLabel"].text();
                 policy.known_guest_label = json["knownGuestLabel"].text();
             }),
        read("ports/startup-login-v1/native-entry-policy-v3.json",
             [&](const JsonReader& json) {
                 policy.busy_feedback = json["busyFeedback"].text();
                 policy.invalid_phase_feedback = json["invalidPhaseFeedback"].text();
                 policy.entry_feedback = json["entryFeedback"].text();
                 policy.touch_dead_zone = json["touchScrollDeadzoneLogicalPixels"].number();
                 policy.actions_apart = android && json["nativeActionsOutsideScroll"].boolean();
                 if (android) policy.least_frame_height = json["minimumAndroidFrameHeight"].number();
             }),
        read("ports/platform-auth-v1/policy-v2.json",
             [&](const JsonReader& json) {
                 const JsonReader all = json["platforms"], own = all[all.has(platform) ? platform : "default"];
                 policy.email_sign_in = own["emailSignIn"].boolean();
                 policy.wallet_sign_in = own["walletSignIn"].boolean();
                 policy.guest_entry = own["guestEntry"].boolean();
                 policy.platform_notice = own["notice"].text();
             }),
        read("ports/keyboard-form-v1/policy-v1.json",
             [&](const JsonReader& json) {
                 policy.compact = {.gap = json["safeGap"].number(),
                                   .width = json["maxPanelWidth"].number(),
                                   .height = json["maxPanelHeight"].number(),
                                   .least_room = json["minimumAvailableHeight"].number(),
                                   .top_padding = json["topPadding"].number(),
                                   .form_gap = json["formGap"].number()};
             }),
        read("ports/email-registration-v1/policy-v2.json",
             [&](const JsonReader& json) {
                 policy.registration = {
                     .entry_label = json["entryLabel"].text(),
                     .keep_label = json["keepLabel"].text(),
                     .resend_label = json["resendLabel"].text(),
                     .finish_label = json["finishLabel"].text(),
                     .back_label = json["backLabel"].text(),
                     .notice = json["notice"].text(),
                     .code_digits = std::size_t(json["codeDigits"].integer()),
                     .password_min_chars = std::size_t(json["passwordMinChars"].integer()),
                     .password_max_chars = std::size_t(json["passwordMaxChars"].integer()),
                     .code_height = json["fieldHeight"].number(),
                 };
             }),
    };
    for (const auto& result : results)
        if (!result) return Error{result.error()};
    policy.email_sign_in = policy.email_sign_in && !policy.actions_apart;  // they take its place
    return policy;
}

bool SignInPolicy::is_code(std::string_view text) const {
    return text.size() == registration.code_digits && text.find_first_not_of("0123456789") == text.npos;
}

bool SignInPolicy::is_new_password(std::string_view text) const {
    const std::size_t length = characters(text);
    return length >= registration.password_min_chars && length <= registration.password_max_chars;
}

// Something, one "@", and something with a dot that has a neighbour on either side.
bool is_email_address(std::string_view text) {
    if (characters(text) > longest_address) return false;
    const auto first = text.find_first_not_of(blanks);
    if (first == text.npos) return false;
    text = text.substr(first, text.find_last_not_of(blanks) - first + 1);
    const auto at = text.find('@');
    if (at == text.npos || at == 0 || text.find('@', at + 1) != text.npos || text.find_first_of(blanks) != text.npos)
        return false;
    const std::string_view domain = text.substr(at + 1);
    return domain.size() > 2 && domain.substr(1, domain.size() - 2).find('.') != domain.npos;
}

}  // namespace game
