#include "art/core/files.h"
#include "art/interface/colours.h"
#include "art/interface/interface.h"
#include "art/interface/truetype.h"

namespace art {
void bake_fonts(Tray& tray) {
    const auto write = [&](const std::string& file, const TrueTypeFont& font) {
        const engine::Bytes bytes = write_truetype(font);
        tray.write(font_folder + file, engine::text_view(bytes));
    };
    write("PixelifySans.ttf", outlined(pixel_font("title"), "Brackenfold Title"));
    write("BrackenfoldPixelReadable-v2.ttf", outlined(pixel_font("text"), "Brackenfold Text"));
    write("BrackenfoldSmall.ttf", outlined(pixel_font("small"), "Brackenfold Small"));
}

void draw_font_sheet(Tray& tray) {
    static constexpr std::string_view rows[] = {"ABCDEFGHIJKLMNOPQRSTUVWXYZ",
                                                "abcdefghijklmnopqrstuvwxyz",
                                                "0123456789 !\"#$%&'()*+,-./:;<=>?@[\\]^_`{|}~",
                                                "· … – — ‹ › « » “ ” ‘ ’ „ ‚ ↻ ← → ↑ ↓ ♪ ✓ ✕ × • ★ € £ ¥ ° § © ¡ ¿",
                                                "ÀÁÂÃÄÅÆÇÈÉÊËÌÍÎÏÐÑÒÓÔÕÖØÙÚÛÜÝÞŒ",
                                                "àáâãäåæçèéêëìíîïðñòóôõöøùúûüýþÿßœ",
                                                "ĄĆĘŁŃŚŹŻ ČĎĚŇŘŠŤŮŽ ĞİŞ ĂȘȚŢ ŐŰ",
                                                "ąćęłńśźż čďěňřšťůž ğışășțţ őű",
                                                "АБВГҐДЕЁЄЖЗИІЇЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯ",
                                                "Съешь ещё этих мягких булок. Їжак і ґанок."};
    static constexpr std::string_view samples[] = {"Meet me under the sakura tree at 21:30.",
                                                   "Zażółć gęślą jaźń. Příliš žluťoučký kůň.",
                                                   "Árvíztűrő tükörfúrógép. Yağız şoför, învăț."};
    Picture out(1240, 876, look::paper);
    int y = 26;
    for (const std::string_view name : {"title", "text"}) {
        const PixelFont& font = pixel_font(name);
        write(out, font, 790, y + 116, "Sakura", look::accent, 0, 12);
        write(out, font, 790, y + 202, "Welcome back!", look::ink, 0, 5);
        for (const std::string_view row : rows) write(out, font, 20, y, row, look::ink, 0, 2), y += 30;
        y += 6;
        out.fill(0, y - 20, out.width, 118, look::solid(meadow, 3));
        out.fill(0, y - 20, 400, 118, look::raised);
        for (const std::string_view sample : samples) {
            write(out, font, 20, y - 2, sample, look::ink);
            write(out, font, 420, y, sample, look::ink, look::edge, 2);
            y += 36;
        }
        y += 26;
    }
    tray.write("interface/fonts.png", png(out));
}

}  // namespace art
