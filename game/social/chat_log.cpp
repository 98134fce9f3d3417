#include "game/social/chat_log.h"

#include <algorithm>

#include "engine/base/utf8.h"

namespace game {
namespace {

// They turn the direction of writing for all that follows.
bool turns_text(char32_t character) {
    return (character >= 0x202a && character <= 0x202e) || (character >= 0x2066 && character <= 0x2069);
}
bool is_control(char32_t character) { return character < 32 || (character >= 127 && character < 160); }
bool ends_line(char32_t character) {
    return (character >= '\n' && character <= '\r') || character == 0x85 || character == 0x2028 || character == 0x2029;
}

// `put` adds what stands for a character: itself, something else, or nothing.
template <class Put>
std::string rewritten(std::string_view text, const Put& put) {
    std::string out;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t from = at;
        const char32_t character = engine::next_character(text, at);
        put(out, character, text.substr(from, at - from));
    }
    return out;
}

}  // namespace

ChatLog::News ChatLog::read(const Tables& tables) {
    const Table& table = tables[table_];
    if (known_ && revision_ == table.revision()) return {};
    revision_ = table.revision();

    std::vector<ChatLine> lines;
    for (const Row& row : table) {
        const std::string_view name = row["name"].text();
        lines.push_back({static_cast<std::uint64_t>(row["id"].integer()), std::string(name.empty() ? "Player" : name),
                         std::string(row["text"].text())});
    }
    std::ranges::stable_sort(lines, {}, &ChatLine::id);
    if (lines.size() > most_) lines.erase(lines.begin(), lines.end() - static_cast<std::ptrdiff_t>(most_));
    const auto told_twice = [](const ChatLine& a, const ChatLine& b) { return a.id == b.id; };
    lines.erase(std::unique(lines.begin(), lines.end(), told_twice), lines.end());

    const std::uint64_t newest = lines.empty() ? latest_ : lines.back().id;
    const News news{.changed = lines != lines_, .spoken = known_ && newest > latest_};
    lines_ = std::move(lines);
    latest_ = std::max(latest_, newest);
    known_ = true;
    return news;
}

std::string cleaned_line(std::string_view typed) {
    const std::string line = rewritten(typed, [](std::string& out, char32_t character, std::string_view bytes) {
        if (!is_control(character) && !turns_text(character)) out += bytes;
    });
    const std::size_t begin = line.find_first_not_of(' '), end = line.find_last_not_of(' ');
    return begin == std::string::npos ? std::string() : line.substr(begin, end - begin + 1);
}

std::string shown_line(std::string_view received) {
    return rewritten(received, [](std::string& out, char32_t character, std::string_view bytes) {
        if (ends_line(character))
            out += ' ';
        else if (!turns_text(character))
            out += bytes;
    });
}

}  // namespace game
