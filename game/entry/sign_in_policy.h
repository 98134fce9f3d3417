#pragma once
// What the sign-in offers and says, from the shipped policies, and the rules for what the player types.
#include "engine/files/files.h"

namespace game {

struct SignInPolicy {
    std::string account_label, guest_label, known_guest_label;  // of the button that enters the world
    std::string busy_feedback, invalid_phase_feedback, entry_feedback;

    // As earlier builds and the welcome screen have it: never quite still; and narrow, with the way in below the
    // notice.
    bool floating_terminal = false, slender_terminal = false;

    bool email_sign_in = false, guest_entry = false;
    bool wallet_sign_in = false;  // where there is no sign-in by e-mail; else wherever the device can
    std::string platform_notice;  // the same
    bool actions_apart = false;   // the ways in take the place of the form, and never scroll
    double least_frame_height = 0;
    double touch_dead_zone = 0;  // see ScrollArea::set_dead_zone

    // The panel on touch screens, in points. Above a keyboard it is no higher than this, or than what is left; but that
    // is taken for `least_room` at least.
    struct Compact {
        double gap = 0, width = 0, height = 0, least_room = 0, top_padding = 0, form_gap = 0;
    } compact;

    struct Registration {
        std::string entry_label, keep_label, resend_label, finish_label, back_label, notice;
        std::size_t code_digits = 0, password_min_chars = 0, password_max_chars = 0;
        double code_height = 0;  // of the field, at least
    } registration;

    // `platform` as the system calls itself: see engine::Host.
    static engine::Result<SignInPolicy> load(const engine::Package& package, const std::string& platform);

    bool is_code(std::string_view text) const;
    bool is_new_password(std::string_view text) const;
};

bool is_email_address(std::string_view text);  // blanks around it don't matter

}  // namespace game
