#pragma once
// What the sign-in offers and says, from the shipped policies, and the rules for what the player types.
#include "engine/files/files.h"

namespace game {

struct SignInPolicy {
    std::string account_label, guest_label, known_guest_label;  // of the button that enters the world
    std::string busy_feedback, invalid_phase_feedback, entry_feedback;

    bool floating_terminal = false;  // as in earlier builds: narrower, and never quite still
    bool email_sign_in = false, guest_entry = false;
    std::string platform_notice;  // where there is no sign-in by e-mail

    struct Registration {
        std::string entry_label, keep_label, resend_label, finish_label, back_label, notice;
        std::size_t code_digits = 0, password_min_chars = 0, password_max_chars = 0;
    } registration;

    static engine::Result<SignInPolicy> load(const engine::Package& package);

    bool is_code(std::string_view text) const;
    bool is_new_password(std::string_view text) const;
};

bool is_email_address(std::string_view text);  // blanks around it don't matter

}  // namespace game
