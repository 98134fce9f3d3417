#pragma once
// The way from one scene to the next, behind pictures and tips. It carries the connection, which goes on meanwhile, and
// gives it to the next scene before that enters. Where that scene can't be loaded, the player may go back to the
// welcome screen.
#include "engine/app/services.h"
#include "engine/app/stage.h"
#include "engine/ui/window.h"
#include "game/entry/connected_scene.h"
#include "game/entry/entry_flow.h"
#include "game/entry/loading_tips.h"
#include "game/entry/login_gallery.h"
#include "game/ui/interface.h"

namespace game {

class SceneHandOver final : public engine::Scene {
public:
    // `scene` is a path that the stage can load into a ConnectedScene.
    SceneHandOver(engine::Services& services, const Interface& interface, std::string scene,
                  std::unique_ptr<WorldConnection> connection, EntryFlow& entry_flow);

    void enter() override;
    void leave() override;
    void update(double dt) override;
    void notice(engine::HostNotice notice) override;

private:
    void open();
    void fail();

    engine::Services& services_;
    const Interface& interface_;
    const std::string scene_;
    std::unique_ptr<WorldConnection> connection_;
    EntryFlow& entry_flow_;
    engine::Owned<engine::Layer> layer_;
    LoginGallery* gallery_ = nullptr;
    LoadingTips* tips_ = nullptr;
    std::shared_ptr<engine::SceneLoad> load_;
    bool failed_ = false, seen_ = false;
};

}  // namespace game
