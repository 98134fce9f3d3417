#pragma once
// What every part of the game may need from around it, passed in once. Tests put scripted forms here.
#include "engine/app/display.h"
#include "engine/base/clock.h"
#include "engine/base/laps.h"
#include "engine/base/random.h"
#include "engine/base/task.h"
#include "engine/files/files.h"
#include "engine/host/host.h"
#include "engine/net/http.h"
#include "engine/net/websocket.h"
#include "engine/sound/sound.h"

namespace engine {

class Stage;
class Ui;

// What differs between a desktop, a browser and a test.
struct Machine {
    const Clock& clock;
    Random& random;
    Scheduler& scheduler;
    const Package& package;
    UserFiles& user_files;
    Http& http;
    WebSockets& web_sockets;
    Host& host;
    Speaker& speaker;
};

struct Services : Machine {
    Ui& ui;            // the control tree: windows, layers, focus
    Stage& stage;      // the current scene, background loading, the end of the frame
    Display& display;  // how the canvas lies in the window
    const HeldKeys& keys;
    Sound& sound;  // buses and voices
    Laps& laps;
};

}  // namespace engine
