/*
 * Builds a FrameDefinition from one JSON document in the package. The lambda passed to
 * `read_document` picks the document's sections apart and returns the finished value in a single
 * expression, so no half-filled definition can be seen. Nothing is computed or checked against
 * other values here: numbers go into the struct as they stand in the document.
 */
#include "game/ui/frame_definition.h"

namespace game {

engine::Result<FrameDefinition> FrameDefinition::load(const engine::Package& package) {
    return engine::read_document(
        package, "ports/pixel-ui-frame-v1/definition-v3.json", [](const engine::JsonReader& json) {
            const engine::JsonReader banner = json["banner"], control = json["control"], layout = json["layout"],
                                     audio = json["audio"];
            // Designated initialisers must keep the order in which the struct declares its
            // members, so a member moved in the header has to move here too. Keys are grouped
            // otherwise than the struct: the ribbon's height, overhang and lift come from
            // `layout`, as do the limits of `in_row_below`. Pairs in plain braces go by position,
            // width before height and music before the other sounds.
            return FrameDefinition{
                .banner = {.title = banner["title"].text(),
                           .subtitle = banner["subtitle"].text(),
                           .badge = banner["badge"].text(),
                           .title_size = banner["titleSize"].number(),
                           .subtitle_size = banner["subtitleSize"].number(),
                           .diamond = banner["diamond"].boolean(),
                           .height = layout["bannerHeight"].number(),
                           .overhang = layout["bannerOverhang"].number(),
                           .lift = layout["bannerLift"].number()},
                .icon_inset = control["iconInset"].number(),
                .icon_size = control["iconSize"].number(),
                .text_inset = control["textInset"].number(),
                .panel = {layout["width"].number(), layout["height"].number()},
                .fill_alpha = static_cast<float>(json["frame"]["fillAlpha"].number()),
                .safe_gap = layout["safeGap"].number(),
                .padding = layout["padding"].number(),
                .form_top = layout["topPadding"].number(),
                .form_gap = layout["formGap"].number(),
                .sounds = {.at = {audio["x"].number(), audio["y"].number()},
                           .in_row_below = {layout["audioOverlapWidth"].number(), layout["compactHeight"].number()},
                           .height = audio["height"].number(),
                           .gap = audio["gap"].number(),
                           .widths = {audio["musicWidth"].number(), audio["sfxWidth"].number()},
                           .widths_in_row = {audio["compactMusicWidth"].number(), audio["compactSfxWidth"].number()}},
            };
        });
}

}  // namespace game
