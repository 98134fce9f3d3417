// Every dialog of the game is whole on every screen: nothing leaves its window, no words are cut off, nothing is too
// small for a finger. Whoever makes a new one adds a way to it here; the last check names what has none.
#include <fstream>
#include <regex>

#include "engine/ui/list.h"
#include "engine/ui/text_field.h"
#include "game/ui/sheet.h"
#include "game/ui/state_line.h"
#include "tests/play/layout_check.h"
#include "tests/play/whole_game.h"

namespace {

using engine::Key;
using engine::Screen;

// Points, and how many pixels one of them has.
Screen held(int width, int height, double pixels, engine::Insets covered = {}, double keyboard = 0) {
    // Everything is given in points and handed on in pixels. So `held(390, 844, 3, {0, 47, 0, 34},
    // 336)` becomes 1170 x 2532 pixels at 480 dots per inch, with 141 covered at the top, 102 at
    // the bottom and a keyboard of 1008.
    const auto physical = [&](double points) { return static_cast<int>(points * pixels); };
    return {.width = physical(width),
            .height = physical(height),
            .dots_per_inch = 160 * pixels,
            .touch = true,
            .safe_area = {covered.left * pixels, covered.top * pixels, covered.right * pixels, covered.bottom * pixels},
            .keyboard_height = keyboard * pixels};
}

// Left out by `look` while `leads` is set.
const Screen smallest = held(320, 568, 2);  // nobody leads the game on it

// Plain sizes are windows with a mouse, those from `held` are touch screens. The ones with a
// keyboard height count only where there is something to write in.
const Screen screens[] = {
    smallest,
    {640, 480},
    {800, 720},
    {720, 1280},
    {1280, 720},
    {1366, 641},
    {1440, 900},
    {1536, 864},
    {1600, 900},
    {3440, 1440},
    held(360, 640, 3),
    held(390, 664, 3, {0, 47, 0, 0}),
    held(390, 844, 3, {0, 47, 0, 34}),
    held(667, 331, 2),
    held(844, 340, 3, {47, 0, 47, 21}),
    held(844, 390, 3, {47, 0, 47, 21}),
    held(768, 1024, 2),
    held(1024, 768, 2),
    held(1280, 800, 1.5),
    held(360, 640, 3, {}, 290),  // while one writes
    held(390, 844, 3, {0, 47, 0, 34}, 336),
    held(844, 390, 3, {47, 0, 47, 21}, 209),
    held(1024, 768, 2, {}, 400),
};

constexpr std::int64_t own_account = 2;                // a guest was here before
constexpr char longest_name[] = "Wammowwoodmeadow_W";  // 18 characters
// Has to be word for word what the game says, since `tell_long_news` finds the label by it.
constexpr char short_news[] = "No reachable loot nearby";
constexpr char long_news[] =
    "The world didn't answer in time, so nothing has been changed. Your edits are kept here; please try again.";

// A test brings the game into some state and calls `look`, which lays that state out on one screen
// after another and gathers what is wrong. `look_at_window` does the same for a dialog and also
// notes its title under the source file that makes it. At the end these titles are held against
// what `makers` counts in the sources.
class Dialogs : public test::WholeGame {
protected:
    engine::Services& services() { return running->application.services(); }

    // All that is shown now, on each screen.
    void look(const std::string& name) {
        player().frame();
        // Keyed by control and problem, so that a fault found on ten screens is reported once,
        // with ten places below it.
        std::map<std::string, std::string> faults;  // and where
        for (const Screen& screen : screens) {
            // `hold` is what puts the screen in place, so it has to run before anything is
            // measured.
            if ((leads && screen == smallest) || !hold(screen)) continue;
            const auto note = [&](const std::string& of) {
                for (const test::LayoutFault& fault : test::layout_faults(services().ui, services().display))
                    faults[of + fault.control + " " + fault.problem] +=
                        fmt::format("\n    {}: {}", name_of(screen), fault.measured);
            };
            note("");
            // Lists are laid out only when open, so each is opened, measured and discarded before
            // the next one.
            for (engine::DropDown* choice : choices()) {
                choice->press();
                note(fmt::format("list of \"{}\": ", choice->accessible_name()));
                choice->menu()->discard();
            }
            if (!takes_pictures()) continue;
            // For measuring, the display alone was told of the screen; a picture needs the program
            // itself to take it on. After that, `hold` sets up the focus and the long news once
            // more.
            player().set_screen(screen);
            hold(screen);
            photograph(name + "-" + name_of(screen));
        }
        for (const auto& [fault, places] : faults) ADD_FAILURE() << name << ": " << fault << places;
        // The test goes on clicking after this, so the focus and the usual screen are put back.
        services().ui.set_focus(nullptr);
        if (takes_pictures()) player().set_screen(usual);
        services().display.set_screen(usual);
    }
    static std::string name_of(const Screen& screen) {
        return fmt::format("{}x{}{}{}", screen.width, screen.height, screen.touch ? "-touch" : "",
                           screen.keyboard_height > 0 ? "-writing" : "");
    }
    // False: nobody can write here, so there is no keyboard.
    bool hold(const Screen& screen) {
        // Without this, the field from the screen before would keep the focus, also where no
        // keyboard is meant to be.
        services().ui.set_focus(nullptr);
        services().display.set_screen(screen);
        tell_long_news();
        if (screen.keyboard_height <= 0) return true;
        engine::TextField* field = nullptr;
        const engine::Window* window = services().ui.top_window();
        // Takes the first visible field. While a window is open, only fields inside it count, as
        // those behind it can't be written in.
        services().ui.root().each([&](engine::Control& control) {
            if (field || !control.shown() || (window && !control.within(*window))) return;
            field = dynamic_cast<engine::TextField*>(&control);
        });
        if (!field) return false;
        field->grab_focus();
        return true;
    }
    // Only lists in the uppermost window; without a window there are none. They are gathered first
    // and opened later by `look`, so no list opens while the controls are being walked through.
    std::vector<engine::DropDown*> choices() {
        std::vector<engine::DropDown*> found;
        const engine::Window* window = services().ui.top_window();
        services().ui.root().each([&](engine::Control& control) {
            auto* choice = dynamic_cast<engine::DropDown*>(&control);
            if (choice && choice->shown() && choice->enabled() && window && choice->within(*window))
                found.push_back(choice);
        });
        return found;
    }
    // Puts the longest message wherever news can stand, so that the layout is measured at its
    // fullest. It runs again for each screen. A label that has been changed no longer matches
    // `short_news` and is left alone, and a state line keeps its state.
    void tell_long_news() {
        services().ui.settle();
        services().ui.root().each([](engine::Control& control) {
            if (!control.shown()) return;
            if (auto* sheet = dynamic_cast<game::Sheet*>(&control); sheet && sheet->line().visible())
                sheet->say(long_news);
            if (auto* label = dynamic_cast<engine::Label*>(&control); label && label->text() == short_news)
                label->set_text(long_news);
            if (auto* line = dynamic_cast<game::StateLine*>(&control)) line->say(line->state(), long_news);
        });
    }
    // One of everything, and the longest name that there can be.
    void give_belongings() {
        // Read from the game's own catalog, so a new kind gets into the bag, and before the
        // checks, without a change here.
        const engine::Json catalog = *data.read_json("ports/synchronization-v1/shared-inventory-v1/catalog-v1.json");
        server->inside([&](const auto& workings) {
            EXPECT_TRUE(workings.store.rename(own_account, longest_name));
            for (const auto& [kind, about] : catalog["kinds"].items())
                EXPECT_TRUE(
                    workings.store.put_item(own_account, {.id = "test-" + kind, .kind = kind, .created_at = 1}));
        });
    }
    // The uppermost window, which that file makes.
    void look_at_window(const std::string& made_in, const std::string& name) {
        const engine::Window* window = services().ui.top_window();
        // This ends only the function, not the test: a missing window is reported and the walk
        // goes on.
        ASSERT_TRUE(window) << name;
        // A set, so a title counts once however often it is looked at. Two windows from one file
        // need different titles to count as two.
        seen[made_in].insert(std::string(window->text()));
        look(name);
    }

    // Taken when the fixture is built, so the program has to be running by then.
    const Screen usual = running->host->screen();
    bool leads = false;                                 // the game, with tools for masters
    std::map<std::string, std::set<std::string>> seen;  // titles by the file that makes the window
};

// How many windows each source file of the game makes.
std::map<std::string, std::size_t> makers() {
    // The paths start at "game", relative to the working directory, and must read exactly like
    // those passed to `look_at_window`, or the last check wouldn't find them.
    std::map<std::string, std::size_t> found;
    // Finds `add<Sheet>` and `add<engine::Window>`, but no type derived from them under a name of
    // its own.
    const std::regex makes(R"(add<(engine::)?(Sheet|Window|Dialog)>)");
    for (const auto& entry : std::filesystem::recursive_directory_iterator("game")) {
        std::ifstream file(entry.path());
        // Counts lines, not matches, and skips those that begin with a comment sign.
        for (std::string line; std::getline(file, line);)
            if (!line.starts_with("//") && std::regex_search(line, makes)) ++found[entry.path().string()];
    }
    return found;
}

// One long walk instead of many tests, because `seen` has to hold every dialog when the last check
// comes. The order matters: the guest takes the first account, which makes the one registered
// afterwards `own_account`.
TEST_F(Dialogs, AreWholeOnEveryScreen) {
    enter_as_guest();
    player().wait_for_line("ENTRY_CHARACTER_READY", 60);
    player().tap(Key::escape);
    player().click("Log out");
    player().wait_for("all the same");
    look_at_window("game/entry/farewell.cpp", "farewell");

    // The others in the party get the longest name too, so that its lists are tried at their
    // widest.
    replace_in_world("local-world/fights.json", [](engine::Json& rules) {
        for (engine::Json& each : rules["demoParty"]["members"]) each["name"] = longest_name;
    });
    play_as_master();
    look("start");

    const std::string entrance = "game/entry/sign_in_form.cpp";
    give_address(player());
    look_at_window(entrance, "sign-in");
    player().click("Support");
    look_at_window("game/ui/information_viewer.cpp", "information");
    player().tap(Key::escape);
    player().click("Password");
    player().tap(Key::enter);
    player().wait_for("Create my account", 30);
    look_at_window(entrance, "registration");
    // While the registration is still open, so that the name and the full bag are there when the
    // character first enters.
    give_belongings();
    player().click("8-digit verification code");
    player().type(mailed_code());
    player().click("New password (12–128)");
    player().type(password);
    player().click("Create my account");
    player().wait_for_line("ENTRY_CHARACTER_READY", 60);

    stand_at({-20003.8f, 0, 14}, own_account);
    player().wait(0.5);
    look("world");
    player().tap(Key::escape);
    // Nothing lies within reach here, so this brings up `short_news`, which `look` then replaces
    // with the long one.
    player().click("Pick up");
    player().wait_for(short_news);
    look("news");
    player().click("Map legend");
    look("legend");
    player().click("Map legend");
    player().tap(Key::enter);
    player().type("Is anybody here who has seen more than three slimes sit in one and the same cherry tree?");
    player().tap(Key::enter);
    player().wait(0.3);
    player().tap(Key::enter);
    look("chat");
    player().tap(Key::escape);

    player().tap(Key::escape);
    look_at_window("game/ui/side_menu.cpp", "menu");
    player().click("GM tools");
    look("menu-gm");

    const auto open = [&](const char* entry, const char* awaited = "") {
        while (services().ui.top_window()) player().tap(Key::escape);
        // Escape closes a window if there is one and otherwise opens the menu. With all windows
        // closed, this one more press leads to the entries.
        player().tap(Key::escape);
        // The entries for masters are folded away, so they are unfolded only if the one wanted
        // isn't there yet.
        if (!services().ui.find(entry)) player().click("GM tools");
        player().click(entry);
        player().wait_for(awaited);
        player().wait(0.2);
    };
    open("Party");
    look_at_window("game/social/party_dialog.cpp", "party-alone");
    // The button cuts long names short: it reads "Invite Wammowwoodmea...", with the first 13
    // characters.
    player().click(fmt::format("Invite {}...", std::string(longest_name).substr(0, 13)));
    player().click("Tank · Provoke");
    player().wait_for("Your role: TANK");
    look("party");
    player().tap(Key::escape);
    look("world-party");

    open("Inventory", "a card for details");
    const std::string bag = "game/items/bag_dialog.cpp", items = "game/masters/item_lookup.cpp",
                      playlists = "game/masters/playlist_editor.cpp", choice = "game/settings/choice_dialog.cpp",
                      skills = "game/skills/skills_panel.cpp";
    look_at_window(bag, "bag");
    player().click("Mana potion");  // with the others came two that can't be parted with
    player().wait_for("Destroy 1");
    look_at_window(bag, "card");
    player().click("Destroy 1");
    look_at_window(bag, "destroy");
    while (services().ui.top_window()) player().tap(Key::escape);
    player().click(services().ui.find("Health potion")->global_rect().center(), 2);
    look_at_window("game/hud/quickbar.cpp", "potions");

    open("Skills");
    look_at_window(skills, "skills");
    player().click("Kick");
    // A spot on the usual screen, which `look` has put back; it would be elsewhere on another
    // size.
    player().click({1050, 670});
    look_at_window(skills, "skill-key");
    open("Controls");
    look_at_window("game/controls/controls_dialog.cpp", "controls");
    open("Sound");
    look_at_window("game/settings/settings_dialog.cpp", "sound");
    open("Graphics");
    look_at_window(choice, "graphics");
    open("Camera");
    look_at_window(choice, "camera");
    open("Radio · Tune in");
    look_at_window("game/radio/radio_dialog.cpp", "radio");

    // From here to where it is set back, the smallest screen is skipped.
    leads = true;
    open("Item Lookup", "Select an item and recipient.");
    look_at_window(items, "items");
    player().click("Grant item");
    look_at_window(items, "grant");
    open("Maps", "1 player");
    look_at_window("game/masters/map_console.cpp", "maps");
    open("Playlists", "Saved playlists loaded");
    look_at_window(playlists, "playlists");
    player().click("+ New");
    player().type("Just that");
    // With a name typed and not saved, Escape doesn't close the editor but brings up a question,
    // which is the dialog wanted here.
    player().tap(Key::escape);
    look_at_window(playlists, "unsaved-playlist");
    player().click("Close anyway");
    open("Equipment lab");
    look_at_window("game/items/equipment_lab.cpp", "lab");
    open("Animations");
    look_at_window("game/masters/animation_browser.cpp", "animations");
    player().click("Return to gameplay");
    player().click("Landscape");
    look_at_window("game/masters/landscape_studio.cpp", "landscape");
    player().click("Map JSON / import / export");
    look_at_window("game/masters/map_text_dialog.cpp", "map-text");
    player().tap(Key::escape);
    player().click("Landscape");
    leads = false;

    // By the button: the key rests for a moment in another place.
    const auto meet = [&](local_world::Point place, const std::string& offer, const std::string& made_in) {
        stand_at(place, own_account);
        player().wait_for(offer);
        player().click(offer);
        // The name for the pictures ends at the first " [" or " ·", whichever comes sooner:
        // "Rudada Sluice · Enter / Party [E]" becomes "Rudada Sluice". Where one of them is
        // missing, the other decides.
        look_at_window(made_in, offer.substr(0, std::min(offer.find(" ["), offer.find(" ·"))));
        player().tap(Key::escape);
    };
    const engine::Json city = *data.read_json("ports/city-playability-v1/city-rules-v1.json");
    // The rules give places within the city, which lies around x = -20012 in the world. Somebody
    // at x 4 and z 10 is met from -20008 and 11.5, a step in front of them.
    for (const engine::Json& person : city["npcs"])
        meet({-20012 + person["x"].get<float>(), 0, person["z"].get<float>() + 1.5f},
             fmt::format("Talk to {} [E]", person["name"].get<std::string>()), "game/city/quest_dialog.cpp");
    meet({-19978, 0, -22}, "Rudada Sluice · Enter / Party [E]", "game/sluice/expedition_dialog.cpp");
    meet({-21006, 0, -22}, "Tamrik Corp · Elevator", "game/tower/elevator_dialog.cpp");

    open("Training", "TRAINING ROOM");
    look("training");
    player().click("Menu");
    look("training-menu");
    player().click("Return to starting area");
    player().wait_for_line("ENTRY_CHARACTER_READY", 60);
    open("Racing", "Join online race");
    look_at_window("game/racing/racing_scene.cpp", "race-lobby");

    // A file that was never looked at gets an empty set here and fails with 0 titles. More titles
    // than makers are fine, since one line of code can make windows with different titles.
    for (const auto& [file, count] : makers())
        EXPECT_GE(seen[file].size(), count) << file << " makes a dialog that isn't looked at here";
}

}  // namespace
