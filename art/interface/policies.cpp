// Documents that hold digests of others, or must agree with others, are made from the ones written by hand.
#include <algorithm>

#include "art/core/numbers.h"
#include "art/interface/interface.h"
#include "art/interface/pixel_font.h"
#include "art/interface/rules.h"

namespace art {
namespace {

using Reader = engine::JsonReader;

// The start screen, the welcome screen and the way into the world go by one policy.
constexpr const char* startup_file = "ports/atlas-residency-v1/startup-policy-v1.json";
// Each run of bake_entry writes these two anew from startup_file, so changes belong in that file
// and not in the copies.
constexpr const char* startup_copies[] = {"ports/startup-login-v1/policy-v85.json",
                                          "ports/slice-of-life-art-v1/policy-v3.json"};
constexpr const char* route_file = "ports/atlas-residency-v1/routes-v1.json";

// Zero seconds are allowed for the intro and the transition, but the largest frame step must be
// above zero and the frame cap at least 30.
void check_startup(const Reader& file) {
    for (const char* name : {"introSeconds", "transitionSeconds"})
        if (file[name].number() < 0) file[name].refuse("is negative");
    if (file["maxFrameDeltaSeconds"].number() <= 0) file["maxFrameDeltaSeconds"].refuse("stops the clock");
    if (file["fpsCap"].integer() < 30) file["fpsCap"].refuse("is too slow to play");
}

// Derives the entry policy from the startup policy: gameScene gives a path, the routes are
// searched for the name that leads to it, and that name becomes defaultSceneKey. The startup
// policy also says, in entryPolicy, which file to write.
void bake_entry(Tray& tray) {
    const engine::Json startup = checked(tray, startup_file, check_startup);
    for (const char* copy : startup_copies) tray.write_json(copy, startup);

    const std::string scene = engine::text_or(startup, "gameScene");
    std::string key;
    const engine::Json routes = tray.json(route_file);
    // The loop doesn't stop at a hit, so if two names share the path, the later one wins.
    for (const auto& [name, path] : routes.items())
        if (path == scene) key = name;
    if (key.empty()) tray.fail(scene + " has no route");
    tray.write_json(engine::text_or(startup, "entryPolicy"),
                    {{"routes", tray.pin(route_file)}, {"defaultSceneKey", key}});
}

void check_session(const Reader& file) {
    const Reader recovery = file["recovery"];
    // The limit itself is refused: 34999 ms passes, 35000 doesn't.
    if (recovery["admissionTimeoutMs"].number() >= 35000)
        recovery["admissionTimeoutMs"].refuse("outlasts the patience of the loading screen, 35 s");
    if (!recovery["delaysSeconds"].size()) recovery["delaysSeconds"].refuse("is empty");
    const double jitter = recovery["jitter"].number();
    // Zero passes and 1 doesn't.
    if (jitter < 0 || jitter >= 1) recovery["jitter"].refuse("isn't between 0 and 1");
    if (file["session"]["foregroundPresenceMs"].number() > 300000)
        file["session"]["foregroundPresenceMs"].refuse("lets sessions of busy players end");
}

// Labels that don't wrap would push the sign-in panel off a phone.
void expect_to_fit_phone(const Reader& words, int size) {
    constexpr int form_width = 310;
    // Width is counted in font pixels and then multiplied by the whole zoom. Size 18 gives (18 +
    // 4) / 8 = 2, so a label may be 155 font pixels wide. Size 11 still gives 1 and size 12
    // already 2, which halves the room at once.
    if (pixel_font("text").width(words.text()) * pixel_font_zoom(size) > form_width)
        words.refuse("is too long for a phone");
}

// Texts of the program name these numbers.
void check_registration(const Reader& file) {
    for (auto [name, number] : {std::pair{"codeDigits", 8}, {"passwordMinChars", 12}, {"passwordMaxChars", 128}})
        if (file[name].integer() != number) file[name].refuse("isn't what the texts say");
    for (const char* name : {"notice", "entryLabel", "keepLabel", "resendLabel", "finishLabel", "backLabel"})
        expect_to_fit_phone(file[name], 18);
}

// The check of actions goes one way: each must be an animation of the protocol, but an animation
// without an action is no error.
void check_traffic(const Reader& file, const engine::Json& protocol) {
    if (file["movement"]["minIntervalMs"].number() > 50)
        file["movement"]["minIntervalMs"].refuse("drops every second step");
    const engine::Json& clips = protocol["animations"];
    for (const Reader& action : file["actions"].members())
        if (std::find(clips.begin(), clips.end(), action.key()) == clips.end())
            action.refuse("is no animation of the wire");
}

// The horizon must stay on the screen, however close the player wants to be.
void check_zoom(const Reader& file, const engine::Json& view, const engine::Json& room) {
    const double slope = sine(view["pitchDegrees"]) / cosine(view["pitchDegrees"]);
    // In pixels at zoom 1. With 20 pixels per metre, 5 metres and 45 degrees this is about 200,
    // and a maximum zoom of 1.5 makes it 300. It grows with the zoom, so testing the maximum
    // covers the presets too, which may not exceed it.
    const double horizon = 2 * view["pixelsPerMeter"].get<double>() * view["focalMeters"].get<double>() * slope;
    if (horizon * file["maximum"].number() >= room["camera"]["anchorLogicalPixels"][1].get<double>())
        file["maximum"].refuse("pushes the horizon off the screen");
    bool found = false;
    for (const Reader& preset : file["presets"].items()) {
        // Once true it stays true, so the default may be any preset in the list; an empty list
        // leaves it false.
        found |= preset["id"].text() == file["default"].text();
        const double zoom = preset["zoom"].number();
        if (zoom < file["minimum"].number() || zoom > file["maximum"].number())
            preset["zoom"].refuse("is out of range");
    }
    if (!found) file["default"].refuse("is no preset");
}

}  // namespace

// Apart from bake_entry, this only tests: what checked() returns is dropped. The protocol, the
// view and the room are read before the rules that compare against them.
void bake_policies(Tray& tray) {
    bake_entry(tray);
    checked(tray, "ports/seamless-session-v1/policy-v1.json", check_session);
    checked(tray, "ports/email-registration-v1/policy-v2.json", check_registration);
    const engine::Json protocol = tray.json("protocol.json");
    checked(tray, "traffic-v13.json", [&](const Reader& file) { check_traffic(file, protocol); });
    const engine::Json view = tray.json("ports/pixel-landscape-v1/view-v1.json");
    const engine::Json room = tray.json("ports/pixel-landscape-v1/room-policy-v8.json");
    checked(tray, "ports/camera-zoom-v1/definition-v1.json", [&](const Reader& file) { check_zoom(file, view, room); });
}

void bake_information(Tray& tray) {
    engine::Json module = checked(tray, "ports/public-information-v1/information.json", [](const Reader& file) {
        expect_to_fit_phone(file["walletNotice"], static_cast<int>(file["loginFooter"]["noticeSize"].integer()));
    });
    const engine::Json& actions = module["actions"];
    for (const auto& [name, action] : actions.items()) {
        const std::string url = engine::text_or(action, "url");
        if (!url.starts_with("mailto:") && !url.starts_with("https://")) tray.fail("the viewer won't open " + url);
    }
    engine::Json texts = engine::Json::object();
    for (engine::Json& row : module["documents"]) {
        const std::string path = row["path"];
        texts[engine::text_or(row, "id")] = tray.json(path);
        // Fills in or replaces the digest in the row, so it needn't be kept by hand in
        // information.json.
        row["sha256"] = tray.digest(path);
        // A document must repeat the id and label of its row and may name only actions that the
        // module lists.
        checked(tray, path, [&](const Reader& document) {
            for (const char* same : {"id", "label"})
                if (document[same].text() != row[same]) document[same].refuse("differs from the list of documents");
            for (const Reader& action : document["actions"].items())
                if (!actions.contains(action.text())) action.refuse("is unknown");
        });
        // Measures what read() returns, not the parsed document; exactly the maximum still passes.
        if (tray.read(path).size() > module["guards"]["maximumDocumentBytes"]) tray.fail(path + " is too long");
    }
    // Must come after the loop, which puts the digests into the rows of module.
    tray.write_json("ports/public-information-v1/definition-v5.json", module);
    // The page around the game in a browser shows them before there is any game.
    tray.write_json("page/documents.json", {{"build", module["build"]},
                                            {"links", module["loginFooter"]["items"]},
                                            {"documents", texts},
                                            {"actions", actions}});
}

}  // namespace art
