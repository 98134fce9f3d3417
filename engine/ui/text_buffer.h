#pragma once
// What typing does to a text: a caret, a selection, steps by character and word, what an input method composes.
#include <algorithm>

#include "engine/host/input.h"

namespace engine {

std::size_t count_characters(std::string_view utf8);
std::size_t after_character(std::string_view utf8, std::size_t at);
// The nearest places for a caret: marks stay with the character that they belong to.
std::size_t caret_after(std::string_view utf8, std::size_t at);
std::size_t caret_before(std::string_view utf8, std::size_t at);

class TextBuffer {
public:
    const Written& written() const { return now_; }
    void set(const Written& written) { now_ = written; }
    const std::string& text() const { return now_.text; }
    void set_text(std::string text);  // the caret goes to its end

    std::size_t caret() const { return now_.caret; }
    std::size_t selection_start() const { return std::min(now_.caret, now_.anchor); }
    std::size_t selection_end() const { return std::max(now_.caret, now_.anchor); }
    std::string_view selection() const;

    void move(std::size_t to, bool selecting = false);
    void select(std::size_t from, std::size_t to);
    void select_word(std::size_t at);
    std::size_t next_word() const;
    std::size_t previous_word() const;

    // In place of what is being composed, else of the selection; as much as leaves the text at most `limit`
    // characters long. Whatever else happens to the text, what was composed stays as it is.
    void insert(std::string_view utf8, std::size_t limit);
    void compose(std::string_view utf8, std::size_t limit);  // so that the next one replaces it
    void erase(std::size_t to);                              // the selection, else from the caret to there

private:
    bool composing() const { return now_.composed_from < now_.composed_to; }
    Written now_;
};

}  // namespace engine
