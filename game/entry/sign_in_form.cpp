#include "game/entry/sign_in_form.h"

#include <fmt/format.h>

#include <cstdio>

#include "engine/base/output.h"
#include "engine/ui/ui.h"
#include "game/ui/banner.h"

namespace game {

using engine::Button;
using engine::Label;
using engine::LineEdit;

namespace {

constexpr std::size_t longest_email = 254, longest_password = 256;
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

double compact_width(const Interface& interface, const SignInPolicy& policy, double wish) {
    const DesignTheme& theme = interface.theme;
    const engine::Insets safe = interface.display.safe_area();
    return std::min(theme.points(wish),
                    interface.display.size().x - safe.left - safe.right - 2 * theme.points(policy.compact.gap));
}

}  // namespace

SignInForm::SignInForm(engine::Services& services, const Interface& interface, const SignInPolicy& policy,
                       const engine::Rect& corner, const Uses& uses)
    : services_(services),
      interface_(interface),
      policy_(policy),
      corner_(corner),
      resized_(services.display.changed.connect([this] { lay_out(); })) {
    auto information = Information::load(services.package, services.host.platform());
    if (information)
        information_.emplace(services, interface, std::move(*information));
    else
        fmt::print(stderr, "Public information unavailable: {}\n", information.error());
    tallest_ = std::max(policy.least_frame_height,
                        information_ ? information_->information().frame_height : interface.frame.panel.y);
    build(uses);
    lay_out();
    window_->show();
}

SignInForm::~SignInForm() {
    for (LineEdit* field : {email_, password_, code_}) field->set_text({});
}

void SignInForm::build(const Uses& uses) {
    window_ = services_.ui.add<engine::Window>("Brackenfold");
    window_->fill();
    window_->on_close_request = [this] { say("Choose how to enter Brackenfold."); };
    window_->set_mark("asks_first");  // without it there is no way on
    terminal_ = &window_->add<engine::Control>();
    panel_ = &terminal_->add<engine::Panel>();
    panel_->fill();
    const double gap = interface_.frame.form_gap;
    auto& column = panel_->add<engine::Column>(gap);
    if (policy_.actions_apart) {
        auto& box = column.add<engine::Column>(gap);
        box.expand({0, 1});
        box.set_packing(engine::Align::center);
        actions_ = &box;
    }
    auto& area = column.add<engine::ScrollArea>();
    area.expand({0, 1});
    area.set_dead_zone(policy_.touch_dead_zone);
    area.set_visible(!policy_.actions_apart);
    fields_ = &area.content().add<engine::Grid>(1, engine::Vec2{gap, gap});
    fields_->align(engine::Align::fill, engine::Align::center);
    if (!actions_) actions_ = fields_;
    build_fields(uses);
    build_actions(uses);
    for (const auto& cell : fields_->children()) cell->expand({1, 0});
    if (information_) build_footer(column, uses.wallet != nullptr);

    banner_ = &terminal_->add<Banner>(interface_);
    cross_ = &terminal_->add<Button>("", uses.dismiss);
    set_picture(*cross_, "close");
    cross_->set_accessible_name("Close login terminal");
    cross_->set_tooltip("Close login terminal");
    if (!interface_.theme.mobile()) window_->set_first_focus(*email_);  // no on-screen keyboard before it is wanted
}

void SignInForm::build_fields(const Uses& uses) {
    const engine::Color tint = interface_.theme.palette().green_ink;
    email_label_ = &fields_->add<Label>("Email");
    email_room_ = &fields_->add<engine::Margin>();
    email_ = &email_room_->add<LineEdit>("Email address");
    email_->set_max_length(longest_email);
    email_->set_text_kind(engine::TextKind::email);
    email_->on_submit = [this, go_on = uses.go_on] {
        state_.step == Step::keep_guest ? go_on() : password_->grab_focus();
    };
    Glyph::add_to(*email_, "mail", tint, interface_.frame);

    password_label_ = &fields_->add<Label>("Password");
    password_room_ = &fields_->add<engine::Margin>();
    password_ = &password_room_->add<LineEdit>("Password");
    password_->set_masked(true);
    password_->set_text_kind(engine::TextKind::password);
    password_->on_submit = [this, uses] { state_.step == Step::registration ? uses.finish() : uses.go_on(); };
    Glyph::add_to(*password_, "lock", tint, interface_.frame);
}

void SignInForm::build_actions(const Uses& uses) {
    const SignInPolicy::Registration& words = policy_.registration;
    wallet_ = &actions_->add<Button>("Connect Solana wallet", uses.wallet);
    set_purpose(*wallet_, Purpose::next);
    go_on_ = &fields_->add<Button>(words.entry_label, uses.go_on);
    code_ = &fields_->add<LineEdit>("8-digit verification code");
    code_->set_max_length(words.code_digits);
    code_->set_minimum_size({0, words.code_height});
    code_->set_text_kind(engine::TextKind::number);
    code_->on_submit = uses.finish;
    finish_ = &fields_->add<Button>(words.finish_label, uses.finish);
    set_leading(*finish_);
    back_ = &fields_->add<Button>(words.back_label, uses.back);
    set_purpose(*back_, Purpose::previous);

    notice_ = &actions_->add<Label>("Restoring your account…");
    notice_->set_wrap(true);
    notice_->set_text_align(engine::Align::center);
    notice_->set_minimum_size({0, 26});
    // It has its own place at the foot, or the next one in the form.
    engine::Control& place = policy_.slender_terminal ? *actions_ : *terminal_;
    enter_ = policy_.actions_apart ? &place.add<WatchedButton>(policy_.guest_label, uses.enter)
                                   : &place.add<Button>(policy_.guest_label, uses.enter);
    set_purpose(*enter_, Purpose::next);
    sign_out_ = &actions_->add<Button>("Use another account", uses.sign_out);
    set_picture(*sign_out_, "character");
}

// Quiet words below a thin line: they lead to the public documents.
void SignInForm::build_footer(engine::Column& column, bool has_wallet) {
    const Information& information = information_->information();
    const engine::Color line = interface_.theme.palette().green_ink;
    auto& section = column.add<engine::Column>(information.footer_gap);
    section.add<engine::Separator>().restyle().fill =
        std::make_shared<engine::FlatStyle>(line.faded(float(information.separator_alpha)));
    if (has_wallet) add_words(section, information.wallet_notice, Tone::quiet);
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

// What is shown, and what can be used.

void SignInForm::show(const State& state) {
    state_ = state;
    refresh();
}

void SignInForm::say(std::string_view text) {
    notice_->set_text(std::string(text));
    tells_ = true;
    place();  // it may take two lines
}

void SignInForm::update(double seconds) {
    if (typing()) return;
    if (std::exchange(tells_, false)) {
        services_.ui.settle();
        notice_->reveal({0, 0, notice_->size().x, notice_->size().y});
    }
    if (!policy_.floating_terminal || beside_picture()) return;
    afloat_ = std::fmod(afloat_ + std::min(seconds, 0.2), 6);
    terminal_->place(panel_place().moved({0, std::round(6 * std::sin(afloat_ / 3 * engine::pi))}));
}

void SignInForm::stay_clear_of(const engine::Rect& corner) {
    if (std::exchange(corner_, corner) != corner) place();
}

void SignInForm::put_keyboard_away() {
    if (typing()) services_.ui.set_focus(nullptr);
}

void SignInForm::lead_to(LineEdit& field) const {
    if (!interface_.theme.mobile()) field.grab_focus();
}

void SignInForm::lead_in() const {
    if (!interface_.theme.mobile() && email_->text().empty()) enter_->grab_focus();
}

void SignInForm::lay_out() {
    fields_->set_columns(sideways() && typing() ? 2 : 1);
    banner_->set_visible(!typing() && !beside_picture());
    if (footer_)
        footer_->each([&](engine::Control& control) {
            if (control.kind() != engine::Kind::button) return;
            control.restyle().font_size =
                interface_.theme.mobile() ? interface_.theme.body_font() : information_->information().footer_font_size;
        });
    refresh();
}

void SignInForm::refresh() {
    const bool email = policy_.email_sign_in, writes = typing(), registering = state_.step == Step::registration,
               keeping = state_.step == Step::keep_guest, known = state_.visitor == Visitor::account;
    const auto show = [](bool shown, std::initializer_list<engine::Control*> controls) {
        for (engine::Control* control : controls) control->set_visible(shown);
    };
    const bool labels = email && !writes && !beside_picture();
    show(labels, {email_label_});
    show(labels && !keeping, {password_label_});
    show(email && !(writes && registering), {email_room_, go_on_});
    show(email && !keeping, {password_room_});
    show(wallet_->on_press && (email || policy_.wallet_sign_in) && !registering && !keeping && !writes, {wallet_});
    show(registering, {code_, finish_});
    show((registering || keeping) && !writes, {back_});
    show(!writes, {notice_});
    show(known && !registering && !writes, {sign_out_});
    show((policy_.guest_entry || known) && !(registering && beside_picture()), {enter_});
    if (footer_) footer_->set_visible(!registering && !writes);  // its room is needed

    const SignInPolicy::Registration& words = policy_.registration;
    go_on_->set_text(registering ? words.resend_label : keeping ? words.keep_label : words.entry_label);
    set_leading(set_purpose(*go_on_, keeping ? Purpose::plain : Purpose::next), keeping);
    set_leading(*enter_, !keeping && !registering);
    enter_->set_text(known                                 ? policy_.account_label
                     : state_.visitor == Visitor::newcomer ? policy_.guest_label
                                                           : policy_.known_guest_label);
    password_->set_placeholder(registering ? "New password (12–128)" : "Password");
    password_->set_max_length(registering ? words.password_max_chars : longest_password);

    email_->set_read_only(state_.busy || registering);
    for (LineEdit* field : {password_, code_}) field->set_read_only(state_.busy);
    for (Button* button : {go_on_, wallet_}) button->set_enabled(!state_.busy);
    enter_->set_enabled(state_.may_enter);
    finish_->set_enabled(state_.may_finish);
    place();
}

// Where it stands.

bool SignInForm::typing() const { return policy_.email_sign_in && services_.display.keyboard_height() > 0; }

bool SignInForm::sideways() const {
    const engine::Vec2 view = services_.display.size();
    return interface_.theme.mobile() && view.x > view.y;
}

double SignInForm::foot() const {
    return beside_picture() && !typing() && !sideways() ? services_.display.size().y - terminal_->rect().y : 0;
}

double SignInForm::side(const Interface& interface, const SignInPolicy& policy) {
    const engine::Vec2 view = interface.display.size();
    return interface.theme.mobile() && view.x > view.y
               ? interface.display.safe_area().right + compact_width(interface, policy, width_beside_picture) +
                     2 * interface.theme.points(policy.compact.gap)
               : 0;
}

void SignInForm::place() { typing() || beside_picture() ? place_compactly() : place_panel(); }

double SignInForm::entry_room() const { return interface_.theme.target_height() + 32; }

// In the middle of the view, between the sound buttons' column and the same room on the other side, or below them where
// that is too narrow.
engine::Rect SignInForm::panel_place() const {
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
double SignInForm::footer_height(double width) const {
    return footer_ && footer_->visible() ? footer_->least_height(width) + interface_.frame.form_gap : 0;
}

// A panel in the middle under an overhanging ribbon.
void SignInForm::place_panel() {
    const FrameDefinition& frame = interface_.frame;
    const FrameDefinition::Banner& ribbon = frame.banner;
    const bool slender = policy_.slender_terminal;
    const double target = interface_.theme.target_height(), lift = slender ? slender_lift : ribbon.lift;
    const engine::Rect place = panel_place();
    terminal_->place(place);
    fields_->set_gap({frame.form_gap, frame.form_gap});
    give_ground({frame.padding, slender ? slender_form_top : frame.form_top, frame.padding,
                 slender ? frame.padding : entry_room()});
    for (engine::Margin* room : {email_room_, password_room_}) room->set_margins({});

    banner_->place(engine::Rect{-ribbon.overhang, -lift, place.width + 2 * ribbon.overhang,
                                slender ? slender_ribbon : ribbon.height});
    cross_->place(engine::Rect{place.width - target, 8 - lift, target, target});
    enter_->place(engine::Rect{20, place.height - target - 16, place.width - 40, target});
}

// A compact panel's, with so much of the view below its upper neighbour.
double SignInForm::most_height(double rest) const {
    const auto points = [this](double length) { return interface_.theme.points(length); };
    const SignInPolicy::Compact& sizes = policy_.compact;
    const engine::Display& display = services_.display;
    const double gap = points(sizes.gap);
    if (!typing()) return std::min(points(tallest_), rest - std::max(display.safe_area().bottom, gap) - gap);
    return std::min(points(sizes.height),
                    std::max(points(sizes.least_room), rest - display.keyboard_height()) - 2 * gap);
}

// Above an on-screen keyboard there is room for what is typed and for what sends it. Sideways two stand in a row.
// Without a keyboard the same stands beside the picture.
void SignInForm::place_compactly() {
    const engine::Display& display = services_.display;
    const engine::Insets safe = display.safe_area();
    const engine::Vec2 view = display.size();
    const DesignTheme& theme = interface_.theme;
    const SignInPolicy::Compact& sizes = policy_.compact;
    const double target = theme.target_height(), gap = theme.points(sizes.gap), cross = target + gap,
                 head = theme.points(sizes.top_padding), between = std::round(theme.points(sizes.form_gap)),
                 width =
                     compact_width(interface_, policy_, sideways() && !typing() ? width_beside_picture : sizes.width);
    const bool pairs = sideways() && typing();
    const double side = pairs || !policy_.email_sign_in ? cross : 0, inside = width - 2 * gap - side;
    const bool beside_email = !pairs && email_room_->visible();
    email_room_->set_margins({0, 0, beside_email ? cross : 0, 0});
    password_room_->set_margins({0, 0, pairs || beside_email ? 0 : cross, 0});
    fields_->set_gap({between, between});

    const double form = actions_->least_height(inside), half = std::floor((inside - between) / 2);
    const double documents = footer_height(inside);
    const double foot = enter_->visible() && !pairs && !policy_.slender_terminal ? target + gap : 0;
    const double above = sideways() || typing() ? safe.top : std::max(safe.top, corner_.bottom());
    const double high = std::min(std::ceil(head + form + documents + foot + gap), most_height(view.y - above)),
                 lowest = view.y - std::max(safe.bottom, gap) - high,
                 top = typing()     ? above + gap
                       : sideways() ? std::floor((above + gap + lowest) / 2)
                                    : lowest,
                 left = sideways() && !typing() ? view.x - safe.right - gap - width
                                                : safe.left + (view.x - safe.left - safe.right - width) / 2;
    terminal_->place(engine::Rect{std::floor(left), top, width, high});
    give_ground({gap, head, gap + side, gap + foot});
    cross_->place(engine::Rect{width - cross, head, target, target});
    enter_->place(pairs ? engine::Rect{gap + inside - half, head + form - target, half, target}
                        : engine::Rect{gap, high - gap - target, inside, target});
}

void SignInForm::give_ground(engine::Insets margins) {
    const Palette& colors = interface_.theme.palette();
    const auto ground = interface_.theme.box(colors.paper.faded(interface_.frame.fill_alpha), colors.edge, true);
    ground->margins = margins;
    panel_->restyle().panel = ground;
}

}  // namespace game
