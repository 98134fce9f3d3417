/*
 * Encodes samples as one Ogg Vorbis file and hands it back as a string. They enter the encoder in
 * parts and leave it block by block as packets, and the stream gathers these into pages, which are
 * appended to the file. The encoder's objects are built one upon another, so they are cleared in
 * the opposite order. The first channel's length counts for all, so none may be shorter.
 */
#include "art/synth/vorbis.h"

#include <vorbis/vorbisenc.h>

namespace sound {

std::string as_vorbis(const std::vector<const Mono*>& channels, const VorbisForm& form) {
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
    vorbis_info_init(&info);
    // Where the encoder refuses the form, the caller gets an empty string.
    if (vorbis_encode_init_vbr(&info, static_cast<long>(channels.size()), form.rate, form.quality)) return {};
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, 1);

    std::string file;
    ogg_page page;
    const auto write = [&file, &page] {
        file.append(reinterpret_cast<const char*>(page.header), static_cast<std::size_t>(page.header_len));
        file.append(reinterpret_cast<const char*>(page.body), static_cast<std::size_t>(page.body_len));
    };
    ogg_packet head[3];
    vorbis_analysis_headerout(&state, &comment, &head[0], &head[1], &head[2]);
    // The headers are flushed at once, since Ogg Vorbis wants the sound to begin on a fresh page.
    for (ogg_packet& packet : head) ogg_stream_packetin(&stream, &packet);
    while (ogg_stream_flush(&stream, &page)) write();

    // The stream's last packet says where it really ends.
    constexpr std::size_t part = 4096;
    const std::size_t size = channels.front()->size();
    bool done = false;
    // Packets come out later than their samples go in, so up to five further parts push the last
    // ones through.
    for (std::size_t at = 0; !done && at < size + 5 * part; at += part) {
        float** room = vorbis_analysis_buffer(&state, part);
        for (std::size_t channel = 0; channel < channels.size(); ++channel)
            for (std::size_t i = at; i < at + part; ++i)
                room[channel][i - at] = i < size || form.loops ? (*channels[channel])[i % size] : 0;
        vorbis_analysis_wrote(&state, part);
        while (!done && vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (!done && vorbis_bitrate_flushpacket(&state, &packet)) {
                // Of 10,000 samples, a packet ending at 10,240 is marked as ending at 10,000, and
                // players drop the surplus.
                if (packet.granulepos >= static_cast<ogg_int64_t>(size)) {
                    packet.granulepos = static_cast<ogg_int64_t>(size);
                    packet.e_o_s = 1;
                    done = true;
                }
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) write();
            }
        }
    }
    while (ogg_stream_flush(&stream, &page)) write();
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}

}  // namespace sound
