#pragma once
// The current scene, scenes that load in the background, what waits for the end of the frame, and the end of all.
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/app/scene.h"
#include "engine/base/result.h"
#include "engine/base/task.h"

namespace engine {

// A scene on its way. The loader works in slices between frames and reports how far it is.
class SceneLoad {
public:
    enum class Status { loading, ready, failed };
    Status status() const { return status_; }
    double progress() const { return progress_; }  // 0 to 1, never back
    const std::string& problem() const { return problem_; }
    std::unique_ptr<Scene> take() { return std::move(scene_); }  // once, when ready

    void report(double progress) { progress_ = std::max(progress_, progress); }  // for loaders
    void finish(std::unique_ptr<Scene> scene);
    void fail(std::string problem);  // which goes to the output, too

private:
    Status status_ = Status::loading;
    double progress_ = 0;
    std::string problem_;
    std::unique_ptr<Scene> scene_;
};

class Stage {
public:
    // Loaders are registered by scene path; each is a task that ends in finish() or fail().
    using Loader = std::function<Task<>(SceneLoad&)>;
    void add_loader(std::string path, Loader loader);

    // Null for an unknown path. The load ends with its last holder.
    std::shared_ptr<SceneLoad> load(std::string_view path);

    Scene* current() const { return current_.get(); }
    void show(std::unique_ptr<Scene> scene);  // at once; the old one is left, and freed at the end of the frame

    // Draws a picture that nobody sees, beneath that of the next frame. What a scene will draw is on the graphics card
    // then, before the scene is shown.
    void rehearse(std::unique_ptr<const DrawList> picture) { rehearsals_.push_back(std::move(picture)); }
    std::vector<std::unique_ptr<const DrawList>> take_rehearsals() { return std::exchange(rehearsals_, {}); }

    void at_frame_end(std::function<void()> call);  // in order of asking
    void end_frame();                               // called by the application

    std::function<void()> on_close_request;  // the player closes the window; in place of ending the program
    void want_close() { on_close_request ? on_close_request() : close(); }
    void close() { closed_ = true; }  // the program ends after this frame
    bool closed() const { return closed_; }

    bool hurries = false;  // nobody plays yet: all that answers bring goes on between frames, too

private:
    std::map<std::string, Loader, std::less<>> loaders_;
    std::unique_ptr<Scene> current_;
    std::vector<std::unique_ptr<Scene>> left_;
    std::vector<std::function<void()>> frame_end_;
    std::vector<std::unique_ptr<const DrawList>> rehearsals_;
    bool closed_ = false;
};

}  // namespace engine
