#include "game/ui/interface.h"

#include <fmt/format.h>

#include "engine/ui/ui.h"
#include "game/ui/labels.h"
#include "game/ui/purpose.h"

namespace game {

using engine::Button;
using engine::Color;
using engine::Control;
using engine::Error;
using engine::Kind;
using engine::Look;
using engine::Window;

namespace {

// Rows of lists and what drops down are buttons too, but only to the toolkit.
bool is_button(const Control& control) {
    return control.kind() == Kind::button || control.kind() == Kind::dialog_button || control.kind() == Kind::toggle;
}

bool is_primary(const Control& control) { return !control.mark("leads").empty(); }
bool is_dangerous(const Control& control) { return purpose_of(control) == Purpose::destroy; }
bool is_cross(const Control& control) { return control.mark("picture") == "close" && control.text().empty(); }

}  // namespace

engine::Result<std::unique_ptr<Interface>> Interface::open(engine::Services& services) {
    auto theme = DesignTheme::load(services.package, services.display, services.host);
    if (!theme) return Error{theme.error()};
    auto of_masters = theme->for_masters(services.package);
    if (!of_masters) return Error{of_masters.error()};
    auto icons = Icons::load(services.package);
    if (!icons) return Error{icons.error()};
    auto frame = FrameDefinition::load(services.package);
    if (!frame) return Error{frame.error()};
    return std::unique_ptr<Interface>(
        new Interface(services, std::move(*theme), std::move(*of_masters), std::move(*icons), std::move(*frame)));
}

Interface::Interface(const engine::Services& services, DesignTheme look, DesignTheme of_masters, Icons pictures,
                     FrameDefinition definition)
    : theme(std::move(look)),
      master_theme(std::move(of_masters)),
      icons(std::move(pictures)),
      frame(std::move(definition)),
      display(services.display),
      ui_(services.ui),
      fitting_(services.display.changed.connect([this] {
          fit_device();
          resized.emit();
      })),
      dismissing_(services.ui.pressed_outside.connect(dismiss)) {
    fit_device();
    tasks_.start(theme.fonts().add_letters(services.package, services.scheduler));
}

Interface::~Interface() { ui_.set_dresser({}); }

void Interface::fit_device() {
    if (theme.target_height() == target_height_ && theme.body_font() == body_font_ && display.scale() == scale_) return;
    target_height_ = theme.target_height();
    body_font_ = theme.body_font();
    scale_ = display.scale();
    ui_.root().set_theme(theme.create());
    master_look_ = master_theme.create();
    ui_.set_dresser([this](Control& control) { dress(control); });
}

void Interface::set_for_masters(Control& control, bool for_masters) const {
    control.set_theme(for_masters ? master_look_ : nullptr);
}

const DesignTheme& Interface::theme_of(const Control& control) const {
    return control.theme_in_force() == master_look_ ? master_theme : theme;
}

void Interface::dress(Control& control) {
    if (&control == &ui_.root()) return;
    if (auto* button = dynamic_cast<Button*>(&control)) give_icon(*button);
    give_look(control);
}

// Its owner is asked, but whatever the answer: the player is rid of it. Only where work would be lost ("asks_first"),
// the owner has the last word.
void Interface::dismiss(Window& window) {
    const engine::Handle<Window> asked(window);
    window.request_close();
    if (asked && asked->visible() && asked->mark("asks_first").empty()) asked->hide();
}

std::optional<engine::Icon> Interface::icon(std::string_view role) const {
    return theme.mobile() ? icons.texture(role, 24, theme.points(1), display.scale())
                          : icons.texture(role, 16, std::min(2.0, theme.pixel()), display.scale());
}

void Interface::give_icon(Button& button) {
    const std::string_view role = button.mark("picture");
    auto fitting = icon(role);
    if (!fitting) return;                                        // none, or its maker's
    if (const double scale = button.global_scale(); scale != 1)  // over the world, whose glass has pixels of its own
        fitting->size = theme.mobile() ? fitting->size / std::max(0.1, scale) : fitting->source.size() * 2;
    const std::optional<engine::Icon>& now = button.icon();
    if (!now || now->size != fitting->size || now->source != fitting->source) button.set_icon(fitting);
    if (button.accessible_name().empty()) button.set_accessible_name(in_words(role));
    if (is_cross(button) && button.tooltip().empty()) button.set_tooltip("Close (Esc)");
}

void Interface::give_look(Control& control) {
    if (control.theme() != master_look_) control.set_theme(nullptr);  // the one theme for all others
    give_size(control);
    give_frames(control);
    give_letters(control);
}

// The theme knows how high a finger's target is. Only what is drawn larger or smaller needs a height of its own.
void Interface::give_size(Control& control) {
    const double scale = std::max(0.1, control.global_scale()), target = theme.target_height() / scale;
    if (is_cross(control)) control.set_minimum_size({target, target});
    const bool fitted = !control.mark("fitted_height").empty();
    if (scale == 1 ? !fitted : control.look(&Look::least_height) <= 0) return;
    const std::optional<double> height = scale == 1 ? std::nullopt : std::optional(target);
    if (control.own_look() && control.own_look()->least_height == height) return;
    control.set_mark("fitted_height", height ? "yes" : "");
    engine::Look& own = control.restyle();
    own.least_height = height;
    if (is_button(control) && own.least_width != 0) own.least_width = theme.mobile() ? height : std::nullopt;
}

// Whatever frames a control was given, their colours are ours. Buttons that matter stand out.
void Interface::give_frames(Control& control) {
    const std::string_view role = control.mark("ui_role");  // "gm": for game masters; "live": changes the world at once
    const bool primary = is_primary(control), warns = is_dangerous(control), live = role == "live",
               closes = is_cross(control);
    const DesignTheme& worn = role == "gm" ? master_theme : theme_of(control);
    const Palette& colors = worn.palette();
    struct State {
        engine::StyleRef Look::*style;
        Color fill;
        bool of_buttons;
    };
    const bool field = control.kind() == Kind::line_edit || control.kind() == Kind::text_edit;
    const State states[] = {{&Look::normal,
                             primary ? colors.action
                             : field ? colors.edge
                                     : colors.raised,
                             true},
                            {&Look::hover,
                             primary ? colors.green_ink
                             : field ? colors.edge
                                     : colors.hover,
                             true},
                            {&Look::pressed, colors.pressed, true},
                            {&Look::disabled, colors.disabled, false},
                            {&Look::focus, {0, 0, 0, 0}, false},
                            {&Look::panel, colors.paper, false}};
    for (const State& state : states) {
        const Look* own = control.own_look();
        const engine::StyleRef old = own ? own->*state.style : nullptr;
        const bool special = is_button(control) && state.of_buttons && (primary || warns || closes || !role.empty());
        if (dynamic_cast<const engine::EmptyStyle*>(old.get()) || (!old && !special)) continue;

        const bool focus = state.style == &Look::focus;
        const Color edge = focus || warns ? colors.pink_ink : colors.edge;
        const Color inner = live                 ? colors.news
                            : primary            ? colors.green_ink
                            : is_button(control) ? colors.rim
                                                 : colors.inner;
        const auto* known = dynamic_cast<const PixelFrame*>(old.get());
        if (known && known->fill == state.fill && known->stroke == edge && known->inner == inner) continue;
        const auto fresh = worn.box(state.fill, edge, state.style == &Look::panel, focus);
        fresh->inner = inner;
        if (old) fresh->margins = old->margins;
        if (closes) fresh->margins = {4, 4, 4, 4};  // room for the X alone
        control.restyle().*state.style = fresh;
    }
}

void Interface::give_letters(Control& control) {
    const Kind kind = control.kind();
    if (!is_button(control) && kind != Kind::label && kind != Kind::line_edit && kind != Kind::text_edit) return;
    if (!control.mark("own_ink").empty()) return give_least_letters(control);
    const Tone tone = is_dangerous(control)               ? Tone::warning
                      : control.mark("ui_role") == "live" ? Tone::news
                                                          : tone_of(control);
    const bool primary = is_primary(control);
    const DesignTheme& worn = theme_of(control);
    const std::optional<Color> ink = primary               ? std::optional(worn.palette().action_ink)
                                     : tone == Tone::plain ? std::nullopt
                                                           : std::optional(worn.color(tone));
    const Look* own = control.own_look();
    if (own ? own->text != ink : ink.has_value()) control.restyle().text = ink;
    const std::optional<Color> lit =
        primary ? std::optional(worn.palette().edge) : std::nullopt;  // its ground is light
    if (own ? own->text_hover != lit : lit.has_value()) {
        control.restyle().text_hover = lit;
        control.restyle().text_focus = primary ? ink : std::nullopt;
    }
    give_least_letters(control);
}

// Words that are too small grow, and get back their own size when the device changes.
void Interface::give_least_letters(Control& control) {
    const Look* own = control.own_look();
    if (!own || !own->font_size) return;
    const std::string now = fmt::format("{}", *own->font_size), raised_to(control.mark("letters_raised_to"));
    const double wish = now == raised_to ? std::atof(control.mark("letters_wished").data()) : *own->font_size,
                 size = std::max(wish, theme.small_font());
    if (size == *own->font_size) return;
    control.set_mark("letters_wished", fmt::format("{}", wish));
    control.set_mark("letters_raised_to", size > wish ? fmt::format("{}", size) : "");
    control.restyle().font_size = size;
}

}  // namespace game
