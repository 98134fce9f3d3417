#include "game/social/chat_preview.h"

#include <algorithm>

namespace game {

using engine::Vec2;

namespace {

std::string whole(const ChatPreview::Line& line) {
    return line.name.empty() ? line.text : line.name + ": " + line.text;
}

}  // namespace

void ChatPreview::show(std::vector<Line> lines) {
    if (lines == lines_) return;
    lines_ = std::move(lines);
    told_.clear();
    for (const Line& line : lines_) told_ += (told_.empty() ? "" : "\n") + whole(line);
    remeasure();
}

void ChatPreview::arrange() {
    const engine::Lettering letters = lettering();
    rows_.clear();
    for (auto line = lines_.rbegin(); line != lines_.rend(); ++line) {
        const std::size_t room = static_cast<std::size_t>(most_rows_) - rows_.size();
        if (room == 0) break;
        const std::size_t named = line->name.empty() ? line->text.size() : line->name.size() + 1;
        std::vector<std::string> broken = letters.wrap(whole(*line), size().x);
        if (broken.size() > room) {
            std::string& end = broken[room - 1];
            end = letters.shorten(end + " " + broken[room], size().x);
            broken.resize(room);
        }
        for (std::size_t i = broken.size(); i-- > 0;)
            rows_.push_back({broken[i], i == 0 ? std::min(named, broken[i].size()) : 0, line->color});
    }
}

void ChatPreview::draw(const engine::Painter& painter) const {
    const engine::Lettering letters = lettering();
    double widest = 0;
    for (const Row& row : rows_) widest = std::max(widest, letters.width(row.text));
    const double free = std::max(0.0, size().x - widest),
                 left = middle_ ? std::floor(std::clamp(*middle_ - widest / 2, 0.0, free)) : 0;
    double top = size().y;
    for (const Row& row : rows_) {
        top -= letters.line_height();
        const std::string_view text = row.text, name = text.substr(0, row.named);
        letters.draw(painter, text.substr(row.named), {left + letters.width(name), top}, look(&engine::Look::text));
        letters.draw(painter, name, {left, top}, row.color);
    }
}

}  // namespace game
