/*
 * Keeps groups of accounts together and writes what each connected member sees of them into the
 * social and parties tables. A game's calls arrive under an action name and run invite, accept or
 * leave, which change parties_ and invitations_ first and call tell afterwards, because tell
 * builds an account's rows anew from that state. Signals from the world start or cancel the
 * countdown of a deserted party, and the beat clears what has run out. Membership goes by account
 * but rows go by actor, so a lost connection removes the rows and not the member.
 */
#include "local_world/rules/parties.h"

#include "engine/base/json.h"

namespace local_world {
namespace {

constexpr float invites_within = 6;  // metres
constexpr std::int64_t invitation_msec = 60'000;
constexpr std::int64_t deserted_msec = 60'000;
constexpr std::int64_t bored_after_msec = 180'000;
constexpr std::int64_t news_msec = 250;  // between two about the health of members

}  // namespace

Parties::Parties(World& world, Fighters& fighters, Presence& presence, const game::Places& places)
    : world_(world), fighters_(fighters), presence_(presence), places_(places) {
    on_action("invite_party", [this](Visitor& visitor, const std::string& actor) { return invite(visitor, actor); });
    on_action("accept", [this](Visitor& visitor, const std::string& id) { return accept(visitor, id); });
    on_action("leave_party", [this](Visitor& visitor, const std::string&) { return leave(visitor.account); });
    world.on_call("social_action_v_1",
                  [this](Visitor& visitor, std::string action, std::string target, std::string /*payload*/,
                         std::uint32_t /*revision*/) -> Result<void> {
                      // The action is looked up when the call comes, so one added through
                      // on_action after construction works as well.
                      const auto found = actions_.find(action);
                      return found == actions_.end() ? Error{"This can't be done here"}
                                                     : found->second(visitor, target);
                  });
    connections_.push_back(world.joined.connect([this](Visitor& visitor) {
        Party* party = party_of(visitor.account);
        // Without a party the rows are still written, with empty lists or with invitations that
        // are still waiting.
        if (!party) return tell(visitor.account);
        // Whoever takes another name comes anew.
        party->find(visitor.account)->name = world_.tables.players.find(visitor.actor)->name;
        // Somebody is back, so a countdown begun by go_on_without must not run on.
        party->ends_at = 0;
        tell(*party);
    }));
    connections_.push_back(world.left.connect([this](Visitor& visitor) {
        world_.tables.social.erase(visitor.actor);
        world_.tables.parties.erase(visitor.actor);
        if (Party* party = party_of(visitor.account)) go_on_without(*party);
    }));
    connections_.push_back(world.beating.connect([this] {
        forget_old_invitations();
        end_deserted();
        tell_how_they_fare();
    }));
    // Changes are only noted here, since they can come in quick succession; the set merges repeats
    // until tell_how_they_fare sends them on a beat.
    connections_.push_back(fighters.changed.connect([this](Fighter& fighter) { fared_.insert(fighter.account); }));
    connections_.push_back(presence.changed.connect([this](std::int64_t account) { fared_.insert(account); }));
}

std::vector<std::string> Parties::companions_of(const std::string& actor) const {
    std::vector<std::string> actors;
    const Fighter* fighter = fighters_.find(actor);
    // An unknown actor has no account to look up, and so gets the same empty answer as one without
    // a party.
    if (const Party* party = fighter ? party_of(fighter->account) : nullptr)
        for (const Member& member : party->members)
            if (const Fighter* here = fighters_.find(member.account)) actors.push_back(here->actor);
    return actors;
}

Result<void> Parties::invite(Visitor& visitor, const std::string& actor) {
    const PlayerRow* own = world_.tables.players.find(visitor.actor);
    const PlayerRow* other = world_.tables.players.find(actor);
    const Fighter* invited = fighters_.find(actor);
    if (!own || !other || actor == visitor.actor) return Error{"Nobody there. Walk up to someone"};
    if (!invited) return Error{other->name + " strolls alone. Ask someone else"};
    // Only the distance over the ground counts; a difference in height doesn't.
    if (std::hypot(own->place.x - other->place.x, own->place.z - other->place.z) > invites_within)
        return Error{"Come closer to invite " + other->name};
    Party* others = party_of(invited->account);
    // Somebody in another party can be won over only when is_bored says so; somebody in the
    // visitor's own party is refused in either case.
    if (others && (others == party_of(visitor.account) || !is_bored(*others->find(invited->account), *invited)))
        return Error{other->name + " has a party. Ask someone else"};
    if (const Party* party = party_of(visitor.account); party && party->members.size() >= largest)
        return Error{"Party full. Someone must leave first"};
    if (!invited->is_player()) {
        // The old party has to be left first: join doesn't check the guest, and party_of would go
        // on finding the old one if it came earlier in the list.
        if (others) (void)leave(invited->account);
        join(visitor.account, own->name, invited->account, other->name);
        return {};
    }
    // Only invitations between players are limited, and only those that passed the checks above
    // get this far.
    if (!pace_.allows(visitor.account, world_.now())) return Error{"Too fast. Wait, then ask again"};
    // A repeated invitation replaces the earlier one, so there is one at most for each pair, with
    // a fresh id and a full minute to run.
    std::erase_if(invitations_,
                  [&](const Invitation& old) { return old.from == visitor.account && old.to == invited->account; });
    invitations_.push_back({std::to_string(next_invitation_++), visitor.account, invited->account, own->name,
                            world_.now() + invitation_msec});
    tell(invited->account);
    return {};
}

// Nobody keeps the people of the square by standing about with them, when others want to fight.
bool Parties::is_bored(const Member& member, const Fighter& fighter) const {
    // The later of joining and last fighting counts. Someone who joined at 100'000 and fought at
    // 150'000 is bored from 330'000 on.
    return !fighter.is_player() && world_.now() - std::max(member.joined_at, fighter.fought_at) >= bored_after_msec;
}

Result<void> Parties::accept(Visitor& visitor, const std::string& id) {
    // The id alone isn't enough: the invitation must also be addressed to the one who accepts.
    const auto found = std::ranges::find_if(
        invitations_, [&](const Invitation& each) { return each.id == id && each.to == visitor.account; });
    if (found == invitations_.end()) return Error{"Too late. Ask for a new invite"};
    // A copy, because join still needs the account and the name after the entry has been erased.
    // The refusals below leave the invitation in place, so it can be tried again once the obstacle
    // is gone.
    const Invitation invitation = *found;
    if (party_of(visitor.account)) return Error{"Leave your party first"};
    Party* party = party_of(invitation.from);
    // If the host has a party, the host may be away; without one there must be somebody here to
    // found it with.
    if (!party && !presence_.is_here(invitation.from)) return Error{invitation.name + " has left. Invite someone else"};
    if (party && party->members.size() >= largest) return Error{"That party is full. Start your own"};

    invitations_.erase(found);
    join(invitation.from, invitation.name, visitor.account, world_.tables.players.find(visitor.actor)->name);
    return {};
}

// Founds the host's party if there is none yet. Callers must have checked that there is room and
// that the guest has no party, because neither is checked here. The host's joined_at stays 0; only
// guests get a time.
void Parties::join(std::int64_t host, std::string host_name, std::int64_t guest, std::string guest_name) {
    Party* party = party_of(host);
    if (!party)
        party = parties_
                    .emplace_back(
                        std::make_unique<Party>(Party{.members = {{.account = host, .name = std::move(host_name)}}}))
                    .get();
    party->members.push_back({.account = guest, .name = std::move(guest_name), .joined_at = world_.now()});
    party->ends_at = 0;  // whoever invited may have gone meanwhile
    tell(*party);
}

void Parties::go_on_without(Party& party) {
    const auto is_here = [this](const Member& member) { return world_.visitor_of(member.account) != nullptr; };
    // A connection to the world is what counts here, so members who race or train don't prevent
    // the countdown; end_deserted prolongs it for them.
    if (std::ranges::any_of(party.members, is_here)) return tell(party);
    party.ends_at = world_.now() + deserted_msec;
}

Result<void> Parties::leave(std::int64_t account) {
    Party* party = party_of(account);
    if (!party) return Error{"No party yet. Invite someone first"};
    std::erase_if(party->members, [account](const Member& member) { return member.account == account; });
    const auto is_player = [](const Member& member) { return member.account > 0; };
    // The account must be out of the members by now, or tell would still write the old party into
    // its rows.
    part(account);
    // A party goes on with two or more members, one of them a player. If the only player leaves
    // two of the world's people behind, it ends although two remain.
    if (party->members.size() >= 2 && std::ranges::any_of(party->members, is_player)) {
        go_on_without(*party);
        return {};
    }
    // Copied because erasing the party destroys its members. The rest are told after that, so that
    // party_of no longer finds it for them.
    const std::vector<Member> rest = party->members;
    std::erase_if(parties_, [party](const auto& other) { return other.get() == party; });
    for (const Member& member : rest) part(member.account);
    return {};
}

// Expects the account to be without a party already: listeners to parted and the rows written by
// tell both rely on it.
void Parties::part(std::int64_t account) {
    if (const Visitor* visitor = world_.visitor_of(account)) parted.emit(visitor->actor);
    tell(account);
}

void Parties::forget_old_invitations() {
    std::vector<std::int64_t> invited;
    // Accounts are collected and told only after erase_if is through, because tell reads
    // invitations_ itself and must not see it half rearranged.
    std::erase_if(invitations_, [&](const Invitation& each) {
        if (each.expires_at > world_.now()) return false;
        invited.push_back(each.to);
        return true;
    });
    for (const std::int64_t account : invited) tell(account);
}

void Parties::end_deserted() {
    const auto plays = [this](const Member& member) { return !presence_.pastime(member.account).empty(); };
    std::erase_if(parties_, [&](const auto& party) {
        if (!party->ends_at) return false;
        // As long as someone races or trains, each beat pushes the end a minute ahead. If that was
        // last seen at 500'000, the party ends at 560'000 unless somebody joins the world before.
        if (std::ranges::any_of(party->members, plays)) party->ends_at = world_.now() + deserted_msec;
        return world_.now() >= party->ends_at;
    });
}

void Parties::tell_how_they_fare() {
    if (fared_.empty() || world_.now() < tells_at_) return;
    tells_at_ = world_.now() + news_msec;
    // The set is emptied before anybody is told, so a change noted meanwhile waits for the next
    // round. A party with several changed members is told once, and accounts without a party drop
    // out.
    const std::set<std::int64_t> fared = std::exchange(fared_, {});
    for (const auto& party : parties_)
        if (std::ranges::any_of(party->members, [&](const Member& each) { return fared.contains(each.account); }))
            tell(*party);
}

// The pointer outlasts additions to parties_, since each party is held by its own unique_ptr, but
// not the erasing of that party. The first match is taken, which relies on an account being in one
// party at most.
Parties::Party* Parties::party_of(std::int64_t account) {
    for (const auto& party : parties_)
        if (party->find(account)) return party.get();
    return nullptr;
}

void Parties::tell(const Party& party) {
    for (const Member& member : party.members) tell(member.account);
}

void Parties::tell(std::int64_t account) {
    const Visitor* visitor = world_.visitor_of(account);
    if (!visitor) return;
    using engine::Json;
    Json names = Json::array(), members = Json::array(), requests = Json::array();
    if (Party* party = party_of(account)) {
        for (Member& member : party->members) {
            const Fighter* fighter = fighters_.find(member.account);
            // Without a fighter the member keeps the values last seen, so the others go on seeing
            // them while that member is away.
            if (fighter)
                std::tie(member.health, member.max_health, member.mana) =
                    std::tuple(fighter->health, fighter->max_health, fighter->mana);
            const Point at = fighter ? fighters_.place_of(*fighter) : Point();
            const game::Place* place = fighter ? places_.within({at.x, at.y, at.z}) : nullptr;
            names.push_back({{"actorId", fighter ? fighter->actor : ""}, {"name", member.name}});
            // Health is rounded up and mana down: 0.4 health shows as 1 rather than as none, and
            // 9.7 mana shows as 9, no more than there is.
            members.push_back({{"self", member.account == account},
                               {"name", member.name},
                               {"online", presence_.is_here(member.account)},
                               {"pastime", presence_.pastime(member.account)},
                               {"place", place ? place->id : ""},
                               {"health", std::ceil(member.health)},
                               {"maxHealth", member.max_health},
                               {"mana", std::floor(member.mana)},
                               {"maxMana", fighters_.most_mana()}});
        }
    }
    for (const Invitation& invitation : invitations_)
        if (invitation.to == account && names.empty())  // whoever has a party can't accept
            requests.push_back(
                {{"id", invitation.id}, {"kind", "party"}, {"incoming", true}, {"name", invitation.name}});
    const Json social = {{"party", names}, {"requests", requests}}, party = {{"members", members}};
    world_.tables.social.put({{visitor->actor, engine::write_json(social)}});
    world_.tables.parties.put({{visitor->actor, engine::write_json(party)}});
}

}  // namespace local_world
