/*
 * Reads a lighting document and adds its ambient light, sun and point lights to a scene. The rig
 * it returns holds plain pointers to nodes that the scene was asked to make, so it is a way to
 * reach them, not a second set of lights.
 */
#include "extras/models/light_rig.h"

namespace models {

using engine::JsonReader;
using namespace engine::model;

engine::Result<LightRig> LightRig::populate(Scene& scene, const engine::Package& package, std::string_view document) {
    return read_document(package, document, [&](const JsonReader& json) {
        const JsonReader air = json["ambient"], sun = json["sun"];
        LightRig rig{&scene.add<AirNode>("ambient"), &scene.add<LightNode>(sun["id"].text()), {}};
        rig.ambient->ambient = air["color"].color(), rig.ambient->ambient_energy = air["energy"].number();
        rig.sun->sun = true;
        rig.sun->color = sun["color"].color(), rig.sun->energy = sun["energy"].number();
        rig.sun->space.basis = Basis::looking(sun["direction"].vec3());

        const auto most = static_cast<std::size_t>(json["limits"]["maxPointLights"].integer());
        for (const JsonReader& point : json["points"].items()) {
            // Points count in the order of the document: with a limit of 4 and 6 points, the last
            // two get neither light nor flame.
            if (rig.points.size() == most) break;
            auto& light = scene.add<LightNode>(point["id"].text());
            light.space.origin = point["position"].vec3();
            light.color = point["color"].color(), light.energy = point["energy"].number();
            light.range = point["rangeMeters"].number();
            auto flame = std::make_shared<StandardMaterial>();
            flame->albedo = light.color;
            // Unshaded, the ball shows the colour of its light as it is, whatever else shines on
            // it.
            flame->shaded = false;
            light.add<MeshNode>("flame", std::make_shared<Geometry>(std::vector{ball({0.06, 0.06, 0.06}, 8, flame)}));
            rig.points.push_back(&light);
        }
        return rig;
    });
}

}  // namespace models
