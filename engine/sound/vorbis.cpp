// Ogg Vorbis. A packet holds the spectrum of one block; blocks overlap, and one fades into the next.
//
// Songs come from strangers, and the packaged decoders believe them: with a few hundred bytes they write where nothing
// is theirs, or take all memory. This one looks at every number before it goes by it.
#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>

#include "engine/sound/decoder.h"
#include "engine/sound/fourier.h"
#include "engine/sound/ogg.h"
#include "engine/sound/vorbis_parts.h"

namespace engine {
namespace {

constexpr std::size_t largest_header = 1 << 30, largest_sound = 1 << 16;  // bytes of a packet

// What stands at the start of the file.
struct Headers {
    struct Mapping {
        struct Part {
            std::size_t floor = 0, residue = 0;
        };
        std::vector<std::array<std::size_t, 2>> coupled;  // channels: the second tells how it differs from the first
        std::array<std::size_t, 2> part_of{};             // by channel
        std::vector<Part> parts;
    };
    struct Mode {
        bool is_long = false;
        std::size_t mapping = 0;
    };

    bool read(OggPackets& packets);
    const Mode* mode_of(ByteView packet) const;  // null: it holds no sound
    std::size_t size_of(const Mode& mode) const { return sizes[mode.is_long]; }

    int rate = 0;
    std::size_t channels = 0;
    std::array<std::size_t, 2> sizes{};  // of short and long blocks, in frames
    std::vector<CodeBook> books;
    std::vector<Floor> floors;
    std::vector<Residue> residues;
    std::vector<Mapping> mappings;
    std::vector<Mode> modes;

private:
    bool read_sizes(ByteView packet);
    bool read_setup(ByteView packet);
    bool read_mapping(Bits& bits, Mapping& mapping) const;
};

bool Headers::read(OggPackets& packets) {
    Bytes packet;
    return packets.next(packet, largest_header) && read_sizes(packet) &&
           packets.next(packet, 0) &&  // for people: titles and comments
           packets.next(packet, largest_header) && read_setup(packet);
}

bool Headers::read_sizes(ByteView packet) {
    constexpr std::string_view start("\1vorbis\0\0\0\0", 11);  // and its only version
    if (!text_view(packet).starts_with(start)) return false;
    Bits bits(packet.subspan(start.size()));
    channels = bits.take(8);
    rate = static_cast<int>(bits.take(32));
    bits.skip(3 * 32);  // how long a second of it is
    for (std::size_t& size : sizes) size = std::size_t{1} << bits.take(4);
    return !bits.over() && (channels == 1 || channels == 2) && 64 <= sizes[0] && sizes[0] <= sizes[1] &&
           sizes[1] <= 8192;
}

bool Headers::read_setup(ByteView packet) {
    constexpr std::string_view start = "\5vorbis";
    if (!text_view(packet).starts_with(start)) return false;
    Bits bits(packet.subspan(start.size()));
    const auto all = [&bits](auto& list, int width, auto read) {  // before them stands how many there are, less one
        const std::size_t count = bits.take(width) + 1;
        list.reserve(count);
        while (list.size() < count)
            if (!read(list.emplace_back()) || bits.over()) return false;
        return true;
    };
    std::size_t room = 1 << 18;  // several times what encoders need
    std::vector<bool> unused;
    return all(books, 8, [&](CodeBook& book) { return book.read(bits, room); }) &&
           all(unused, 6, [&](auto&&) { return bits.take(16) == 0; }) &&
           all(floors, 6, [&](Floor& floor) { return floor.read(bits, books); }) &&
           all(residues, 6, [&](Residue& residue) { return residue.read(bits, books); }) &&
           all(mappings, 6, [&](Mapping& mapping) { return read_mapping(bits, mapping); }) &&
           all(modes, 6, [&](Mode& mode) {
               mode.is_long = bits.take(1) == 1;
               const bool known = bits.take(32) == 0;
               mode.mapping = bits.take(8);
               return known && mode.mapping < mappings.size();
           });
}

bool Headers::read_mapping(Bits& bits, Mapping& mapping) const {
    if (bits.take(16) != 0) return false;
    mapping.parts.resize(bits.take(1) == 1 ? bits.take(4) + 1 : 1);
    if (bits.take(1) == 1) mapping.coupled.resize(bits.take(8) + 1);
    for (auto& [first, second] : mapping.coupled) {
        const int width = channels == 1 ? 0 : 1;
        first = bits.take(width), second = bits.take(width);
        if (first == second) return false;
    }
    if (bits.take(2) != 0) return false;
    for (std::size_t i = 0; mapping.parts.size() > 1 && i < channels; ++i) {
        mapping.part_of[i] = bits.take(4);
        if (mapping.part_of[i] >= mapping.parts.size()) return false;
    }
    for (Mapping::Part& part : mapping.parts) {
        bits.skip(8);
        part.floor = bits.take(8), part.residue = bits.take(8);
        if (part.floor >= floors.size() || part.residue >= residues.size()) return false;
    }
    return true;
}

const Headers::Mode* Headers::mode_of(ByteView packet) const {
    if (packet.empty() || packet[0] % 2 == 1) return nullptr;
    const std::size_t mode = packet[0] / 2 % std::bit_ceil(modes.size());
    return mode < modes.size() ? &modes[mode] : nullptr;
}

class VorbisDecoder final : public Decoder {
public:
    explicit VorbisDecoder(ByteView file) : packets_(file) {}

    bool open();
    Clip clip() const {
        return {.rate = headers_.rate, .channels = static_cast<int>(headers_.channels), .frames = length_};
    }
    void seek(std::int64_t frame) override;
    int read(float* stereo, int frames) override;

private:
    struct Channel {
        std::vector<float> spectrum;     // and then half of the block's wave, from which the rest follows
        std::vector<float> tail, ready;  // the last block's second half; what comes next
        std::optional<Floor::Heights> heights;
    };
    struct Mark {  // a packet, and which frame is in the middle of its block
        OggPackets packets;
        std::int64_t middle;
    };

    void find_marks();
    bool next_block();
    void decode(const Headers::Mapping& mapping, Bits& bits, std::size_t half);
    void join(Channel& channel, std::size_t size) const;

    OggPackets packets_;
    Bytes packet_;
    Headers headers_;
    std::vector<Cosines> cosines_;  // for short and long blocks, as all pairs here
    std::array<std::vector<float>, 2> fades_;
    std::vector<Mark> marks_;
    std::int64_t length_ = 0;

    std::vector<Channel> channels_;
    std::int64_t at_ = 0, wanted_ = 0;   // frames; nobody hears those before the wanted one
    std::size_t taken_ = 0, ready_ = 0;  // frames of what is ready
    std::size_t last_size_ = 0;          // of a block; 0: there was none
};

bool VorbisDecoder::open() {
    if (!headers_.read(packets_)) return false;
    for (std::size_t i = 0; i < 2; ++i) {
        const std::size_t half = headers_.sizes[i] / 2;
        cosines_.emplace_back(half);
        for (std::size_t frame = 0; frame < half; ++frame) {
            constexpr double quarter_turn = std::numbers::pi / 2;
            const double part = std::sin((static_cast<double>(frame) + 0.5) / static_cast<double>(half) * quarter_turn);
            fades_[i].push_back(static_cast<float>(std::sin(part * part * quarter_turn)));
        }
    }
    const std::size_t most = headers_.sizes[1] / 2;
    channels_.resize(headers_.channels);
    for (Channel& channel : channels_)
        for (std::vector<float>* frames : {&channel.spectrum, &channel.tail, &channel.ready}) frames->resize(most);
    for (Residue& residue : headers_.residues) residue.make_room(channels_.size() * most);
    packet_.reserve(largest_sound);
    find_marks();
    seek(0);
    return true;
}

// Sound reaches from the middle of one block to that of the next, but ends where the file says.
void VorbisDecoder::find_marks() {
    constexpr std::size_t apart = 16;  // packets
    std::size_t count = 0, last = 0;
    for (OggPackets here = packets_; packets_.next(packet_, 1); here = packets_) {
        const Headers::Mode* mode = headers_.mode_of(packet_);
        if (!mode) continue;
        const std::size_t size = headers_.size_of(*mode);
        if (last > 0) length_ += static_cast<std::int64_t>((last + size) / 4);
        if (count++ % apart == 0) marks_.push_back({here, length_});
        last = size;
    }
    if (const std::int64_t end = packets_.page_time(); end > 0) length_ = std::min(length_, end);
}

void VorbisDecoder::seek(std::int64_t frame) {
    const auto mark =
        std::find_if(marks_.rbegin(), marks_.rend(), [&](const Mark& each) { return each.middle <= frame; });
    if (mark == marks_.rend()) return;
    packets_ = mark->packets;
    at_ = mark->middle;
    wanted_ = frame;
    taken_ = ready_ = last_size_ = 0;
}

int VorbisDecoder::read(float* stereo, int frames) {
    int done = 0;
    while (done < frames && at_ < length_) {
        if (taken_ == ready_ && !next_block()) break;
        const bool heard = at_ >= wanted_;
        const std::int64_t most = heard ? std::min<std::int64_t>(frames - done, length_ - at_) : wanted_ - at_;
        const std::size_t count = std::min(static_cast<std::size_t>(most), ready_ - taken_);
        const float *left = channels_.front().ready.data() + taken_, *right = channels_.back().ready.data() + taken_;
        for (std::size_t i = 0; heard && i < count; ++i, ++done)
            stereo[2 * done] = left[i], stereo[2 * done + 1] = right[i];
        taken_ += count;
        at_ += static_cast<std::int64_t>(count);
    }
    return done;
}

bool VorbisDecoder::next_block() {
    const Headers::Mode* mode = nullptr;
    while (!mode) {
        if (!packets_.next(packet_, largest_sound)) return false;
        mode = headers_.mode_of(packet_);
    }
    Bits bits(packet_);
    bits.skip(1 + static_cast<std::size_t>(std::bit_width(headers_.modes.size() - 1)));
    if (mode->is_long) bits.skip(2);  // how long its neighbours are
    const std::size_t size = headers_.size_of(*mode);
    decode(headers_.mappings[mode->mapping], bits, size / 2);
    for (Channel& channel : channels_) {
        cosines_[mode->is_long].transform(std::span(channel.spectrum).first(size / 2));
        join(channel, size);
    }
    taken_ = 0;
    ready_ = last_size_ > 0 ? (last_size_ + size) / 4 : 0;
    last_size_ = size;
    return true;
}

void VorbisDecoder::decode(const Headers::Mapping& mapping, Bits& bits, std::size_t half) {
    std::array<bool, 2> sounds{};
    for (std::size_t i = 0; i < channels_.size(); ++i) {
        Channel& channel = channels_[i];
        std::fill_n(channel.spectrum.begin(), half, 0.f);
        channel.heights = headers_.floors[mapping.parts[mapping.part_of[i]].floor].decode(bits, headers_.books);
        sounds[i] = channel.heights.has_value();
    }
    for (const auto& [first, second] : mapping.coupled)
        sounds[first] = sounds[second] = sounds[first] || sounds[second];

    for (std::size_t part = 0; part < mapping.parts.size(); ++part) {
        Residue& residue = headers_.residues[mapping.parts[part].residue];
        std::array<std::span<float>, 2> spectra;
        std::size_t count = 0;
        bool any = false;
        for (std::size_t i = 0; i < channels_.size(); ++i) {
            if (mapping.part_of[i] != part || !(sounds[i] || residue.interleaved())) continue;
            spectra[count++] = std::span(channels_[i].spectrum).first(half);
            any |= sounds[i];
        }
        if (any) residue.decode(bits, headers_.books, std::span(spectra).first(count));
    }

    for (auto pair = mapping.coupled.rbegin(); pair != mapping.coupled.rend(); ++pair)
        for (std::size_t i = 0; i < half; ++i) {
            float &first = channels_[(*pair)[0]].spectrum[i], &second = channels_[(*pair)[1]].spectrum[i];
            const float whole = first, apart = first > 0 ? second : -second;
            if (second <= 0) first = whole + apart;
            second = second > 0 ? whole - apart : whole;
        }
    for (std::size_t i = 0; i < channels_.size(); ++i) {
        const std::span<float> spectrum = std::span(channels_[i].spectrum).first(half);
        if (const auto& heights = channels_[i].heights)
            headers_.floors[mapping.parts[mapping.part_of[i]].floor].apply(*heights, spectrum);
        else
            std::fill(spectrum.begin(), spectrum.end(), 0.f);
    }
}

// The transform gives the middle half of a block's wave, which its outer quarters mirror. From the middle of the last
// block to that of this one, the two overlap as far as the shorter reaches.
void VorbisDecoder::join(Channel& channel, std::size_t size) const {
    constexpr float loudest =
        100;  // of nonsense nothing is heard; what isn't even a number would never leave the mixer
    const std::vector<float>& wave = channel.spectrum;
    const std::size_t quarter = size / 4, before = last_size_ / 4;
    if (before > 0) {
        const std::vector<float>& fade = fades_[std::min(size, last_size_) == headers_.sizes[1]];
        const std::size_t start = before - fade.size() / 2, end = start + fade.size();
        for (std::size_t i = 0; i < before + quarter; ++i) {
            float sound = i < end ? channel.tail[i] : 0;
            if (i >= start) {
                const std::size_t here = i + quarter - before;
                const float next = here < quarter ? wave[quarter + here] : -wave[3 * quarter - 1 - here];
                sound = i < end ? sound * fade[end - 1 - i] + next * fade[i - start] : next;
            }
            channel.ready[i] = std::abs(sound) < loudest ? sound : 0;
        }
    }
    for (std::size_t i = 0; i < quarter; ++i) {
        channel.tail[i] = -wave[quarter - 1 - i];
        channel.tail[quarter + i] = -wave[i];
    }
}

}  // namespace

Result<Clip> read_vorbis(ByteView file) {
    VorbisDecoder decoder(file);
    if (!decoder.open()) return Error{"a damaged Ogg Vorbis file"};
    return decoder.clip();
}

DecoderRef decode_vorbis(ByteView file) {
    const auto decoder = std::make_shared<VorbisDecoder>(file);
    return decoder->open() ? decoder : nullptr;
}

}  // namespace engine
