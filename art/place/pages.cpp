#include "art/place/pages.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wunused-but-set-variable"
#include <stb/stb_image.h>
#pragma GCC diagnostic pop

namespace art::place {

Picture read_page(Tray& tray, const std::string& path) {
    const std::string bytes = tray.read(path);
    int w = 0, h = 0, n = 0;
    stbi_uc* data = stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(bytes.data()), static_cast<int>(bytes.size()), &w, &h, &n, 4);
    if (!data) tray.fail("cannot decode " + path);
    Picture out(w, h);
    for (std::size_t i = 0; i < out.cells.size(); i++) {
        const stbi_uc* p = data + i * 4;
        out.cells[i] = static_cast<std::uint32_t>(p[3]) << 24 | static_cast<std::uint32_t>(p[0]) << 16 | static_cast<std::uint32_t>(p[1]) << 8 | p[2];
    }
    stbi_image_free(data);
    return out;
}

}  // namespace art::place
