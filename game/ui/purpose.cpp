/*
 * Keeps what a button is for as marks on the button itself, and has it dressed anew after each
 * change. A purpose is stored by its name and brings the role of its picture along; purpose_of()
 * reads the name back through the same table. Marks are written before dress(), so that dressing
 * finds the new ones.
 */
#include "game/ui/purpose.h"

#include <algorithm>

namespace game {
namespace {

// Names have to differ, as purpose_of() searches by them; pictures may be shared, as back and
// previous do. An empty name means plain.
constexpr struct Meaning {
    Purpose purpose;
    std::string_view name, picture;
} meanings[] = {
    {Purpose::plain, "", ""},
    {Purpose::add, "add", "add"},
    {Purpose::back, "back", "previous"},
    {Purpose::clear, "clear", "close"},
    {Purpose::close, "close", "close"},
    {Purpose::confirm, "confirm", "confirm"},
    {Purpose::destroy, "destroy", "destroy"},
    {Purpose::drop, "drop", "drop"},
    {Purpose::equip, "equip", "equip"},
    {Purpose::leave, "leave", "logout"},
    {Purpose::next, "next", "next"},
    {Purpose::previous, "previous", "previous"},
    {Purpose::refresh, "refresh", "refresh"},
    {Purpose::search, "search", "search"},
    {Purpose::unequip, "unequip", "unequip"},
    {Purpose::upload, "upload", "upload"},
    {Purpose::use, "use", "use"},
};

}  // namespace

engine::Button& set_purpose(engine::Button& button, Purpose purpose) {
    // The result of the search is used unchecked, so each value of Purpose needs a row here.
    const Meaning& meaning = *std::ranges::find(meanings, purpose, &Meaning::purpose);
    button.set_mark("purpose", std::string(meaning.name));
    return set_picture(button, std::string(meaning.picture));
}

Purpose purpose_of(const engine::Control& control) {
    return std::ranges::find(meanings, control.mark("purpose"), &Meaning::name)->purpose;
}

engine::Button& set_picture(engine::Button& button, std::string role) {
    // Asked before the mark is overwritten: only an icon that came with a role is taken away. One
    // that was set directly stays when the button becomes plain.
    if (role.empty() && !button.mark("picture").empty()) button.set_icon({});
    button.set_mark("picture", std::move(role));
    button.dress();
    return button;
}

engine::Button& set_leading(engine::Button& button, bool leads) {
    button.set_mark("leads", leads ? "yes" : "");
    button.dress();
    return button;
}

}  // namespace game
