// How frames and the sign-in look with the colours and sizes in data/, before anyone starts the game. What the toolkit
// draws is imitated here with whole pixels.
#include "art/core/files.h"
#include "art/interface/interface.h"
#include "art/interface/pixel_font.h"

namespace art {
namespace {

using engine::Json;

struct Box {
    int x, y, width, height;
    Box moved(int dx, int dy) const { return {x + dx, y + dy, width, height}; }
};

class Sketch {
public:
    Sketch(Tray& tray, int width, int height)
        : picture(width, height), tokens_(tray.json("ports/city-playability-v1/design-tokens-v1.json").at("palette")) {}

    std::uint32_t token(const char* name) const {
        return opaque(static_cast<std::uint32_t>(std::stoul(tokens_.at(name).get<std::string>(), nullptr, 16)));
    }

    // Corners are cut in two steps; an outer stroke of 2, an inner line of 1 four pixels in.
    void frame(Box box, std::uint32_t fill, std::uint32_t edge, bool panel = false) {
        const int notch = panel ? 10 : 6;
        for (int y = 0; y < box.height; y++)
            for (int x = 0; x < box.width; x++) {
                if (!inside(box, x, y, 0, notch)) continue;
                const bool line = inside(box, x, y, 4, notch - 4) && !inside(box, x, y, 5, notch - 5);
                const std::uint32_t c = !inside(box, x, y, 2, notch) ? edge : line ? token("inner") : fill;
                picture.set(box.x + x, box.y + y, c);
            }
        if (!panel || box.width < 120 || box.height < 80) return;
        picture.fill(box.x + 14, box.y + 5, 28, 2, token("greenInk"));
        picture.fill(box.x + 46, box.y + 5, 42, 2, token("pinkInk"));
    }

    int text_width(int size, std::string_view words) const {
        return pixel_font("text").width(words) * pixel_font_zoom(size);
    }
    void text(int x, int middle, int size, std::string_view words, std::uint32_t colour) {
        write(picture, pixel_font("text"), x, middle + 7 * pixel_font_zoom(size) / 2, words, colour, 0,
              pixel_font_zoom(size));
    }
    void button(Box box, std::string_view label, const char* fill = "raised", const char* edge = "edge",
                const char* ink = "ink") {
        frame(box, token(fill), token(edge));
        text(box.x + (box.width - text_width(18, label)) / 2, box.y + box.height / 2, 18, label, token(ink));
    }
    void field(Box box, std::string_view value) {
        frame(box, token("edge"), token("edge"));
        text(box.x + 40, box.y + box.height / 2, 18, value, token("muted"));
    }

    Picture picture;

private:
    static bool inside(Box box, int x, int y, int inset, int notch) {
        const int n = std::max(2, notch), step = n / 2;
        const int u = std::min(x - inset, box.width - 1 - inset - x),
                  v = std::min(y - inset, box.height - 1 - inset - y);
        return u >= 0 && v >= 0 && u >= (v < step ? n : v < n ? step : 0);
    }
    Json tokens_;
};

// The ribbon: tails behind, title and subtitle on it, a slime on its upper edge.
void ribbon(Sketch& s, const Json& banner, Box box) {
    for (int y = box.height / 2 - 14; y < box.height; y++)
        for (int x = 0; x < 26; x++) {
            s.picture.set(box.x + x, box.y + y, s.token("pink"));
            s.picture.set(box.x + box.width - 1 - x, box.y + y, s.token("pink"));
        }
    s.frame({box.x + 12, box.y, box.width - 24, box.height - 8}, s.token("paper"), s.token("edge"), true);
    const auto centred = [&](const char* name, int size, int y, std::uint32_t colour) {
        const std::string words = banner.at(name);
        s.text(box.x + (box.width - s.text_width(size, words)) / 2, box.y + y, size, words, colour);
    };
    centred("title", banner.at("titleSize"), 42, s.token("greenInk"));
    centred("subtitle", banner.at("subtitleSize"), 78, s.token("pinkInk"));
}

void sign_in(Sketch& s, Tray& tray, int width, int height) {
    const Json frame = tray.json("ports/pixel-ui-frame-v1/definition-v3.json");
    const Json registration = tray.json("ports/email-registration-v1/policy-v2.json");
    const Json entry = tray.json("ports/startup-login-v1/entry-policy-v30.json");
    const Json information = tray.json("ports/public-information-v1/information.json");
    const Json& footer = information.at("loginFooter");
    const int gap = frame.at("layout").at("formGap"), padding = frame.at("layout").at("padding");

    const int w = std::min(520, width - 32), h = std::min(680, height - 32);
    const Box panel{(width - w) / 2, (height - h) / 2, w, h};
    s.frame(panel, s.token("paper"), s.token("edge"), true);
    int y = panel.y + 112;
    const int left = panel.x + padding, inner = w - 2 * padding;
    const auto label = [&](std::string_view words) {
        s.text(left, y + 12, 18, words, opaque(0xbcc5d6));
        y += 24 + gap;
    };
    const auto row = [&](std::string_view words, bool is_field) {
        if (is_field)
            s.field({left, y, inner, 48}, words);
        else
            s.button({left, y, inner, 48}, words);
        y += 48 + gap;
    };
    label("Email");
    row("Email address", true);
    label("Password");
    row("Password", true);
    row("Connect Solana wallet", false);
    row(registration.at("entryLabel").get<std::string>(), false);
    label(registration.at("notice").get<std::string>());

    int low = panel.y + h - 80 - 48;
    const int between = footer.at("gap"), count = static_cast<int>(footer.at("items").size());
    for (int i = 0; i < count; i++) {
        const std::string words = footer.at("items")[static_cast<std::size_t>(i)].at("label");
        const int cell = (inner - (count - 1) * between) / count, x = left + i * (cell + between);
        s.text(x + (cell - s.text_width(16, words)) / 2, low + 24, 16, words, opaque(0xbcc5d6));
    }
    low -= 24 + between;
    s.text(left, low + 12, 14, information.at("walletNotice").get<std::string>(), opaque(0xbcc5d6));
    s.button({panel.x + 20, panel.y + h - 64, w - 40, 48}, entry.at("guestLabel").get<std::string>(), "action", "edge",
             "actionInk");
    ribbon(s, frame.at("banner"), {panel.x - 12, panel.y - 12, w + 24, 104});
}

}  // namespace

void draw_frame_sheet(Tray& tray) {
    Sketch s(tray, 1280, 200);
    s.picture.fill(0, 0, 1280, 200, opaque(palette[meadow][3]));
    s.frame({16, 16, 1248, 168}, s.token("paper"), s.token("edge"), true);
    struct State {
        const char *label, *fill, *edge, *ink;
    };
    constexpr State states[] = {{"Normal", "raised", "edge", "ink"},
                                {"Hover", "hover", "edge", "ink"},
                                {"Pressed", "pressed", "edge", "ink"},
                                {"Focus", "raised", "pinkInk", "ink"},
                                {"Disabled", "disabled", "edge", "disabledText"},
                                {"Save", "action", "edge", "actionInk"},
                                {"Destroy", "raised", "pinkInk", "pinkInk"}};
    int x = 40;
    for (const State& state : states)
        s.button({x, 40, 160, 48}, state.label, state.fill, state.edge, state.ink), x += 172;
    s.field({40, 108, 332, 48}, "Placeholder");
    s.frame({384, 120, 504, 24}, s.token("track"), s.token("edge"));
    s.frame({384, 120, 320, 24}, s.token("green"), s.token("greenInk"));
    tray.write("interface/frames.png", png(s.picture));

    for (auto [width, height, name] :
         {std::tuple{1280, 720, "interface/sign-in.png"}, {390, 720, "interface/sign-in-phone.png"}}) {
        Sketch screen(tray, width, height);
        screen.picture.fill(0, 0, width, height, opaque(palette[violet][1]));
        sign_in(screen, tray, width, height);
        tray.write(name, png(screen.picture));
    }
}

}  // namespace art
