#pragma once
// The way into an account before the world loads. It restores the last session, then offers to sign in or register by
// e-mail, to sign in with a wallet where the device can, to enter as a guest or with the restored account, and to use
// another account.
#include "engine/ui/scroll_area.h"
#include "engine/ui/text_field.h"
#include "game/entry/sign_in_policy.h"
#include "game/net/wallet_sign_in.h"
#include "game/net/world_connection.h"
#include "game/ui/information_viewer.h"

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
    bool is_open() const { return bool(window_); }
    bool on_top() const;                             // nothing lies over it, nor over the picture while it is closed
    void stay_clear_of(const engine::Rect& corner);  // at the upper left, of the view
    // On a touch screen it leaves the picture its faces, and lies at the lower edge or, held sideways, at the right
    // one.
    bool beside_picture() const;
    double foot() const;  // so much of the lower edge it takes now, and so much…
    double side() const;  // …of the right one, also before it opens

private:
    struct Attempt {
        int token;
        engine::Guard<1> window;
    };

    void build();
    void build_form();
    void add_entry_button();
    void build_footer(engine::Column& column);
    void lay_out();
    engine::Rect panel_place() const;
    double footer_height(double width) const;
    double entry_room() const;  // at the foot, for the way in
    double compact_width(double wish) const;
    double most_height(double rest) const;
    void place();
    void place_panel();
    void place_compactly();
    void give_ground(engine::Insets margins);
    void refresh();  // what is shown and what can be used
    void say(std::string_view text);
    void put_keyboard_away();
    void set_busy(bool busy);

    bool registered() const;
    bool signed_in() const;
    std::string resting_notice() const;

    engine::Task<> restore_session();
    Attempt begin_attempt();
    bool current(const Attempt& attempt) const;
    void give_up(std::string_view why);

    void email_pressed();
    void finish_pressed();
    void enter_pressed();
    engine::Task<> sign_in_by_email();
    engine::Task<ApiResult> enter_by_email(engine::Json body, int token);
    engine::Task<> send_code();
    engine::Task<> finish_registration();
    engine::Task<> sign_in_by_wallet();
    engine::Task<> sign_out();
    bool accept_registration(const engine::Json& reply);
    void leave_registration();
    void enter_game();

    engine::Services& services_;
    const Interface& interface_;
    const SignInPolicy policy_;
    SignInHost& host_;
    std::optional<InformationViewer> information_;  // none: the documents can't be read
    std::optional<WalletSignIn> wallet_;
    engine::Connection wallet_told_;

    engine::Owned<engine::Window> window_;
    engine::Control* terminal_ = nullptr;
    engine::Panel* panel_ = nullptr;
    engine::Grid* form_ = nullptr;
    engine::Control* actions_ = nullptr;  // what doesn't ask to write stands there: the form, or a box in its place
    engine::Margin *email_room_ = nullptr, *password_room_ = nullptr;  // around the fields
    engine::Control *banner_ = nullptr, *footer_ = nullptr, *email_label_ = nullptr, *password_label_ = nullptr;
    engine::LineEdit *email_ = nullptr, *password_ = nullptr, *code_ = nullptr;
    engine::Button *wallet_button_ = nullptr, *email_button_ = nullptr, *finish_ = nullptr, *back_ = nullptr,
                   *enter_ = nullptr, *sign_out_ = nullptr, *close_button_ = nullptr;
    engine::Label* notice_ = nullptr;

    std::string news_, registration_nonce_;
    bool restoring_ = false, wants_to_enter_ = false;  // once the session is restored
    bool busy_ = false, keeps_guest_ = false, registration_mode_ = false, typing_ = false, sideways_ = false;
    bool tells_ = false;  // the notice is new: it has to be seen, once there is room for it
    int auth_token_ = 0;
    double tallest_ = 0;  // it may be
    engine::Rect corner_;
    double afloat_ = 0;          // seconds
    engine::Epoch ui_revision_;  // moves on whenever the dialog opens or closes
    engine::Connection resized_;
    engine::Tasks tasks_;
};

}  // namespace game
