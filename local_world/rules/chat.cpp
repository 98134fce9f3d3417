#include "local_world/rules/chat.h"

#include "engine/base/utf8.h"

namespace local_world {
namespace {

constexpr std::size_t kept_lines = 100;
constexpr std::size_t longest_line = 240;  // characters

// Without control characters and marks that turn the direction of writing; empty for what is no UTF-8.
std::string clean(std::string_view text) {
    std::string out;
    std::size_t characters = 0;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t begin = at;
        const char32_t code = engine::next_character(text, at);
        if (code == 0xfffd && at == begin + 1) return {};  // a broken byte
        const bool hidden = code < 32 || (code >= 127 && code < 160) || (code >= 0x202a && code <= 0x202e) ||
                            (code >= 0x2066 && code <= 0x2069);
        if (hidden) continue;
        if (++characters > longest_line) return {};
        out.append(text.substr(begin, at - begin));
    }
    return std::string(engine::trimmed(out));
}

}  // namespace

Chat::Chat(World& world, Store& store, Parties& parties)
    : world_(world), store_(store), parties_(parties), next_id_(static_cast<std::uint64_t>(world.now())) {
    world.on_call("send_general_chat_v1", [this](Visitor& visitor, std::string text) -> Result<void> {
        const Result<std::string> line = accept(visitor, text);
        if (!line) return Error{line.error()};
        say(world_.tables.players.find(visitor.actor)->name, *line);
        return {};
    });
    world.on_call("send_party_chat_v1", [this](Visitor& visitor, std::string text) -> Result<void> {
        const std::vector<std::string> readers = parties_.companions_of(visitor.actor);
        if (readers.empty()) return Error{"No party yet. Invite someone first"};
        const Result<std::string> line = accept(visitor, text);
        if (!line) return Error{line.error()};
        const std::string& name = world_.tables.players.find(visitor.actor)->name;
        const std::uint64_t id = next_id_++;
        for (const std::string& reader : readers) {
            world_.tables.party_chat.put({{id, name, *line}, reader});
            if (const PartyLines read = party_lines(reader); read.size() > kept_lines)
                world_.tables.party_chat.erase(read.front());
        }
        return {};
    });
    connections_.push_back(world.left.connect([this](Visitor& visitor) { forget_party(visitor.actor); }));
    connections_.push_back(parties.parted.connect([this](const std::string& actor) { forget_party(actor); }));
}

Chat::PartyLines Chat::party_lines(const std::string& reader) const {
    PartyLines lines;
    world_.tables.party_chat.each([&](const PartyChatRow& row) {
        if (row.reader == reader) lines.push_back(row.key());
    });
    return lines;
}

void Chat::forget_party(const std::string& reader) {
    for (const PartyChatRow::Key& line : party_lines(reader)) world_.tables.party_chat.erase(line);
}

void Chat::say(std::string_view name, std::string_view text) {
    Table<ChatRow>& lines = world_.tables.general_chat;
    lines.put({next_id_++, std::string(name), std::string(text)});
    if (lines.size() > kept_lines) lines.erase(lines.first().id);
}

bool Chat::is_too_fast(std::int64_t account) {
    if (!pace_.allows(account, world_.now())) return true;
    const Result<bool> stranger = store_.is_stranger(account);
    return (!stranger || *stranger) && !strangers_.allows(0, world_.now());
}

Result<std::string> Chat::accept(const Visitor& visitor, const std::string& text) {
    std::string line = clean(text);
    if (line.empty()) return Error{"Write 1 to 240 letters, then send"};
    if (is_too_fast(visitor.account)) return Error{"Too fast. Wait, then send it again"};
    return line;
}

}  // namespace local_world
