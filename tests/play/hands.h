#pragma once
// What people do at a game, be it a program of its own or a page in a browser.
#include "engine/app/player.h"

namespace test {

class Hands {
public:
    virtual ~Hands() = default;
    virtual void press(engine::Key key) = 0;
    virtual void release(engine::Key key) = 0;
    virtual void drink() = 0;  // health
    virtual void frame() = 0;  // lets the game go on for a moment
    virtual void picture(const std::filesystem::path& file) = 0;
    void tap(engine::Key key) { press(key), release(key); }
};

class ProgramHands final : public Hands {
public:
    explicit ProgramHands(engine::Player& player) : player_(player) {}
    void press(engine::Key key) override { player_.press(key); }
    void release(engine::Key key) override { player_.release(key); }
    void drink() override { player_.click("Health potion"); }
    void frame() override { player_.frame(); }
    void picture(const std::filesystem::path& file) override { player_.picture(file); }

private:
    engine::Player& player_;
};

// A guest in a browser of its own, which goes with this object.
class BrowserHands final : public Hands {
public:
    explicit BrowserHands(const std::string& url);
    ~BrowserHands() override;
    BrowserHands(const BrowserHands&) = delete;
    BrowserHands& operator=(const BrowserHands&) = delete;

    void press(engine::Key key) override;
    void release(engine::Key key) override;
    void drink() override;
    void frame() override {}
    void picture(const std::filesystem::path& file) override;
    void click(engine::Vec2 at);  // of a page of 1280 × 720
    void type(std::string_view text);

private:
    void say(const std::string& step);
    std::FILE* steps_;  // to the program that leads the browser
};

}  // namespace test
