/*
 * Edits UTF-8 text around a caret and an anchor, with the selection between them, and a range that
 * is still being composed. Positions are byte offsets, while limits count characters. Edits end in
 * move(), which clamps the caret and ends any composition.
 */
#include "engine/ui/text_buffer.h"

#include "engine/base/utf8.h"

namespace engine {
namespace {

// Comparing bytes is enough, because no byte of a longer UTF-8 character equals one of these.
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

// Goes past a character and those that belong to it, so the caret never stops between them: a
// letter of 1 byte with a 2-byte character belonging to it leads from 0 to 3.
std::size_t caret_after(std::string_view utf8, std::size_t at) {
    at = after_character(utf8, at);
    for (std::size_t next = at; next < utf8.size() && belongs_to_previous(next_character(utf8, next));) at = next;
    return at;
}

// Such groups are found only by reading forwards, so this walks from the start of the text and
// keeps the last stop before the position.
std::size_t caret_before(std::string_view utf8, std::size_t at) {
    std::size_t before = 0;
    for (std::size_t next = caret_after(utf8, 0); next < at; next = caret_after(utf8, next)) before = next;
    return before;
}

void TextBuffer::set_text(std::string text) {
    now_ = {.text = std::move(text)};
    move(now_.text.size());
}

std::string_view TextBuffer::selection() const {
    return std::string_view(text()).substr(selection_start(), selection_end() - selection_start());
}

void TextBuffer::move(std::size_t to, bool selecting) {
    now_.composed_from = now_.composed_to = 0;
    now_.caret = std::min(to, text().size());
    if (!selecting) now_.anchor = now_.caret;
}

void TextBuffer::select(std::size_t from, std::size_t to) {
    move(from);
    move(to, true);
}

void TextBuffer::select_word(std::size_t at) {
    std::size_t from = at, to = at;
    while (from > 0 && !is_blank(text()[from - 1])) --from;
    while (to < text().size() && !is_blank(text()[to])) ++to;
    select(from, to);
}

// In "ab  cd" it leads from 0 to 4, past the blanks; previous_word() leads from 6 back to 4.
std::size_t TextBuffer::next_word() const {
    std::size_t at = caret();
    while (at < text().size() && !is_blank(text()[at])) ++at;
    while (at < text().size() && is_blank(text()[at])) ++at;
    return at;
}

std::size_t TextBuffer::previous_word() const {
    std::size_t at = caret();
    while (at > 0 && is_blank(text()[at - 1])) --at;
    while (at > 0 && !is_blank(text()[at - 1])) --at;
    return at;
}

void TextBuffer::insert(std::string_view utf8, std::size_t limit) {
    // Selected so that the erase() below removes it and the new text takes its place.
    if (composing()) select(now_.composed_from, now_.composed_to);
    erase(caret());
    // With a limit of 5 and 3 characters left in the text, 2 more fit, cut at a whole character. A
    // text already over the limit gives 0 instead of wrapping around.
    const std::size_t free = limit - std::min(limit, count_characters(text()));
    std::size_t end = 0;
    for (std::size_t i = 0; i < free && end < utf8.size(); ++i) end = after_character(utf8, end);
    now_.text.insert(caret(), utf8.substr(0, end));
    move(caret() + end);
}

void TextBuffer::compose(std::string_view utf8, std::size_t limit) {
    if (utf8.empty() && !composing()) return;  // the selection stays
    const std::size_t from = composing() ? now_.composed_from : selection_start();
    insert(utf8, limit);
    // Set after insert(), whose move() has cleared the range; the start had to be read before it
    // for the same reason.
    now_.composed_from = from;
    now_.composed_to = caret();
}

// A selection is erased whatever the argument says. Without one, the bytes between the caret and
// the given position go, on either side, so erase(caret()) removes nothing.
void TextBuffer::erase(std::size_t to) {
    const bool selected = now_.caret != now_.anchor;
    const std::size_t from = selected ? selection_start() : std::min(caret(), to);
    const std::size_t end = selected ? selection_end() : std::max(caret(), to);
    now_.text.erase(from, end - from);
    move(from);
}

}  // namespace engine
