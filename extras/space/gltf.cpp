/*
 * Writes models as binary glTF and reads them back. Writing gathers number lists in one binary
 * block, describes each by a view and an accessor in the JSON, and joins both into a file at the
 * very end. Reading checks the frame of the file first, then fetches lists through their accessors
 * and rebuilds surfaces, materials, bones and skin. Both directions reverse the triangles, because
 * glTF fronts run counter-clockwise and those of a surface clockwise. Bones must be listed after
 * their parents on either way.
 */
#include "extras/space/gltf.h"

#include <cstring>

namespace engine::model {
namespace {

// The tags of the format and its two chunks, as little-endian numbers.
constexpr std::uint32_t magic = 0x46546c67, json_chunk = 0x4e4f534a, binary_chunk = 0x004e4942;
// The format's codes for unsigned bytes, unsigned 32-bit integers and floats. The reader also
// takes 5123, unsigned 16-bit integers.
enum Component : int { bytes = 5121, words = 5125, floats = 5126 };

// glTF wants 4 by 4 matrices column by column: the three rows of four are turned over, the shift
// lands at 12 to 14, and the last row is 0, 0, 0, 1.
std::array<float, 16> columns(const Space& space) {
    const auto rows = space.rows();
    std::array<float, 16> made{};
    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 4; ++column) made[column * 4 + row] = rows[row][column];
    made[15] = 1;
    return made;
}

// Collects the binary block and the JSON that describes it. Callers put their own parts into the
// document and call done last, since the sizes are settled there.
class Writer {
public:
    // The index of a new accessor.
    template <class T>
    int add(const std::vector<T>& values, const char* type, int component, std::size_t parts) {
        const std::size_t start = binary_.size(), size = values.size() * sizeof(T);
        // Padding to four bytes lets the next list start aligned: 10 bytes take up 12, while the
        // view still says 10.
        binary_.resize(start + (size + 3) / 4 * 4);
        std::memcpy(binary_.data() + start, values.data(), size);
        document["bufferViews"].push_back({{"buffer", 0}, {"byteOffset", start}, {"byteLength", size}});
        // The count is of whole elements: 24 floats of a VEC3 are 8.
        document["accessors"].push_back({{"bufferView", int(document["bufferViews"].size()) - 1},
                                         {"componentType", component},
                                         {"count", values.size() / parts},
                                         {"type", type}});
        return int(document["accessors"].size()) - 1;
    }
    Bytes done() {
        // The block's length is known only now, so this has to come before the JSON becomes text.
        document["buffers"] = Json::array({{{"byteLength", binary_.size()}}});
        std::string text = document.dump();
        // Blanks may follow JSON, so they can fill the chunk up to a multiple of four.
        text.resize((text.size() + 3) / 4 * 4, ' ');
        Bytes file;
        const auto number = [&file](std::size_t value) {
            for (int shift = 0; shift < 32; shift += 8) file.push_back(std::uint8_t(value >> shift));
        };
        // The total has 12 bytes of header and 8 before each chunk: a text of 100 and a block of
        // 40 make 168.
        number(magic), number(2), number(12 + 8 + text.size() + 8 + binary_.size());
        number(text.size()), number(json_chunk);
        file.insert(file.end(), text.begin(), text.end());
        number(binary_.size()), number(binary_chunk);
        file.insert(file.end(), binary_.begin(), binary_.end());
        return file;
    }
    Json document = {{"asset", {{"version", "2.0"}}}, {"bufferViews", Json::array()}, {"accessors", Json::array()}};

private:
    Bytes binary_;
};

// Numbers of a file, each checked to lie inside it.
class Reader {
public:
    // Reader and bytes are only referred to, so both must outlive this object.
    Reader(const JsonReader& read, ByteView binary) : read_(read), binary_(binary) {}

    // Gives count times parts numbers in one flat list. A double holds bytes, 16-bit and 32-bit
    // integers and floats without loss, so callers need not know how they were stored.
    std::vector<double> numbers(std::int64_t accessor, std::size_t parts) const {
        const JsonReader about = read_["accessors"][std::size_t(accessor)];
        const JsonReader view = read_["bufferViews"][std::size_t(about["bufferView"].integer())];
        const auto component = about["componentType"].integer();
        const std::size_t size = component == Component::bytes ? 1 : component == 5123 ? 2 : 4;
        // The view's place in the block and the accessor's place in the view add up.
        const auto offset = std::uint64_t(view["byteOffset"].integer()) +
                            std::uint64_t(about.has("byteOffset") ? about["byteOffset"].integer() : 0);
        const auto count = std::uint64_t(about["count"].integer());
        // Without a stride, elements lie close together.
        const std::size_t stride = view.has("byteStride") ? std::size_t(view["byteStride"].integer()) : size * parts;
        // Count and stride are bounded before they are multiplied, so the product cannot overflow.
        // The last element needs no gap behind it: two VEC3 of floats at a stride of 16 fit into
        // 28 bytes, as 32 is not more than 28 + 4.
        if (offset > binary_.size() || count > binary_.size() || stride > 256 || stride < size * parts ||
            count * stride > binary_.size() - offset + (stride - size * parts)) {
            // The refusal is noted at the accessor, and the caller goes on with an empty list.
            about.refuse("reaches beyond the file");
            return {};
        }
        std::vector<double> values;
        for (std::size_t i = 0; i < count; ++i)
            for (std::size_t part = 0; part < parts; ++part)
                values.push_back(value(binary_.data() + offset + i * stride + part * size, component));
        return values;
    }

private:
    static double value(const std::uint8_t* at, std::int64_t component) {
        if (component == Component::bytes) return *at;
        if (component == 5123) return at[0] | at[1] << 8;
        std::uint32_t bits = 0;
        // Copied rather than cast, because the bytes need not be aligned for a 32-bit number.
        std::memcpy(&bits, at, 4);
        if (component == Component::words) return bits;
        // The same 32 bits, now taken as a float.
        float number = 0;
        std::memcpy(&number, &bits, 4);
        return number;
    }
    const JsonReader& read_;
    ByteView binary_;
};

template <class T, class Make>
std::vector<T> grouped(const std::vector<double>& numbers, std::size_t parts, Make make) {
    std::vector<T> made;
    // An incomplete group at the end is dropped: 8 numbers in threes make 2 vectors.
    for (std::size_t i = 0; i + parts <= numbers.size(); i += parts) made.push_back(make(numbers.data() + i));
    return made;
}

Vec3 vector(const double* at) { return {at[0], at[1], at[2]}; }

// Triangles go around the other way there.
void turn_over(std::vector<std::uint32_t>& triangles) {
    // Swapping the last two corners reverses a triangle, and doing it twice restores it: 0, 1, 2
    // becomes 0, 2, 1 and then 0, 1, 2 again.
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) std::swap(triangles[i + 1], triangles[i + 2]);
}

}  // namespace

Bytes write_glb(const Model& model) {
    Writer file;
    Json& document = file.document;
    Json primitives = Json::array(), materials = Json::array();
    for (const Surface& surface : model.surfaces) {
        const auto flat = [](const std::vector<Vec3>& from) {
            std::vector<float> values;
            for (const Vec3& v : from) values.insert(values.end(), {float(v.x), float(v.y), float(v.z)});
            return values;
        };
        Json attributes = {{"POSITION", file.add(flat(surface.positions), "VEC3", floats, 3)},
                           {"NORMAL", file.add(flat(surface.normals), "VEC3", floats, 3)}};
        // Colours and skin are written only where the surface has them, so a reader can tell by
        // the missing key.
        if (!surface.colors.empty()) {
            std::vector<float> values;
            for (const Color& c : surface.colors) values.insert(values.end(), {c.r, c.g, c.b, c.a});
            attributes["COLOR_0"] = file.add(values, "VEC4", floats, 4);
        }
        if (!surface.bones.empty()) {
            // Bone numbers are below 64 and so fit into bytes.
            std::vector<std::uint8_t> bones;
            std::vector<float> weights;
            for (const auto& four : surface.bones)
                for (const int bone : four) bones.push_back(std::uint8_t(bone));
            for (const auto& four : surface.weights) weights.insert(weights.end(), four.begin(), four.end());
            attributes["JOINTS_0"] = file.add(bones, "VEC4", bytes, 4);
            attributes["WEIGHTS_0"] = file.add(weights, "VEC4", floats, 4);
        }
        // A copy, since the model has to stay as it is.
        std::vector<std::uint32_t> triangles = surface.triangles;
        turn_over(triangles);
        // The material's index is the length of the list before its own entry is added, so this
        // must come before the push below. Surfaces do not share entries, even if they share a
        // material.
        primitives.push_back({{"attributes", attributes},
                              {"indices", file.add(triangles, "SCALAR", words, 1)},
                              {"material", int(materials.size())}});
        // A material of another kind is written as a plain one: default colour, not metallic,
        // fully rough.
        const auto* look = dynamic_cast<const StandardMaterial*>(surface.material.get());
        const Color color = look ? look->albedo : Color();
        materials.push_back({{"name", surface.material ? surface.material->name : ""},
                             {"pbrMetallicRoughness",
                              {{"baseColorFactor", {color.r, color.g, color.b, color.a}},
                               {"metallicFactor", look ? look->metallic : 0},
                               {"roughnessFactor", look ? look->roughness : 1}}}});
    }
    Json nodes = Json::array(), joints = Json::array(), roots = Json::array();
    std::vector<float> binds;
    // Bones are the first nodes, so a bone's number is also its node's, and the joints below can
    // use it unchanged.
    for (const Skeleton::Bone& bone : model.bones) {
        const auto& [position, turn, scale] = bone.pose;
        nodes.push_back({{"name", bone.name},
                         {"translation", {position.x, position.y, position.z}},
                         {"rotation", {turn.x, turn.y, turn.z, turn.w}},
                         {"scale", {scale.x, scale.y, scale.z}}});
        // The parent's node must exist already when its child is entered there, which is why
        // parents have to come first. Bones without a parent become roots of the scene.
        const int index = int(nodes.size()) - 1;
        (bone.parent < 0 ? roots : nodes[std::size_t(bone.parent)]["children"]).push_back(index);
    }
    for (const Skin::Bind& bind : model.skin.binds) {
        joints.push_back(bind.bone);
        const auto matrix = columns(bind.space);
        // Joints and matrices grow in step: joint n owns the 16 numbers from 16 * n.
        binds.insert(binds.end(), matrix.begin(), matrix.end());
    }
    Json mesh = {{"mesh", 0}};
    if (!joints.empty()) {
        mesh["skin"] = 0;
        document["skins"] =
            Json::array({{{"joints", joints}, {"inverseBindMatrices", file.add(binds, "MAT4", floats, 16)}}});
    }
    // The mesh's node comes after all bones, so it does not shift their numbers. Its index is
    // taken before it is added.
    roots.push_back(int(nodes.size()));
    nodes.push_back(mesh);
    document["nodes"] = nodes;
    document["scenes"] = Json::array({{{"nodes", roots}}});
    document["meshes"] = Json::array({{{"primitives", primitives}}});
    document["materials"] = materials;
    return file.done();
}

// Returns an error for a broken frame, for corners that do not exist and for a skin with too few
// matrices; what the JSON lacks is left to its reader.
Result<Model> read_glb(ByteView file) {
    const auto number = [&](std::size_t at) {
        std::uint32_t value = 0;
        std::memcpy(&value, file.data() + at, 4);
        return value;
    };
    // 28 bytes are the header of 12 and two chunk heads of 8. The size is tested first, because
    // the numbers are read without a check of their own.
    if (file.size() < 28 || number(0) != magic || number(4) != 2 || number(16) != json_chunk)
        return Error{"not a binary glTF file"};
    // The text starts at 20, and the head of the binary chunk follows right behind it.
    const std::size_t text = number(12), after = 20 + text;
    // Once the text is known to leave 28 bytes, both numbers of the second head lie inside the
    // file. For 168 bytes with a text of 100, that head is at 120 and the block may have 40.
    if (text > file.size() - 28 || number(after + 4) != binary_chunk || number(after) > file.size() - after - 8)
        return Error{"a glTF file that is cut off"};
    // With exceptions turned off, broken JSON gives a discarded value instead of throwing.
    const Json document = Json::parse(file.begin() + 20, file.begin() + std::ptrdiff_t(after), nullptr, false);
    const JsonReader read(document, "glTF");
    const Reader numbers(read, file.subspan(after + 8, number(after)));

    Model model;
    // Only the first mesh is read; its primitives become the surfaces.
    for (const JsonReader& primitive : read["meshes"][0]["primitives"].items()) {
        Surface& surface = model.surfaces.emplace_back();
        const JsonReader has = primitive["attributes"];
        // An attribute that is absent gives an empty list, which a surface allows; positions are
        // fetched without this, as they are required.
        const auto given = [&](const char* name, std::size_t parts) {
            return has.has(name) ? numbers.numbers(has[name].integer(), parts) : std::vector<double>();
        };
        surface.positions = grouped<Vec3>(numbers.numbers(has["POSITION"].integer(), 3), 3, vector);
        surface.normals = grouped<Vec3>(given("NORMAL", 3), 3, vector);
        surface.colors = grouped<Color>(given("COLOR_0", 4), 4, [](const double* at) {
            return Color{float(at[0]), float(at[1]), float(at[2]), float(at[3])};
        });
        surface.uv = grouped<Vec2>(given("TEXCOORD_0", 2), 2, [](const double* at) { return Vec2(at[0], at[1]); });
        surface.bones = grouped<std::array<int, 4>>(given("JOINTS_0", 4), 4, [](const double* at) {
            return std::array{int(at[0]), int(at[1]), int(at[2]), int(at[3])};
        });
        surface.weights = grouped<std::array<float, 4>>(given("WEIGHTS_0", 4), 4, [](const double* at) {
            return std::array{float(at[0]), float(at[1]), float(at[2]), float(at[3])};
        });
        for (const double index : numbers.numbers(primitive["indices"].integer(), 1)) {
            // Checked here because later steps use the corners as indices into the positions.
            if (index >= double(surface.positions.size())) return Error{"a glTF file whose triangles have no corners"};
            surface.triangles.push_back(std::uint32_t(index));
        }
        turn_over(surface.triangles);
        const JsonReader look = read["materials"][std::size_t(primitive["material"].integer())];
        const JsonReader light = look["pbrMetallicRoughness"];
        auto material = std::make_shared<StandardMaterial>();
        material->name = look["name"].text();
        const std::vector<double> color = light["baseColorFactor"].numbers(4);
        material->albedo = {float(color[0]), float(color[1]), float(color[2]), float(color[3])};
        material->metallic = light["metallicFactor"].number();
        material->roughness = light["roughnessFactor"].number();
        // Depends on the colours read above.
        material->vertex_colors = !surface.colors.empty();
        surface.material = std::move(material);
    }
    // Without a skin there are no bones to read, and the model is complete.
    if (!document.contains("skins")) return read.done(std::move(model));

    // Nodes name their children, but a bone names its parent, so the links are turned around
    // first; -1 stays where nobody claims a node. A child's number outside the list is passed
    // over, a negative one too, as it becomes huge when unsigned.
    std::vector<int> parents(read["nodes"].size(), -1);
    for (std::size_t i = 0; i < parents.size(); ++i)
        if (const JsonReader node = read["nodes"][i]; node.has("children"))
            for (const JsonReader& child : node["children"].items())
                if (const auto index = std::size_t(child.integer()); index < parents.size()) parents[index] = int(i);
    const JsonReader skin = read["skins"][0];
    const std::vector<double> binds = numbers.numbers(skin["inverseBindMatrices"].integer(), 16);
    // Leads from the number of a node to the bone made of it, since joints may be any nodes in any
    // order.
    std::map<int, int> bones;  // by node
    for (const JsonReader& joint : skin["joints"].items()) {
        const std::size_t place = model.bones.size(), node = std::size_t(joint.integer());
        const JsonReader about = read["nodes"][node];
        const std::vector<double> turn = about["rotation"].numbers(4);
        // Finds only joints handled before this one. A bone whose parent is no joint, or comes
        // later in the list, becomes a root.
        const auto parent = node < parents.size() ? bones.find(parents[node]) : bones.end();
        // Each joint needs its 16 numbers: the third one wants at least 48.
        if (binds.size() < (place + 1) * 16) return Error{"a glTF file whose skin lacks a bone"};
        model.bones.push_back(
            {about["name"].text(),
             parent == bones.end() ? -1 : parent->second,
             {about["translation"].vec3(), {turn[0], turn[1], turn[2], turn[3]}, about["scale"].vec3()}});
        // The reverse of columns(): three numbers from 0, 4 and 8 are the basis and those from 12
        // the shift, while the constant last row is skipped.
        const double* m = binds.data() + place * 16;
        // The bind names the bone by its place in the model, not by its node.
        model.skin.binds.push_back({int(place), {{vector(m), vector(m + 4), vector(m + 8)}, vector(m + 12)}});
        bones[int(node)] = int(place);
    }
    return read.done(std::move(model));
}

// Takes the model apart: surfaces, bones and skin are moved into the new nodes.
std::unique_ptr<Node> to_node(Model model, std::string name) {
    auto node = std::make_unique<Node>(std::move(name));
    auto& mesh = node->add<MeshNode>("mesh", std::make_shared<Geometry>(std::move(model.surfaces)));
    // A model without bones gets neither skeleton nor skin.
    if (!model.bones.empty()) {
        auto& skeleton = node->add<Skeleton>("skeleton");
        skeleton.bones = std::move(model.bones);
        // A plain pointer to a sibling under the same node, so the skeleton must not be removed
        // while the mesh is still in use.
        mesh.skeleton = &skeleton;
        mesh.skin = std::move(model.skin);
    }
    return node;
}

}  // namespace engine::model
