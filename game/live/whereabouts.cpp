/*
 * Looks up the places of player rows. A call of read must come before shares, which uses the
 * columns, the place and the name that read has stored.
 */
#include "game/live/whereabouts.h"

#include "game/live/disc_jockey.h"

namespace game {

const Place* Whereabouts::read(const Tables& tables, std::string_view self) {
    const Table& players = tables["world_players"];
    column_.emplace(players);
    const Row* row = players.find(column_->actor, self);
    if (!row) return nullptr;
    const Row* dj = find_disc_jockey(tables);
    disc_jockey_ = dj ? dj->text(column_->actor) : std::string_view();
    // The exchange stores the new place and yields the old one, so a change is reported once.
    const std::size_t there = places_.find(column_->position(*row)), left = std::exchange(current_, there);
    return left == there ? nullptr : &places_[left];
}

bool Whereabouts::shares(const Row& player) const {
    return places_.find(column_->position(player)) == current_ &&
           (disc_jockey_.empty() || player.text(column_->actor) != disc_jockey_);
}

}  // namespace game
