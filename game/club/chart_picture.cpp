#include "game/club/chart_picture.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/canvas/shipped_pictures.h"

namespace game {

using engine::Image;
using engine::JsonReader;
using engine::Rect;

namespace {

constexpr char art_file[] = "ports/pixel-club-v1/chart-art-v2/manifest-v1.json";

// Where things stand on the ground, in its pixels.
constexpr int left = 38, plot_width = 1332, top = 88, bottom = 349, volume_foot = 386, highest_volume = 26;
constexpr int price_labels = 5, time_labels = 4;

int whole(double value) { return static_cast<int>(std::lround(value)); }

std::string price_text(double price) { return fmt::format("{:.{}f}", price, price >= 1 ? 3 : 8); }

std::string time_text(double milliseconds) {
    const auto minutes = static_cast<int>(std::fmod(milliseconds / 60'000, 24 * 60));
    return fmt::format("{:02}:{:02} UTC", minutes / 60, minutes % 60);
}

void blend(std::uint8_t* below, const std::uint8_t* pixel) {
    const int alpha = pixel[3];
    for (int i = 0; i < 3; ++i)
        below[i] = static_cast<std::uint8_t>((pixel[i] * alpha + below[i] * (255 - alpha) + 127) / 255);
    below[3] = static_cast<std::uint8_t>(std::max<int>(below[3], alpha));
}

}  // namespace

engine::Result<ChartArt> ChartArt::load(const engine::Package& package) {
    std::string ground, stamps;
    auto art = engine::read_document(package, art_file, [&](const JsonReader& json) {
        ground = json["frame"].text();
        stamps = json["stamps"].text();
        ChartArt read{.glyph_advance = json["glyphAdvance"].number()};
        for (const JsonReader& glyph : json["glyphs"].members()) {
            if (glyph.key().size() != 1) glyph.refuse("is no single letter");
            read.glyphs[glyph.key()[0]] = glyph.rect();
        }
        const auto kind = [&](std::string_view name) {
            const JsonReader pieces = json["candles"][name];
            return Stamps{pieces["wick"].rect(), pieces["body"].rect(), pieces["volume"].rect()};
        };
        read.rising = kind("green");
        read.falling = kind("red");
        return read;
    });
    if (!art) return art;
    for (const auto& [file, image] : {std::pair(&ground, &art->ground), {&stamps, &art->stamps}}) {
        auto picture = engine::read_picture(package, *file);
        if (!picture) return engine::Error{picture.error()};
        *image = std::move(*picture);
    }
    return art;
}

ChartPicture::ChartPicture(ChartArt art)
    : art_(std::move(art)), texture_(std::make_shared<engine::Texture>(art_.ground)) {}

bool ChartPicture::update(const Prices& prices) {
    if (drawn_ == prices) return false;
    drawn_ = prices;
    Image chart = art_.ground;
    write(chart, name_of(prices.state), 1250, 18);
    if (prices.candles.empty())
        write(chart, prices.state == Prices::State::loading ? "loading" : "unavailable", 620, 210);
    else
        draw_candles(chart, prices);
    texture_->replace(std::move(chart));
    return true;
}

void ChartPicture::draw_candles(Image& on, const Prices& prices) const {
    const std::vector<Candle>& candles = prices.candles;
    double low = candles[0].low, high = 0, most = 0;
    for (const Candle& candle : candles) {
        low = std::min(low, candle.low);
        high = std::max(high, candle.high);
        most = std::max(most, candle.volume);
    }
    const double room = std::max(high - low, high * 0.005) * 0.08, span = std::max(high - low, high * 0.005) + 2 * room;
    low -= room;
    high = low + span;
    const auto row = [&](double price) {
        return whole(std::max(double(top), std::min(double(bottom), bottom - (price - low) / span * (bottom - top))));
    };

    const double first = candles.front().time, last = candles.back().time,  // gaps stay empty
        step = plot_width / ((last - first) / Prices::interval + 1);
    const int width = std::clamp(whole(step * 0.65), 2, 12);
    for (const Candle& candle : candles) {
        const int x = whole(left + ((candle.time - first) / Prices::interval + 0.5) * step);
        const ChartArt::Stamps& stamps = candle.close >= candle.open ? art_.rising : art_.falling;
        const int open = row(candle.open), close = row(candle.close), peak = row(candle.high);
        stamp(on, stamps.wick, x - 1, peak, 2, std::max(2, row(candle.low) - peak));
        stamp(on, stamps.body, x - width / 2, std::min(open, close), width, std::max(2, std::abs(open - close)));
        if (most <= 0) continue;
        const int volume = whole(candle.volume / most * highest_volume);
        stamp(on, stamps.volume, x - width / 2, volume_foot - volume, width, std::max(1, volume));
    }

    for (int i = 0; i < price_labels; ++i) {
        const double part = i / (price_labels - 1.0);
        write(on, price_text(high - span * part), 1376, 78 + whole((bottom - top) * part));
    }
    for (int i = 0; i < time_labels; ++i) {
        const double part = i / (time_labels - 1.0);
        write(on, time_text(first + (last - first) * part), left + whole(1140 * part), 389);
    }
    write(on, price_text(candles.back().close), 520, 18);
}

void ChartPicture::write(Image& on, std::string_view text, int x, int y) const {
    double pen = x;
    for (const char letter : text) {
        const char upper = letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
        if (const auto glyph = art_.glyphs.find(upper); glyph != art_.glyphs.end())
            stamp(on, glyph->second, whole(pen), y, whole(glyph->second.width), whole(glyph->second.height));
        pen += art_.glyph_advance;
    }
}

// A piece of the sheet, stretched.
void ChartPicture::stamp(Image& on, const Rect& piece, int x, int y, int width, int height) const {
    for (int j = std::max(0, -y); j < std::min(height, on.height - y); ++j)
        for (int i = std::max(0, -x); i < std::min(width, on.width - x); ++i) {
            const auto from_x = static_cast<int>(piece.x + (i + 0.5) * piece.width / width),
                       from_y = static_cast<int>(piece.y + (j + 0.5) * piece.height / height);
            blend(on.at(x + i, y + j), art_.stamps.at(from_x, from_y));
        }
}

}  // namespace game
