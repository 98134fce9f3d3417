#include "game/live/peers.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Vec3;

namespace {

constexpr double jitter_seconds = 0.15;  // of the network: more is another moment of the clip

}  // namespace

const Loadout& Peer::wanted() const {
    return loadout.mobility == Mobility::ground && needs_hands(track.step().clip) ? at_ease : loadout;
}

const Peer* Peers::find(std::string_view actor_id) const {
    const auto found =
        std::ranges::find(peers_, actor_id, [](const auto& peer) -> const std::string& { return peer->actor_id; });
    return found == peers_.end() ? nullptr : found->get();
}

void Peers::take(Peer& peer, const Row& row, const PlayerColumns& column) {
    peer.name = row.text(column.name);
    const auto at = static_cast<double>(row.integer(column.updated_at));
    const auto revision = static_cast<int>(row.integer(column.revision));
    const bool placed = peer.track.empty() || revision != peer.revision;  // new here, or put somewhere else
    if (!placed && at == peer.track.latest()) return;
    Track::Step step{.at = at,
                     .place = column.position(row),
                     .rotation = row.number(column.rotation),
                     .speed = row.number(column.speed),
                     .clip = std::string(row.text(column.clip)),
                     .clip_time = row.number(column.clip_time) / policy_.jump_rate(row.text(column.clip)),
                     .clip_paused = row.boolean(column.clip_paused)};
    if (placed) {
        peer.position = step.place;
        peer.track.start(std::move(step));
    } else {
        peer.track.add(std::move(step));
    }
    peer.revision = revision;
    playback_.heard(at, clock_.seconds());
}

void Peers::take(Peer& peer, const Outfit& outfit, std::string_view weapon) {
    if (peer.outfit == outfit && peer.weapon == weapon) return;
    peer.outfit = outfit;
    peer.weapon = weapon;
    peer.loadout =
        wardrobe_->resolver().resolve_peer(outfit.armor_mask, weapon, outfit.formal_kinds, outfit.mount).loadout;
    peer.at_ease = peer.loadout;
    peer.at_ease.weapon = no_item;
}

void Peers::choose(const Tables& tables, std::string_view self, Vec3 center, const Outfits& outfits,
                   const ContactSolver::Present& present) {
    const Table& players = tables["world_players"];
    const PlayerColumns column(players);
    near_.clear();
    for (const Row& row : players) {
        const double distance = (column.position(row) - center).length();
        const bool sound = std::isfinite(row.number(column.rotation)) && std::isfinite(row.number(column.clip_time));
        if (row.text(column.actor) != self && sound && distance <= policy_.interest_meters &&
            (!present || present(row)))
            near_.push_back({distance, &row});
    }
    std::sort(near_.begin(), near_.end(), [](const Candidate& a, const Candidate& b) {
        return a.distance != b.distance ? a.distance < b.distance : a.row->arrival() < b.row->arrival();
    });
    if (near_.size() > policy_.peer_limit) near_.resize(policy_.peer_limit);

    for (const Candidate& candidate : near_) {
        const std::string_view id = candidate.row->text(column.actor);
        const auto known =
            std::find_if(peers_.begin(), peers_.end(), [&](const auto& peer) { return peer && peer->actor_id == id; });
        std::unique_ptr<Peer> peer =
            known != peers_.end()
                ? std::move(*known)
                : std::make_unique<Peer>(Peer{.actor_id = std::string(id), .avatar = Avatar(wardrobe_)});
        take(*peer, *candidate.row, column);
        take(*peer, outfits.of(id), outfits.weapon(id));
        chosen_.push_back(std::move(peer));
    }
    // The order of drawing is that of meeting, so that nobody flickers at equal depth.
    std::sort(chosen_.begin(), chosen_.end(), [](const auto& a, const auto& b) { return a->actor_id < b->actor_id; });
    std::swap(peers_, chosen_);
    chosen_.clear();
}

// Reading clothes takes a while, so only one figure changes them in a frame. While nobody does, something is read of
// what a burst will ask for.
void Peers::dress_next() {
    for (const auto& peer : peers_) {
        const Loadout& wanted = peer->wanted();
        if (peer->avatar.look() && peer->avatar.loadout() == wanted) continue;
        if (peer->avatar.dress(wanted, clock_.seconds())) return;
    }
    for (const auto& peer : peers_)
        if (peer->avatar.prepare_form()) return;
}

void Peers::update(double dt, const Navigation& view, const std::function<Acting(std::string_view actor_id)>& acting) {
    dress_next();
    const double share = policy_.peer_share(dt);
    playback_.advance(clock_.seconds(), dt);
    for (const auto& peer : peers_) {
        peer->track.play(playback_.world_ms(), share);
        peer->position = peer->track.place();
        peer->direction = policy_.facing.facing(direction_of(peer->track.step().rotation), peer->direction);
        if (!peer->avatar.look()) continue;
        const Acting now = acting ? acting(peer->actor_id) : Acting();
        if (now.clip.empty()) {
            stride(*peer, dt, share);
        } else if (const double speed = peer->track.step().speed; now.clip == guard_clip && speed > 0) {
            peer->animation = prowl;
            peer->animation_seconds += dt * speed / policy_.gait.walk;
        } else {
            peer->animation = animation_for(peer->avatar.look()->body(), now.clip, now.combo);
            peer->animation_seconds = now.seconds;
        }
        peer->jolt = now.jolt;
        const bool transforms = now.transforming >= 0;
        peer->avatar.present({view.facing(peer->direction), transforms ? "bankai" : std::string_view(peer->animation),
                              transforms ? now.transforming : peer->animation_seconds, now.form});
    }
}

// Rows come late by ever different times. A stride that jumped with each of them would stumble, so it glides too.
void Peers::stride(Peer& peer, double dt, double share) {
    const double said = peer.track.clip_seconds();
    const std::string_view animation = animation_for(peer.avatar.look()->body(), peer.track.step().clip);
    const SpriteClip* clip = peer.avatar.clip(animation);
    if (animation == peer.animation && clip && clip->loop && clip->duration > 0 && !peer.track.step().clip_paused) {
        const double expected = peer.animation_seconds + dt, late = std::remainder(said - expected, clip->duration);
        peer.animation_seconds = std::abs(late) < jitter_seconds ? expected + std::max(late * share, -dt) : said;
    } else {
        peer.animation_seconds = said;
    }
    peer.animation = animation;
}

void Peers::rest() {
    for (const auto& peer : peers_) {
        peer->track.rest(playback_.world_ms());
        peer->revision = -1;  // the next row places it, by whatever clock the world has then
    }
    playback_.reset();
}

}  // namespace game
