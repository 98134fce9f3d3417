#include "engine/ui/text_buffer.h"

#include "engine/base/utf8.h"

namespace engine {
namespace {

bool is_blank(char byte) { return byte == ' ' || byte == '\n' || byte == '\t'; }

}  // namespace

std::size_t count_characters(std::string_view utf8) {
    std::size_t count = 0;
    for (std::size_t at = 0; at < utf8.size(); ++count) next_character(utf8, at);
    return count;
}

std::size_t after_character(std::string_view utf8, std::size_t at) {
    if (at < utf8.size()) next_character(utf8, at);
    return at;
}

std::size_t before_character(std::string_view utf8, std::size_t at) {
    constexpr std::size_t longest = 4;  // bytes
    for (std::size_t from = at - std::min(at, longest); from < at; ++from)
        if (after_character(utf8, from) == at) return from;
    return at - std::min<std::size_t>(at, 1);
}

void TextBuffer::set_text(std::string text) {
    text_ = std::move(text);
    caret_ = anchor_ = text_.size();
}

std::string_view TextBuffer::selection() const {
    return std::string_view(text_).substr(selection_start(), selection_end() - selection_start());
}

void TextBuffer::move(std::size_t to, bool selecting) {
    caret_ = std::min(to, text_.size());
    if (!selecting) anchor_ = caret_;
}

void TextBuffer::select(std::size_t from, std::size_t to) {
    move(from);
    move(to, true);
}

void TextBuffer::select_word(std::size_t at) {
    std::size_t from = at, to = at;
    while (from > 0 && !is_blank(text_[from - 1])) --from;
    while (to < text_.size() && !is_blank(text_[to])) ++to;
    select(from, to);
}

std::size_t TextBuffer::next_word() const {
    std::size_t at = caret_;
    while (at < text_.size() && !is_blank(text_[at])) ++at;
    while (at < text_.size() && is_blank(text_[at])) ++at;
    return at;
}

std::size_t TextBuffer::previous_word() const {
    std::size_t at = caret_;
    while (at > 0 && is_blank(text_[at - 1])) --at;
    while (at > 0 && !is_blank(text_[at - 1])) --at;
    return at;
}

void TextBuffer::insert(std::string_view utf8, std::size_t limit) {
    erase(caret_);
    const std::size_t free = limit - std::min(limit, count_characters(text_));
    std::size_t end = 0;
    for (std::size_t i = 0; i < free && end < utf8.size(); ++i) end = after_character(utf8, end);
    text_.insert(caret_, utf8.substr(0, end));
    move(caret_ + end);
}

void TextBuffer::erase(std::size_t to) {
    const bool selected = caret_ != anchor_;
    const std::size_t from = selected ? selection_start() : std::min(caret_, to);
    const std::size_t end = selected ? selection_end() : std::max(caret_, to);
    text_.erase(from, end - from);
    move(from);
}

}  // namespace engine
