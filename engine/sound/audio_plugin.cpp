#include "engine/sound/audio_plugin.h"

namespace engine {

AudioPlugin* device_audio_plugin() { return nullptr; }  // neither desktops nor browsers do

}  // namespace engine
