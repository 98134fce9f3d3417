#include "art/figures/families.h"

namespace art {

const std::vector<Family>& families() {
    static const std::vector<Family> all{
        {"unarmed", "blade", "tamrik", "tamrik", "tamrik"},
        {"tamrik", "blade", "tamrik", "tamrik", "tamrik"},
        {"lightsaber", "blade", "tamrik", "tamrik", "tamrik"},
        {"pixel_blaster", "blade", "tamrik", "tamrik", "tamrik"},
        {"bankai", "blade", "tamrik", "tamrik", "tamrik"},
        {"flight", "blade", "tamrik", "tamrik", "tamrik"},
        {"cycle", "blade", "tamrik", "tamrik", "tamrik"},
    };
    return all;
}

}  // namespace art
