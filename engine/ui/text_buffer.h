#pragma once
// What typing does to a text: a caret, a selection, steps by character and word. Positions are bytes, and always
// the start of a character.
#include <algorithm>
#include <string>
#include <string_view>

namespace engine {

std::size_t count_characters(std::string_view utf8);
std::size_t after_character(std::string_view utf8, std::size_t at);
std::size_t before_character(std::string_view utf8, std::size_t at);

class TextBuffer {
public:
    const std::string& text() const { return text_; }
    void set_text(std::string text);  // the caret goes to its end

    std::size_t caret() const { return caret_; }
    std::size_t selection_start() const { return std::min(caret_, anchor_); }
    std::size_t selection_end() const { return std::max(caret_, anchor_); }
    std::string_view selection() const;

    void move(std::size_t to, bool selecting = false);
    void select(std::size_t from, std::size_t to);
    void select_word(std::size_t at);
    std::size_t next_word() const;
    std::size_t previous_word() const;

    // In place of the selection, as much as leaves the text at most `limit` characters long.
    void insert(std::string_view utf8, std::size_t limit);
    void erase(std::size_t to);  // the selection, else from the caret to there

private:
    std::string text_;
    std::size_t caret_ = 0, anchor_ = 0;
};

}  // namespace engine
