#include "game/hud/portrait_policy.h"

namespace game {

using engine::JsonReader;

engine::Result<PortraitPolicy> PortraitPolicy::load(const engine::Package& package) {
    return engine::read_document(package, "ports/portrait-hud-v1/policy-v5.json", [](const JsonReader& json) {
        const JsonReader layout = json["layout"], ring = json["ring"], preview = json["preview"],
                         palette = json["palette"], limits = json["limits"];
        const auto binding = [&](const char* resource) {
            const JsonReader names = json["resourceBindings"][resource];
            return Binding{names["current"].text(), names["maximum"].text()};
        };
        PortraitPolicy policy{
            .size = layout["size"].vec2(),
            .notice_gap = layout["noticeGap"].number(),
            .notice_width = layout["noticeWidth"].number(),
            .notice_height = layout["noticeHeight"].number(),
            .ring = {ring["center"].vec2(), ring["radius"].number(), ring["width"].number(),
                     static_cast<int>(ring["segmentsPerResource"].integer()), ring["segmentGapRadians"].number()},
            .preview = {preview["center"].vec2(), preview["radius"].number(), preview["inset"].number(),
                        preview["crop"]["waistFraction"].number()},
            .palette = {palette["fill"].color(), palette["edge"].color(), palette["inner"].color(),
                        palette["text"].color(), palette["muted"].color(), palette["hp"].color(), palette["mp"].color(),
                        palette["hpText"].color(), palette["mpText"].color(), palette["track"].color(),
                        palette["portrait"].color(), palette["warning"].color(), palette["stamina"].color(),
                        palette["low"].color(), palette["online"].color()},
            .hp = binding("hp"),
            .mp = binding("mp"),
            .largest_number = limits["maximumLabelValue"].number(),
            .longest_notice =
                static_cast<std::size_t>(std::max<std::int64_t>(limits["maximumNoticeCharacters"].integer(), 0)),
            .refresh_seconds = limits["refreshSeconds"].number()};
        if (policy.ring.segments < 1 || policy.ring.segments > 100) ring["segmentsPerResource"].refuse("is no ring");
        return policy;
    });
}

}  // namespace game
