#pragma once
// Gives one voice the sound of a clip that doesn't lie unpacked in memory. It is opened on the main thread and then
// read by the mixer, so reading neither waits nor takes memory.
#include "engine/sound/clip.h"

namespace engine {

class Decoder {
public:
    virtual ~Decoder() = default;
    virtual void seek(std::int64_t frame) = 0;
    virtual int read(float* stereo, int frames) = 0;  // fewer than asked for: there is no more
};
using DecoderRef = std::shared_ptr<Decoder>;

DecoderRef open_decoder(const Clip& clip);  // null: the clip needs none, or can't be decoded here
ClipRef unpack(const ClipRef& clip);        // so that playing it costs nothing

// What a file tells of itself, and who plays it. The file must outlive the decoder.
Result<Clip> read_vorbis(ByteView file);
DecoderRef decode_vorbis(ByteView file);
Result<Clip> read_mp3(ByteView file);
DecoderRef decode_mp3(ByteView file);  // null in a browser, whose page unpacks such files

}  // namespace engine
