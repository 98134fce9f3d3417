#pragma once
// What was said in one channel: the newest lines of its table. They are kept as they came; see shown_line().
#include "game/net/tables.h"

namespace game {

struct ChatLine {
    std::uint64_t id = 0;  // rises from line to line
    std::string name, text;
    friend bool operator==(const ChatLine&, const ChatLine&) = default;
};

class ChatLog {
public:
    ChatLog(std::string table, std::size_t most) : table_(std::move(table)), most_(most) {}

    struct News {
        bool changed = false;  // other lines than before
        bool spoken = false;   // somebody has said something since the last look
    };
    News read(const Tables& tables);
    void forget() { known_ = false; }  // what comes next was said before, and is no news

    const std::vector<ChatLine>& lines() const { return lines_; }  // the newest last

private:
    std::string table_;
    std::size_t most_;
    std::vector<ChatLine> lines_;
    std::optional<std::uint64_t> revision_;  // of the table
    std::uint64_t latest_ = 0;
    bool known_ = false;
};

std::string cleaned_line(std::string_view typed);   // to be sent: without control characters and outer blanks
std::string shown_line(std::string_view received);  // on one line, and read from left to right

}  // namespace game
