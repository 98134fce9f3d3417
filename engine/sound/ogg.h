#pragma once
// The packets of an Ogg file. They lie in parts on its pages, and the last part of each is shorter than the others.
// A copy goes on from the same place by itself.
#include "engine/base/bytes.h"

namespace engine {

class OggPackets {
public:
    explicit OggPackets(ByteView file) : file_(file) {}

    bool next(Bytes& packet, std::size_t most);  // what is beyond so many bytes is left out; false: there is no other
    std::int64_t page_time() const;              // by the last page's own account, in whatever the packets count

private:
    bool turn_page();

    ByteView file_;
    std::size_t page_ = 0, at_ = 0;     // where the page and the next part begin
    std::size_t part_ = 0, parts_ = 0;  // on this page
};

}  // namespace engine
