#include "game/ui/frame_definition.h"

namespace game {

engine::Result<FrameDefinition> FrameDefinition::load(const engine::Package& package) {
    return engine::read_document(package, "ports/pixel-ui-frame-v1/definition-v3.json",
                                 [](const engine::JsonReader& json) {
                                     const engine::JsonReader banner = json["banner"], control = json["control"],
                                                              layout = json["layout"], audio = json["audio"];
                                     return FrameDefinition{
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
                                         .music = {audio["x"].number(), audio["y"].number(),
                                                   audio["musicWidth"].number(), audio["height"].number()},
                                         .audio_gap = audio["gap"].number(),
                                     };
                                 });
}

}  // namespace game
