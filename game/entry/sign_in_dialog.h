#pragma once
// The way into an account before the world loads. It restores the last session, then offers to sign in or register by
// e-mail, to sign in with a wallet where the device can, to enter as a guest or with the restored account, and to use
// another account.
#include "game/entry/sign_in_form.h"
#include "game/net/wallet_sign_in.h"
#include "game/net/world_connection.h"

namespace game {

class SignInHost {
public:
    virtual ~SignInHost() = default;
    virtual WorldConnection& connection() = 0;
    virtual bool offers_sign_in() const = 0;          // not already on the way into the world
    virtual const std::string& guest() const = 0;     // the name of who has played here as one; empty: nobody
    virtual engine::Task<bool> may_lose_guest() = 0;  // asks the player, if there is one
    virtual void enter_game() = 0;                    // closes the dialog
    virtual void dismiss_login() = 0;                 // closes the dialog
};

class SignInDialog {
public:
    // `wallet` is null where the device has no plugin for it.
    SignInDialog(engine::Services& services, const Interface& interface, SignInPolicy policy, SignInHost& host,
                 WalletPlugin* wallet = nullptr);
    ~SignInDialog() { close(); }

    // `news` is shown in place of the first notice, until the player acts. Who keeps a guest gives an address alone.
    void open(std::string news = {}, bool keeps_guest = false);
    void close();  // and forgets everything typed; a running attempt ends without a trace
    void update(double seconds);
    bool is_open() const { return form_.has_value(); }
    bool on_top() const;                             // nothing lies over it, nor over the picture while it is closed
    void stay_clear_of(const engine::Rect& corner);  // at the upper left, of the view
    // On a touch screen it leaves the picture its faces, and lies at the lower edge or, held sideways, at the right
    // one.
    bool beside_picture() const { return interface_.theme.mobile(); }
    double foot() const { return form_ ? form_->foot() : 0; }  // so much of the lower edge it takes now…
    double side() const {
        return SignInForm::side(interface_, policy_);
    }  // …and of the right one, also before it opens

private:
    enum class Wait : std::uint8_t {
        none,
        session,           // the last one is restored
        session_to_enter,  // and the player wants into the world with it
        answer,            // to what the player asked for
    };
    struct Attempt {
        int token;
        engine::Guard<1> window;
    };

    SignInForm::Uses uses();
    void set_wait(Wait wait);  // the form follows
    bool busy() const { return wait_ != Wait::none; }
    bool awaits_code() const { return registration_ && !registration_->empty(); }

    bool registered() const;
    bool signed_in() const;
    std::string resting_notice() const;

    bool writes() const;  // the player does, or has begun to
    engine::Task<> restore_session();
    engine::Task<bool> ask_for_session();
    Attempt begin_attempt();
    bool current(const Attempt& attempt) const;
    void give_up(std::string_view why);

    void email_pressed();
    void finish_pressed();
    void enter_pressed();
    engine::Task<> sign_in_by_email();
    engine::Task<> enter_by_email(std::string password, Attempt attempt);
    engine::Task<> send_code();
    engine::Task<> finish_registration();
    engine::Task<> sign_in_by_wallet();
    engine::Task<> sign_out();
    bool accept_registration(const engine::Json& reply);
    void leave_registration();
    void clear_secrets();
    void enter_game();

    engine::Services& services_;
    const Interface& interface_;
    const SignInPolicy policy_;
    SignInHost& host_;
    std::optional<WalletSignIn> wallet_;
    engine::Connection wallet_told_;

    std::optional<SignInForm> form_;  // while it is open
    engine::Rect corner_;
    std::string news_;
    bool keeps_guest_ = false;
    std::optional<std::string> registration_;  // what stands for the code that was sent; empty until the next one is
    Wait wait_ = Wait::none;
    int auth_token_ = 0;
    engine::Epoch ui_revision_;  // moves on whenever the dialog opens or closes
    engine::Tasks tasks_;
};

}  // namespace game
