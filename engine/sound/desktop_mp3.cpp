// Plays MP3 by the packaged decoder.
#include <mpg123.h>

#include <cstring>

#include "engine/sound/decoder.h"

namespace engine {
namespace {

class Mp3Decoder final : public Decoder {
public:
    explicit Mp3Decoder(ByteView file) : file_(file) {
        mpg123_param(handle_.get(), MPG123_ADD_FLAGS, MPG123_QUIET | MPG123_SKIP_ID3V2, 0);
        mpg123_param(handle_.get(), MPG123_REMOVE_FLAGS, MPG123_GAPLESS, 0);  // as many frames as were counted
        mpg123_replace_reader_handle(handle_.get(), read_file, seek_file, nullptr);
    }

    // Everything is found and made here that playing needs.
    bool open(int rate) {
        mpg123_handle* handle = handle_.get();
        mpg123_format_none(handle);
        mpg123_format(handle, rate, MPG123_STEREO, MPG123_ENC_FLOAT_32);
        float first[2];
        return mpg123_open_handle(handle, this) == MPG123_OK && mpg123_scan(handle) == MPG123_OK && read(first, 1) == 1;
    }

    void seek(std::int64_t frame) override { mpg123_seek(handle_.get(), static_cast<off_t>(frame), SEEK_SET); }

    int read(float* stereo, int frames) override {
        constexpr std::size_t frame_size = 2 * sizeof(float);
        const std::size_t wanted = static_cast<std::size_t>(frames) * frame_size;
        std::size_t done = 0;
        for (int state = MPG123_OK; done < wanted && (state == MPG123_OK || state == MPG123_NEW_FORMAT);) {
            std::size_t part = 0;
            state = mpg123_read(handle_.get(), reinterpret_cast<unsigned char*>(stereo) + done, wanted - done, &part);
            done += part;
        }
        return static_cast<int>(done / frame_size);
    }

private:
    static ssize_t read_file(void* decoder, void* to, std::size_t size) {
        auto& self = *static_cast<Mp3Decoder*>(decoder);
        size = std::min(size, self.file_.size() - self.at_);
        std::memcpy(to, self.file_.data() + self.at_, size);
        self.at_ += size;
        return static_cast<ssize_t>(size);
    }
    static off_t seek_file(void* decoder, off_t offset, int from) {
        auto& self = *static_cast<Mp3Decoder*>(decoder);
        const std::size_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? self.at_ : self.file_.size();
        const off_t at = static_cast<off_t>(start) + offset;
        if (at < 0 || at > static_cast<off_t>(self.file_.size())) return -1;
        self.at_ = static_cast<std::size_t>(at);
        return at;
    }

    const ByteView file_;
    std::size_t at_ = 0;
    const std::unique_ptr<mpg123_handle, decltype(&mpg123_delete)> handle_{mpg123_new(nullptr, nullptr), mpg123_delete};
};

}  // namespace

DecoderRef decode_mp3(ByteView file) {
    const auto clip = read_mp3(file);
    const auto decoder = std::make_shared<Mp3Decoder>(file);
    return clip && decoder->open(clip->rate) ? decoder : nullptr;
}

}  // namespace engine
