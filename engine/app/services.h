#pragma once
// What every part of the game may need from around it, passed in once. Tests put scripted forms here.
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/task.h"
#include "engine/files/files.h"
#include "engine/host/host.h"
#include "engine/net/http.h"
#include "engine/net/websocket.h"

namespace engine {

class Stage;
class Ui;

struct Services {
    const Clock& clock;
    Random& random;
    Scheduler& scheduler;
    const Package& package;
    UserFiles& user_files;
    Http& http;
    WebSockets& web_sockets;
    Host& host;
    Ui& ui;        // the control tree: windows, layers, focus
    Stage& stage;  // the current scene, background loading, the end of the frame
};

}  // namespace engine
