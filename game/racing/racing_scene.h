#pragma once
// The race beside the world: one waits for others in a lobby, drives, and returns with what was earned. Meanwhile the
// connection to the city is parked; it still carries requests and the way back.
#include "game/entry/entry_flow.h"
#include "game/racing/race_hud.h"
#include "game/racing/race_sounds.h"
#include "game/racing/race_view.h"
#include "game/sound/map_playlist.h"
#include "game/sound/sounds.h"
#include "game/ui/sheet.h"

namespace game {

struct RacingParts {
    Course course;
    int course_revision = 0;
    ChaseCamera camera;
    RaceScenery scenery;
    std::shared_ptr<Wardrobe> wardrobe;

    static engine::Task<engine::Result<std::shared_ptr<const RacingParts>>> load(engine::Services& services);
};

class RacingScene final : public ConnectedScene {
public:
    RacingScene(engine::Services& services, const Interface& interface, Sounds& sounds, EntryFlow& entry_flow,
                std::shared_ptr<const RacingParts> parts);

    void enter() override;
    void leave() override;
    void update(double dt) override;
    void draw(engine::Painter& painter) override;
    bool early_input(const engine::InputEvent& event) override;
    void notice(engine::HostNotice notice) override;

    const RaceMatch* match() const { return match_.get(); }  // null in the lobby

private:
    engine::Task<> ask(std::string action, engine::Json body, std::string waiting);  // of the lobby
    engine::Task<> cancel_and_return();
    engine::Task<> leave_match();
    void show_trip(const engine::Json& reply);
    void say(std::string status);
    void enter_match(std::string id);
    void return_to_world();
    void lay_out();
    void look();      // at the own car and all others
    void look_out();  // of the lobby, cruising along the empty road

    engine::Services& services_;
    const Interface& interface_;
    EntryFlow& entry_flow_;
    const std::shared_ptr<const RacingParts> parts_;
    std::unique_ptr<WorldConnection> connection_;
    RaceView view_;
    Sounds& sounds_;
    RaceSounds race_sounds_;
    std::unique_ptr<MapPlaylist> music_;

    engine::Owned<Sheet> lobby_;
    engine::Button *join_ = nullptr, *cancel_ = nullptr;
    RaceHud hud_;
    Pedals pedals_;
    std::unique_ptr<RaceMatch> match_;
    std::optional<Car> own_;  // as it is shown in this frame; none until a match says where it stands
    RaceView::Moment seen_;
    std::optional<double> heading_;  // of the camera behind the own car
    engine::Connection resized_;

    std::string phase_;           // of the trip: empty, "queued", "away" or "complete"
    std::optional<double> poll_;  // when to ask again
    bool busy_ = false, returning_ = false, focused_ = true;
    double seconds_ = 0;
    engine::Epoch asked_;  // moves on with each question to the lobby
    engine::Tasks tasks_;
};

void add_racing(engine::Services& services, const Interface& interface, Sounds& sounds, EntryFlow& entry_flow);

}  // namespace game
