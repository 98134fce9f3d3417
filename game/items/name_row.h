#pragma once
// The character's name, which nobody else has. Guests see theirs; whoever is registered may change it.
#include "engine/ui/button.h"
#include "engine/ui/containers.h"
#include "engine/ui/text_field.h"
#include "game/ui/inquiry.h"

namespace game {

struct NamingPolicy {
    std::string endpoint;
    std::size_t max_length = 0;
    static engine::Result<NamingPolicy> load(const engine::Package& package);
};

class NameRow final : public engine::Box {
public:
    NameRow(WorldConnection& connection, const NamingPolicy& policy);
    // All in a column; the hint below, and no room for the caption; the hint below; all in a line.
    enum class Room : std::uint8_t { little, narrow, usual, wide };
    void fit(Room room);

private:
    engine::Task<> load_name();
    engine::Task<> save_name();
    void show_save();

    WorldConnection& connection_;
    const NamingPolicy& policy_;
    engine::Box* row_;  // all but the hint
    engine::Label* caption_;
    engine::LineEdit* name_;
    engine::Button* save_;
    engine::Label* hint_;
    std::string current_name_;
    Room room_ = Room::usual;
    std::optional<Inquiry> inquiry_;
    engine::Tasks tasks_;
};

}  // namespace game
