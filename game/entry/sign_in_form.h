#pragma once
// What one sees of the sign-in: the fields, the ways in, the documents below them, and where all that stands on each
// screen. It lives as long as the window is open, and forgets everything typed with it.
#include "engine/ui/scroll_area.h"
#include "engine/ui/text_field.h"
#include "game/entry/sign_in_policy.h"
#include "game/ui/information_viewer.h"

namespace game {

class SignInForm {
public:
    struct Uses {
        std::function<void()> go_on;         // with the address, and the password if there is one
        std::function<void()> finish, back;  // of the registration
        std::function<void()> wallet;        // null: none here
        std::function<void()> enter, sign_out, dismiss;
    };
    // `corner` as in stay_clear_of().
    SignInForm(engine::Services& services, const Interface& interface, const SignInPolicy& policy,
               const engine::Rect& corner, const Uses& uses);
    ~SignInForm();

    enum class Step : std::uint8_t {
        sign_in,
        keep_guest,    // a guest gives an address alone
        registration,  // a code was sent, and one chooses a password
    };
    enum class Visitor : std::uint8_t { newcomer, guest, account };
    struct State {
        Step step = Step::sign_in;
        Visitor visitor = Visitor::newcomer;
        bool busy = false;      // nothing can be written
        bool may_enter = true;  // also while busy
        bool may_finish = false;
    };
    void show(const State& state);
    void say(std::string_view text);
    void update(double seconds);
    void stay_clear_of(const engine::Rect& corner);  // at the upper left, of the view
    void put_keyboard_away();                        // one on the screen leaves no room for the answer
    void lead_to(engine::LineEdit& field) const;     // but no keyboard comes onto the screen before it is wanted
    void lead_in() const;  // unless somebody writes an address already, Enter leads into the world

    engine::LineEdit& email() const { return *email_; }
    engine::LineEdit& password() const { return *password_; }  // the old or the new one
    engine::LineEdit& code() const { return *code_; }
    const engine::Window* window() const { return window_.get(); }

    double foot() const;  // so much of the lower edge it takes beside the picture now
    // So much of the right one, held sideways, also before it opens.
    static double side(const Interface& interface, const SignInPolicy& policy);

private:
    void build(const Uses& uses);
    void build_fields(const Uses& uses);
    void build_actions(const Uses& uses);
    void build_footer(engine::Column& column, bool has_wallet);
    void lay_out();
    void refresh();  // what is shown and what can be used

    bool typing() const;    // on an on-screen keyboard
    bool sideways() const;  // a phone or tablet is held so
    bool beside_picture() const { return interface_.theme.mobile(); }
    void place();
    void place_panel();
    void place_compactly();
    void give_ground(engine::Insets margins);
    engine::Rect panel_place() const;
    double footer_height(double width) const;
    double entry_room() const;  // at the foot, for the way in
    double most_height(double rest) const;

    engine::Services& services_;
    const Interface& interface_;
    const SignInPolicy& policy_;
    std::optional<InformationViewer> information_;  // none: the documents can't be read
    State state_;
    engine::Rect corner_;
    double tallest_ = 0;  // it may be
    double afloat_ = 0;   // seconds
    bool tells_ = false;  // the notice is new: it has to be seen, once there is room for it

    engine::Owned<engine::Window> window_;
    engine::Control* terminal_ = nullptr;
    engine::Panel* panel_ = nullptr;
    engine::Grid* fields_ = nullptr;
    engine::Control* actions_ = nullptr;  // what doesn't ask to write stands there: the fields, or a box in their place
    engine::Margin *email_room_ = nullptr, *password_room_ = nullptr;  // around the fields
    engine::Control *banner_ = nullptr, *footer_ = nullptr, *email_label_ = nullptr, *password_label_ = nullptr;
    engine::LineEdit *email_ = nullptr, *password_ = nullptr, *code_ = nullptr;
    engine::Button *wallet_ = nullptr, *go_on_ = nullptr, *finish_ = nullptr, *back_ = nullptr, *enter_ = nullptr,
                   *sign_out_ = nullptr, *cross_ = nullptr;
    engine::Label* notice_ = nullptr;
    engine::Connection resized_;
};

}  // namespace game
