/*
 * Walks the tree of shown controls and gathers what a player could not see, read or reach.
 * layout_faults() makes one Inspection per call, which first takes the free part of the screen and
 * the size of a finger from the display. faults() chooses the layers that count, inspect() goes
 * through the parts of each, and inspect_one() measures a single control. Whatever can be read or
 * pressed is also kept in `things_`, which inspect() compares pair by pair for overlaps.
 */
#include "tests/play/layout_check.h"

#include <fmt/format.h>

#include "engine/ui/label.h"
#include "engine/ui/list.h"
#include "engine/ui/slider.h"
#include "engine/ui/text_field.h"

namespace test {
namespace {

using engine::Align;
using engine::Control;
using engine::Rect;
using engine::Vec2;

constexpr double rounding = 1;  // logical pixels: places are whole ones
constexpr double endless = 1e6;

// Each side may stand out by one pixel: a right edge at 101 still fits into 100, one at 102 does
// not.
bool within(const Rect& inner, const Rect& outer) {
    return inner.x + rounding >= outer.x && inner.y + rounding >= outer.y &&
           inner.right() <= outer.right() + rounding && inner.bottom() <= outer.bottom() + rounding;
}

// Its own name, or that of what it lies in.
std::string name_of(const Control& control) {
    // Climbs until something has a name, the accessible one before the text. A nameless picture in
    // a button "Save" becomes: a part of "Save".
    for (const Control* at = &control; at; at = at->parent()) {
        const std::string name(at->accessible_name().empty() ? at->text() : at->accessible_name());
        if (!name.empty()) return fmt::format("{}\"{}\"", at == &control ? "" : "a part of ", name.substr(0, 60));
    }
    return "a control";
}

// Good for a single call of faults(), which moves the result out.
class Inspection {
public:
    Inspection(engine::Ui& ui, const engine::Display& display) : ui_(ui) {
        const engine::Screen& screen = display.screen();
        const Vec2 size = display.size();
        const engine::Insets safe = display.safe_area();
        // The larger of the two, not the sum, as the keyboard rises from the same edge: an inset
        // of 34 and a keyboard of 300 cover 300.
        const double below = std::max(safe.bottom, display.keyboard_height());
        free_ = {safe.left, safe.top, size.x - safe.left - safe.right, size.y - safe.top - below};
        writes_ = display.keyboard_height() > 0 && ui.focus();
        // 48 points of a 160th of an inch, turned into physical and then logical pixels. At 480
        // dots per inch and scale 2 that is 48 × 3 / 2 = 72. Coarser screens count as 160.
        if (screen.touch) finger_ = 48 * std::max(1.0, screen.dots_per_inch / 160) / display.scale();
    }

    std::vector<LayoutFault> faults() {
        ui_.settle();
        const auto& layers = ui_.root().children();
        // The last visible modal layer hides all before it, so the inspection starts there: with
        // modal layers 1 and 2 of four, at 2. Without one it starts at 0.
        std::size_t first = 0;
        for (std::size_t i = 0; i < layers.size(); ++i)
            if (layers[i]->visible() && static_cast<const engine::Layer&>(*layers[i]).modal()) first = i;
        // While somebody writes with an on-screen keyboard, only the layer with the focus counts.
        for (std::size_t i = first; i < layers.size(); ++i)
            if (layers[i]->visible() && (!writes_ || ui_.focus()->within(*layers[i]))) inspect(*layers[i]);
        return std::move(faults_);
    }

private:
    struct Thing {  // to be read or pressed
        const Control* control;
        Rect place;
    };

    void inspect(const Control& layer) {
        const Rect whole = layer.global_rect(), screen{0, 0, ui_.view().size.x, ui_.view().size.y};
        const bool window = !within(screen, whole);  // else it is no more than the ground of its parts
        if (window && !within(whole, free_)) complain(layer, "leaves the screen", whole, free_);
        // A window may cover what lies below it, so things gathered earlier are forgotten and not
        // compared with its own.
        if (static_cast<const engine::Layer&>(layer).order() >= engine::Layer::windows) things_.clear();
        const std::size_t before = things_.size();  // all that lies over the world shares one glass
        inspect_parts(layer, window ? whole : free_, screen);
        // `i` begins at this layer's own things and `j` stays below it, so each pair is compared
        // once, within the layer and with the layers before it.
        for (std::size_t i = before; i < things_.size(); ++i)
            for (std::size_t j = 0; j < i; ++j) {
                const Thing &one = things_[j], &other = things_[i];
                const Rect shared = one.place.intersection(other.place);
                // Only an overlap between two layers is excused by a pane; within one layer it
                // remains a fault.
                const bool opened = j < before && (in_pane(*one.control) || in_pane(*other.control));
                // Edges may touch or share up to two pixels. A part lying in its own parent is no
                // fault either; parents are gathered first, so it is enough to ask this of the
                // later one.
                if (shared.width > 2 * rounding && shared.height > 2 * rounding && !opened &&
                    !other.control->within(*one.control))
                    complain(*other.control, "lies over " + name_of(*one.control), other.place, one.place);
            }
    }

    // The player has opened it over all the others.
    static bool in_pane(const Control& control) {
        // Starts at the parent: a control that stops the pointer itself isn't thereby in a pane.
        for (const Control* at = control.parent(); at; at = at->parent())
            if (at->pointer_use() == engine::PointerUse::stop) return true;
        return false;
    }

    // `room`: where the parts may be, if need be after scrolling; `seen`: what isn't cut off.
    void inspect_parts(const Control& parent, const Rect& room, const Rect& seen) {
        const auto* area = dynamic_cast<const engine::ScrollArea*>(&parent);
        // A scroll area's content has other bounds than its window, so it leaves the common path
        // here.
        if (area) return inspect_scrolled(*area, seen);
        for (const auto& part : parent.children()) {
            // Leaves out the parts of a hidden control along with it.
            if (!part->visible() || part->opacity() <= 0) continue;
            inspect_one(*part, room, seen);
            inspect_parts(*part, room, seen);
        }
    }

    void inspect_scrolled(const engine::ScrollArea& area, const Rect& seen) {
        constexpr double least = 40;
        const Control& content = area.content();
        // Complains if the content needs scrolling but the page is lower than 40 pixels or a
        // finger. While somebody writes, the keyboard may squeeze it.
        const Rect page = area.global_rect();
        if (!writes_ && content.size().y > area.size().y + rounding &&
            page.height + rounding < std::max(least, finger_))
            complain(area, "shows next to nothing of what it holds", page, content.global_rect());
        const bool sideways = area.scrolls_sideways();
        // Parts may lie any distance away in a direction that scrolls, but sideways they must keep
        // to the page's left edge and the content's width unless the area scrolls that way. What
        // may be seen shrinks to the page.
        inspect_parts(
            content,
            {sideways ? -endless : page.x, -endless, sideways ? 2 * endless : content.global_rect().width, 2 * endless},
            seen.intersection(page));
    }

    void inspect_one(const Control& control, const Rect& room, const Rect& seen) {
        const auto* label = dynamic_cast<const engine::Label*>(&control);
        const auto* field = dynamic_cast<const engine::TextField*>(&control);
        const bool pressed =
            field || dynamic_cast<const engine::Button*>(&control) || dynamic_cast<const engine::Slider*>(&control);
        Rect place = control.global_rect();
        // Mere ground holds other controls, is empty or fills the view. Without words or a press
        // it needs no check, while a lone picture still has to stay in its window.
        const bool ground =
            !control.children().empty() || place.empty() || within({0, 0, ui_.view().size.x, ui_.view().size.y}, place);
        if (!pressed && control.text().empty() && ground) return;
        if (!within(place, room)) complain(control, "leaves its window", place, room);

        const Vec2 size = control.size();
        double width = control.least_width();
        // The placeholder has to fit as well, even while the field holds other text.
        if (field) {
            const engine::Insets& around = control.look(&engine::Look::normal).margins;
            width = std::max(width, control.lettering().width(field->placeholder()) + around.left + around.right);
        }
        if (const auto* choice = dynamic_cast<const engine::DropDown*>(&control)) {  // what is chosen has to fit
            const engine::Lettering letters = choice->lettering();
            double widest = letters.width(choice->text());
            for (const engine::ListItem& item : choice->items()) widest = std::max(widest, letters.width(item.text));
            // Lowers the demand by what the widest entry has over the chosen one: 120.6 against 80
            // takes off 40.
            width -= std::floor(widest - letters.width(choice->text()));
        }
        // Asked for the width it really has, since words that wrap need more height when narrow.
        const double height = control.least_height(size.x);
        if (size.x + rounding < width || size.y + rounding < height)
            complain(control, "has too little room", fmt::format("{:.0f} × {:.0f}", size.x, size.y),
                     fmt::format("{:.0f} × {:.0f}", width, height));
        // Turns pixels back into points for the report: with a finger of 72, a button 60 wide is
        // told as 40. For a mouse `finger_` is 0 and the complaint below can't arise.
        const double points = finger_ / 48;
        if (pressed && std::min(place.width, place.height) + rounding < finger_)
            complain(control, "is too small for a finger",
                     fmt::format("{:.0f} × {:.0f}", place.width / points, place.height / points), "48 points");

        if (!pressed && control.text().empty()) return;
        if (label && label->text_align() != Align::fill) {  // only its words
            // Shrinks the place to the words, so that a label's blank part doesn't count as lying
            // over a neighbour. Words 80 wide in a label of 200 leave 120 free: centred they begin
            // 60 further right, at the end 120, at the start 0.
            const double free = place.width - std::min(place.width, width * control.global_scale());
            place.width -= free;
            place.x += label->text_align() == Align::center ? free / 2 : label->text_align() == Align::end ? free : 0;
        }
        // Cut to what is seen: a thing scrolled out of its page has no area left and overlaps
        // nothing.
        things_.push_back({&control, place.intersection(seen)});
    }

    void complain(const Control& control, std::string problem, const std::string& has, const std::string& needs) {
        faults_.push_back({name_of(control), std::move(problem), has + " of " + needs});
    }
    void complain(const Control& control, std::string problem, const Rect& place, const Rect& other) {
        const auto told = [](const Rect& rect) {
            return fmt::format("{:.0f}, {:.0f} to {:.0f}, {:.0f}", rect.x, rect.y, rect.right(), rect.bottom());
        };
        faults_.push_back({name_of(control), std::move(problem), told(place) + " and " + told(other)});
    }

    engine::Ui& ui_;
    Rect free_;            // what neither notches nor a keyboard cover
    double finger_ = 0;    // logical pixels; 0: a mouse points
    bool writes_ = false;  // with an on-screen keyboard: what else it covers isn't needed then
    std::vector<Thing> things_;
    std::vector<LayoutFault> faults_;
};

}  // namespace

std::vector<LayoutFault> layout_faults(engine::Ui& ui, const engine::Display& display) {
    return Inspection(ui, display).faults();
}

}  // namespace test
