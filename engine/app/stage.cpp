#include "engine/app/stage.h"

#include "engine/base/output.h"

namespace engine {

void SceneLoad::finish(std::unique_ptr<Scene> scene) {
    if (status_ != Status::loading) return;
    check(scene != nullptr, "a finished load has a scene");
    scene_ = std::move(scene);
    progress_ = 1;
    status_ = Status::ready;
}

void SceneLoad::fail(std::string problem) {
    if (status_ != Status::loading) return;
    problem_ = std::move(problem);
    status_ = Status::failed;
    print_line(problem_);
}

void Stage::add_loader(std::string path, Loader loader) {
    loaders_.insert_or_assign(std::move(path), std::move(loader));
}

std::shared_ptr<SceneLoad> Stage::load(std::string_view path) {
    const auto loader = loaders_.find(path);
    if (loader == loaders_.end()) return nullptr;
    struct Running {
        SceneLoad load;
        Tasks tasks;  // ends with the last holder
    };
    auto running = std::make_shared<Running>();
    running->tasks.start(loader->second(running->load));
    return {running, &running->load};
}

void Stage::show(std::unique_ptr<Scene> scene) {
    if (current_) {
        current_->leave();
        left_.push_back(std::move(current_));
    }
    current_ = std::move(scene);
    if (current_) current_->enter();
}

void Stage::at_frame_end(std::function<void()> call) { frame_end_.push_back(std::move(call)); }

void Stage::end_frame() {
    // What is asked for meanwhile runs too, after what was asked for before.
    for (std::size_t i = 0; i < frame_end_.size(); ++i) {
        const auto call = std::move(frame_end_[i]);
        call();
    }
    frame_end_.clear();
    const auto freed = std::exchange(left_, {});
}

}  // namespace engine
