#include "game/ui/frame_definition.h"

namespace game {

engine::Result<FrameDefinition> FrameDefinition::load(const engine::Package& package) {
    const std::string file = "ports/pixel-ui-frame-v1/definition-v3.json";
    const auto json = package.read_json(file);
    if (!json) return engine::Error{json.error()};
    const engine::JsonReader read(*json, file);
    const engine::JsonReader banner = read["banner"], control = read["control"], layout = read["layout"],
                             audio = read["audio"];
    return read.done(FrameDefinition{
        .banner = {.title = banner["title"].text(),
                   .subtitle = banner["subtitle"].text(),
                   .badge = banner["badge"].text(),
                   .title_size = banner["titleSize"].number(),
                   .subtitle_size = banner["subtitleSize"].number(),
                   .diamond = banner["diamond"].boolean()},
        .icon_inset = control["iconInset"].number(),
        .icon_size = control["iconSize"].number(),
        .text_inset = control["textInset"].number(),
        .padding = layout["padding"].number(),
        .form_gap = layout["formGap"].number(),
        .fill_alpha = read["frame"]["fillAlpha"].number(),
        .music = {audio["x"].number(), audio["y"].number(), audio["musicWidth"].number(), audio["height"].number()},
        .audio_gap = audio["gap"].number(),
    });
}

}  // namespace game
