#pragma once
// Plays any clip of the own character's body, on the spot and for its game master alone: the world neither hears of it
// nor casts anything. What the character wears may change meanwhile; then it begins anew.
#include "game/avatar/avatar.h"
#include "game/masters/gate.h"

namespace game {

class ClipPlayer {
public:
    // The facings that it offers, by name; one that isn't among them becomes "right".
    ClipPlayer(const MasterGate& gate, const Avatar& avatar, std::vector<std::string> facings);

    bool open(Facing facing);  // as the screen shows it; false: there is nothing to play, or not for this player
    void close();
    bool active() const { return active_; }
    void tick(double dt);

    bool select(std::string_view name);  // plays it from its start
    void look(Facing facing);
    void seek(double seconds);  // and rests there
    void replay();
    void set_playing(bool playing);  // from the start, where it has ended
    void set_looping(bool looping) { looping_ = looping; }
    void set_speed(double speed) { speed_ = speed; }

    const std::vector<std::string>& names() const { return names_; }  // sorted
    const std::string& selected() const { return selected_; }
    const SpriteClip* clip() const;  // null where nobody has drawn it from this side
    Facing facing() const { return facing_; }
    double seconds() const { return seconds_; }
    bool playing() const { return playing_; }
    bool looping() const { return looping_; }
    int revision() const { return revision_; }  // rises with each new list of names
    std::optional<Pose> pose() const;           // nothing: as it is anyway

private:
    void refresh();

    const MasterGate& gate_;
    const Avatar& avatar_;
    const std::vector<std::string> facings_;
    bool active_ = false, playing_ = true, looping_ = true;
    double seconds_ = 0, speed_ = 1;
    Facing facing_ = Facing::right;
    std::string selected_;
    std::vector<std::string> names_;
    std::shared_ptr<const SpritePackage> body_;
    std::optional<std::uint32_t> look_;  // that the list is of
    int revision_ = 0;
};

}  // namespace game
