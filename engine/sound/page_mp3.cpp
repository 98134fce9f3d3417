// In a browser the page unpacks MP3 before the mixer gets it (engine/web/web_speaker.h).
#include "engine/sound/decoder.h"

namespace engine {

DecoderRef decode_mp3(ByteView) { return nullptr; }

}  // namespace engine
