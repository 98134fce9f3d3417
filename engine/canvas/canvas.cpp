/*
 * Draws a list in two stages: first the targets it names, each after the targets of its own list,
 * then the list itself on the host's framebuffer or on a smaller picture that is enlarged onto it.
 * For each list `paint` has the commands joined into batches, uploads vertices, indices and slots
 * once, and lets `paint_batch` set program, blending, textures, place and clip before each draw.
 * Graphics objects are made when first needed and kept in the resource they belong to. `bound` and
 * `rules` remember what was last set so that repeated calls can be left out, and must be cleared
 * wherever that state changes behind their back.
 */
#include "engine/canvas/canvas.h"

#include <fmt/format.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <cstddef>
#include <cstdio>

#include "engine/canvas/batches.h"
#include "engine/canvas/program.h"
#include "engine/canvas/still_texture.h"

namespace engine {
namespace {

// These are the locations in the vertex shader, so the order counts: `slot` is 4, as the code of
// `mixed` declares it.
enum Attribute : GLuint { position, uv, color, extra, slot, depth };

// Describes the buffer bound to GL_ARRAY_BUFFER at this moment and stores that in the bound vertex
// array, so both must be bound before. Bytes arrive in the shader as 0 to 1, floats as they are.
void attribute(GLuint place, int parts, GLenum type, std::size_t stride, std::size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, parts, type, type == GL_UNSIGNED_BYTE, GLsizei(stride),
                          reinterpret_cast<const void*>(offset));
}

// Replaces the whole content of the buffer bound at `buffer` and returns its size in bytes for the
// cost. The index buffer belongs to the bound vertex array, so that has to be the right one.
template <class T>
int upload(GLenum buffer, const std::vector<T>& content, GLenum usage) {
    glBufferData(buffer, GLsizeiptr(content.size() * sizeof(T)), content.data(), usage);
    return int(content.size() * sizeof(T));
}

}  // namespace

// What the canvas holds in one graphics context.
struct Canvas::Gl {
    // Pixels per logical unit are `width / logical.x`: 800 units over 1600 pixels make two pixels
    // of each unit.
    struct View {
        int width, height;  // physical pixels
        Vec2 logical;
        bool upside_down;  // the screen's rows begin below, a target's above like those of any texture
    };

    // Shared with every graphics object made here. Its address tells `known` whether an object
    // belongs to this context or to an earlier one.
    std::shared_ptr<GpuContext> context = std::make_shared<GpuContext>();
    GpuName vertex_array, vertices, slots, indices, nearest, linear;
    GpuName coarse, coarse_pixels;  // the picture with less detail than the screen
    int coarse_width = 0, coarse_height = 0;
    // Bound where there is no texture: multiplied by white, a colour stays as it is.
    std::shared_ptr<const Texture> white;
    // A target holds its colours multiplied by alpha, shaders expect them plain.
    const Shader plain{"plain colour", "", "vec4 fragment(vec2 uv, vec4 color) { return color; }"};
    const Shader textured{"texture", "", ""};
    // The slot is the same all over a triangle, but not "flat": that would keep boxes off their quick way
    // (paint_batch).
    const Shader mixed{"textures",
                       "layout(location = 4) in uint mesh_slot; out float slot;"
                       "void vertex(inout vec2 position) { slot = float(mesh_slot); }",
                       R"(
in float slot;
uniform sampler2D others[3];
vec4 fragment(vec2 uv, vec4 color) {
    vec4 drawn = vec4(1.0);
    if (slot < 0.5) drawn = textureLod(source, uv, 0.0);
    else if (slot < 1.5) drawn = textureLod(others[0], uv, 0.0);
    else if (slot < 2.5) drawn = textureLod(others[1], uv, 0.0);
    else if (slot < 3.5) drawn = textureLod(others[2], uv, 0.0);
    return drawn * color;
})"};
    // The division takes the alpha out again: half transparent red is held as (0.5, 0, 0, 0.5) and
    // comes out as (1, 0, 0, 0.5). The lower bound avoids dividing by zero where nothing was
    // drawn.
    const Shader from_target{"target", "", R"(
vec4 fragment(vec2 uv, vec4 color) {
    vec4 drawn = texture(source, uv);
    return vec4(drawn.rgb / max(drawn.a, 0.001), drawn.a) * color;
})"};
    // Where a pixel covers many texels, one of them alone would change with every step of the viewer.
    const Shader averaged{"averaged", "", R"(
vec4 fragment(vec2 uv, vec4 color) {
    vec2 across = dFdx(uv), down = dFdy(uv), texels = (abs(across) + abs(down)) * source_size;
    if (max(texels.x, texels.y) < 1.25) return textureLod(source, uv, 0.0) * color;
    vec4 sum = vec4(0.0);
    for (int i = 0; i < 8; ++i) {
        vec2 place = vec2(i, i * 5 & 7) / 8.0 - 0.4375;
        vec4 drawn = textureLod(source, uv + across * place.x + down * place.y, 0.0);
        sum += vec4(drawn.rgb * drawn.a, drawn.a);
    }
    return vec4(sum.rgb / max(sum.a, 0.001), sum.a / 8.0) * color;
})"};
    // Asked once in the constructor; `uploaded` refuses pictures that are wider or higher.
    GLint largest_texture = 0;
    struct Bound {
        GLuint texture = 0, sampler = 0;
        friend bool operator==(const Bound&, const Bound&) = default;
    };
    // An entry of zeros equals no real texture, so clearing one makes the next `bind` set that
    // unit again.
    std::array<Bound, 16> bound;       // by texture unit
    std::optional<ShaderRules> rules;  // as last set; none: somebody else may have set anything
    // One is enough for all lists, as are the buffers above: `paint_targets` finishes the inner
    // lists before it paints the outer one, so `paint` never runs inside itself.
    Batches batches;
    // Set to zero at the start of `draw`, then added to by uploads and draw calls.
    FrameCost cost;

    // Needs a current context. The attribute calls take hold of whichever array buffer is bound,
    // so the four parts of a `Vertex` are described before `slots` is bound.
    Gl() {
        vertex_array = GpuName::vertex_array(context);
        vertices = GpuName::buffer(context);
        slots = GpuName::buffer(context);
        indices = GpuName::buffer(context);
        glBindVertexArray(vertex_array);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
        attribute(Attribute::position, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, x));
        attribute(Attribute::uv, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, u));
        attribute(Attribute::color, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, color));
        attribute(Attribute::depth, 1, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, depth));
        glVertexAttrib1f(Attribute::depth, 1);  // of meshes, which have none
        glBindBuffer(GL_ARRAY_BUFFER, slots);
        glEnableVertexAttribArray(Attribute::slot);
        glVertexAttribIPointer(Attribute::slot, 1, GL_UNSIGNED_BYTE, 0, nullptr);

        nearest = sampler(GL_NEAREST);
        linear = sampler(GL_LINEAR);
        Image pixel(1, 1);
        // Fills every channel, alpha included. The pixel goes to the graphics card when `bind`
        // first needs it.
        std::fill(pixel.pixels.begin(), pixel.pixels.end(), std::uint8_t{255});
        white = std::make_shared<Texture>(std::move(pixel));
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest_texture);
    }
    // The body runs before the members are destroyed, so the names held here go when `lost` is
    // already set.
    ~Gl() { context->lost = true; }  // a canvas lives as long as its context

    // The filter lies in the sampler and not in the texture, so one texture can be drawn with
    // either filter in the same frame. Neither filter asks for smaller levels, and textures here
    // have just one.
    GpuName sampler(GLint filter) {
        GpuName made = GpuName::sampler(context);
        glSamplerParameteri(made, GL_TEXTURE_MIN_FILTER, filter);
        glSamplerParameteri(made, GL_TEXTURE_MAG_FILTER, filter);
        glSamplerParameteri(made, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glSamplerParameteri(made, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        return made;
    }

    // The side of a resource in this context, made anew when it belongs to another.
    template <class T>
    T* known(const Resource& resource) {
        // Null when the resource was never uploaded or belongs to another context. The cast is not
        // checked: T has to be the kind that `uploaded` or `built` stores in this resource.
        GpuObject* held = resource.gpu_.get();
        return held && held->context == context ? static_cast<T*>(held) : nullptr;
    }

    const GpuTexture& uploaded(const Texture& texture);
    const GpuMesh& uploaded(const Mesh& mesh);
    GpuProgram& built(const Shader& shader);
    GLuint coarse_picture(int width, int height);
    void bind(int unit, const Texture* texture, Filter filter);
    void clip_to(const std::optional<Rect>& clip, const View& view);
    void paint_targets(const DrawList& list);
    void paint(const DrawList& list, const View& view);
    const Shader& shader_for(const DrawList::Look& look, const Batch& batch) const;
    void paint_batch(const DrawList& list, const Batch& batch, const View& view);
    void draw_elements(std::size_t first, std::size_t count);
    void obey(const ShaderRules& wanted);
};

// Returns at once while the revision is the one last seen. Otherwise sends the whole picture when
// its size or channels differ from what the card has, and just the changed rectangle when they
// agree.
const GpuTexture& Canvas::Gl::uploaded(const Texture& texture) {
    auto* gpu = known<GpuTexture>(texture);
    if (gpu && gpu->revision == texture.revision()) return *gpu;
    const auto* still = dynamic_cast<const StillTexture*>(&texture);
    // Has a name of its own because `image` refers to it until the end of the function.
    const Image spread = still ? still->spread() : Image();
    const Image& image = still ? spread : texture.image();
    if (!gpu) {
        auto made = std::make_unique<GpuTexture>(context);
        made->texture = GpuName::texture(context);
        gpu = made.get();
        texture.gpu_ = std::move(made);
    }
    // Noted before the picture is looked at, so one that is empty or too large is not tried, or
    // reported, again in every frame but only after its next change.
    gpu->revision = texture.revision();
    if (image.width <= 0 || image.height <= 0) return *gpu;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, gpu->texture);
    // The binding just made went past `bind`, so what was remembered of unit 0 no longer holds.
    bound[0] = {};
    if (image.width > largest_texture || image.height > largest_texture) {
        fmt::print(stderr, "a picture of {} × {} pixels is too large for the graphics card\n", image.width,
                   image.height);
        return *gpu;
    }

    // Only room is reserved; depths come from drawing into it.
    if (texture.is_depth()) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, image.width, image.height, 0, GL_DEPTH_COMPONENT,
                     GL_UNSIGNED_INT, nullptr);
        gpu->width = image.width, gpu->height = image.height;
        return *gpu;
    }
    GLenum format = image.channels == 2 ? GL_RG : GL_RGBA;
    // Null reserves memory without filling it, and then nothing is added to the uploaded bytes
    // below.
    const std::uint8_t* pixels = image.pixels.empty() ? nullptr : image.pixels.data();
    // Rows follow each other without padding. With the usual alignment of 4, a row of three pixels
    // with two channels, 6 bytes, would be read as 8.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    Rect changed = texture.changed_;
    // A new size or format needs new memory, which has to be filled whole whatever part was marked
    // as changed.
    if (gpu->width != image.width || gpu->height != image.height || gpu->channels != image.channels) {
        glTexImage2D(GL_TEXTURE_2D, 0, image.channels == 2 ? GL_RG8 : GL_RGBA8, image.width, image.height, 0, format,
                     GL_UNSIGNED_BYTE, pixels);
        gpu->width = image.width, gpu->height = image.height, gpu->channels = image.channels;
        changed = texture.whole();
    } else {
        // The rectangle is cut from wider rows: in a picture 512 wide, the next row of a part 5
        // wide begins 512 pixels on, not 5. Set back to 0 afterwards, or later uploads would step
        // by this width.
        glPixelStorei(GL_UNPACK_ROW_LENGTH, image.width);
        glTexSubImage2D(GL_TEXTURE_2D, 0, int(changed.x), int(changed.y), int(changed.width), int(changed.height),
                        format, GL_UNSIGNED_BYTE, image.at(int(changed.x), int(changed.y)));
        glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    }
    if (pixels) cost.uploaded_bytes += int(changed.width * changed.height) * image.channels;
    texture.changed_ = {};
    return *gpu;
}

// Uploads once for each context and compares no revision, so later calls return the same buffers.
const GpuMesh& Canvas::Gl::uploaded(const Mesh& mesh) {
    if (auto* gpu = known<GpuMesh>(mesh)) return *gpu;
    auto gpu = std::make_unique<GpuMesh>(context);
    gpu->vertex_array = GpuName::vertex_array(context);
    gpu->vertices = GpuName::buffer(context);
    gpu->indices = GpuName::buffer(context);
    // Bound before the index buffer, which would otherwise replace that of the canvas's own vertex
    // array. It stays bound on return.
    glBindVertexArray(gpu->vertex_array);
    glBindBuffer(GL_ARRAY_BUFFER, gpu->vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, gpu->indices);
    cost.uploaded_bytes += upload(GL_ARRAY_BUFFER, mesh.vertices(), GL_STATIC_DRAW);
    cost.uploaded_bytes += upload(GL_ELEMENT_ARRAY_BUFFER, mesh.indices(), GL_STATIC_DRAW);
    // Four numbers here, where a `Vertex` has two. Depth is not switched on in this vertex array,
    // so the constant 1 from the constructor applies.
    attribute(Attribute::position, 4, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, position));
    attribute(Attribute::uv, 2, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, u));
    attribute(Attribute::color, 4, GL_UNSIGNED_BYTE, sizeof(MeshVertex), offsetof(MeshVertex, color));
    attribute(Attribute::extra, 4, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, extra));
    mesh.gpu_ = std::move(gpu);
    return *known<GpuMesh>(mesh);
}

// Builds at the first use in this context and keeps the result in the shader. A result without a
// program is kept as well, and `paint_batch` then leaves out its batches.
GpuProgram& Canvas::Gl::built(const Shader& shader) {
    if (!known<GpuProgram>(shader)) shader.gpu_ = build_program(context, shader);
    return *known<GpuProgram>(shader);
}

// Kept from frame to frame and made anew when the size changes. The memory starts undefined, so
// the caller has to clear it.
GLuint Canvas::Gl::coarse_picture(int width, int height) {
    if (width == coarse_width && height == coarse_height) return coarse;
    coarse_width = width, coarse_height = height;
    coarse_pixels = GpuName::texture(context);
    coarse = GpuName::framebuffer(context);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, coarse_pixels);
    bound[0] = {};
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glBindFramebuffer(GL_FRAMEBUFFER, coarse);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, coarse_pixels, 0);
    return coarse;
}

void Canvas::Gl::bind(int unit, const Texture* texture, Filter filter) {
    // Comes before the comparison because uploading may clear the entry of unit 0. `averaged` gets
    // the nearest sampler too, as its shader takes several samples by itself.
    Bound wanted{uploaded(texture ? *texture : *white).texture, filter == Filter::linear ? linear : nearest};
    if (bound[unit] == wanted) return;
    bound[unit] = wanted;
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_2D, wanted.texture);
    glBindSampler(GLuint(unit), wanted.sampler);
}

// A pixel belongs to the clip when its centre does, as with any triangle.
void Canvas::Gl::clip_to(const std::optional<Rect>& clip, const View& view) {
    // Leaves before `view` is read, so callers that only want clipping off can pass an empty one.
    if (!clip) return glDisable(GL_SCISSOR_TEST);
    // Gives the first pixel whose centre is at or beyond the edge. With 100 units over 200 pixels,
    // 10.25 falls on 20.5, the centre of pixel 20, and gives 20; 10.3 gives 21. Both sides round
    // alike, so clips that share an edge neither overlap nor leave a gap.
    auto edge = [](double at, double logical, int pixels) {
        return int(std::clamp(std::ceil(at * pixels / logical - 0.5), 0.0, double(pixels)));
    };
    int left = edge(clip->x, view.logical.x, view.width), right = edge(clip->right(), view.logical.x, view.width);
    int top = edge(clip->y, view.logical.y, view.height), bottom = edge(clip->bottom(), view.logical.y, view.height);
    glEnable(GL_SCISSOR_TEST);
    // OpenGL counts rows from the first in memory, on the screen the lowest. At a height of 600, a
    // clip from 100 to 250 begins there at row 350; in a target it begins at 100.
    glScissor(left, view.upside_down ? view.height - bottom : top, right - left, bottom - top);
}

// Goes into each inner list first, because the outer one may draw what that paints. Leaves some
// target's framebuffer bound, so the caller binds its own afterwards.
void Canvas::Gl::paint_targets(const DrawList& list) {
    for (const DrawList::TargetPaint& painted : list.targets()) {
        paint_targets(*painted.list);
        const Target& target = *painted.target;
        uploaded(target);
        // Looked up again because `uploaded` gives it out as const and the framebuffer is stored
        // in it.
        auto* gpu = known<GpuTexture>(target);
        // Nothing was reserved: the target is empty or larger than the card allows.
        if (gpu->width == 0) continue;
        if (!gpu->framebuffer) {
            gpu->framebuffer = GpuName::framebuffer(context);
            glBindFramebuffer(GL_FRAMEBUFFER, gpu->framebuffer);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, gpu->texture, 0);
            if (target.depth())
                glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D,
                                       uploaded(*target.depth()).texture, 0);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, gpu->framebuffer);
        // Clearing heeds the clip, so one left by an earlier batch would keep old pixels around
        // it.
        clip_to({}, {});
        glClearColor(0, 0, 0, 0);
        // Clearing heeds this mask too. The change goes past `obey`, which is why `paint` forgets
        // the rules.
        glDepthMask(GL_TRUE);
        glClear(GL_COLOR_BUFFER_BIT | (target.depth() ? GL_DEPTH_BUFFER_BIT : 0));
        paint(*painted.list,
              {target.width(), target.height(), {double(target.width()), double(target.height())}, false});
    }
}

// Draws into the framebuffer that is bound, which the caller has cleared.
void Canvas::Gl::paint(const DrawList& list, const View& view) {
    glViewport(0, 0, view.width, view.height);
    glEnable(GL_BLEND);
    rules.reset();
    // Turning the picture over for the screen also turns the direction of each triangle. Corners
    // (0, 0), (1, 0), (0, 1) run counterclockwise in a target and clockwise on the screen, and
    // count as a front in both.
    glFrontFace(view.upside_down ? GL_CW : GL_CCW);

    // Has to come first, as it makes the indices and slots uploaded below.
    batches.arrange(list);
    // Bound before the index upload, which goes to the index buffer of the current vertex array.
    glBindVertexArray(vertex_array);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    cost.uploaded_bytes += upload(GL_ARRAY_BUFFER, list.vertices(), GL_STREAM_DRAW);
    cost.uploaded_bytes += upload(GL_ELEMENT_ARRAY_BUFFER, batches.indices(), GL_STREAM_DRAW);
    glBindBuffer(GL_ARRAY_BUFFER, slots);
    cost.uploaded_bytes += upload(GL_ARRAY_BUFFER, batches.slots(), GL_STREAM_DRAW);
    for (const Batch& batch : batches.batches()) paint_batch(list, batch, view);
}

void Canvas::Gl::obey(const ShaderRules& wanted) {
    // Without remembered rules this never matches, so the first batch of each list sets
    // everything.
    if (rules == wanted) return;
    rules = wanted;
    using Mix = ShaderRules::Mix;
    using Hide = ShaderRules::Hide;
    // Leaves colours multiplied by their alpha, so that a target can be drawn in its turn.
    const bool over = wanted.mix == Mix::over, multiply = wanted.mix == Mix::multiply;
    // Subtracting takes the new colour from the one that is there. Alpha is added in every mix.
    glBlendEquationSeparate(wanted.mix == Mix::subtract ? GL_FUNC_REVERSE_SUBTRACT : GL_FUNC_ADD, GL_FUNC_ADD);
    // For `over`, white with alpha 0.5 on an empty target leaves 0.5 in colour and alpha alike.
    // `multiply` gives the product of both colours; the remaining mixes add or subtract colour
    // times alpha. All but `over` leave the alpha that is there.
    glBlendFuncSeparate(multiply ? GL_DST_COLOR : GL_SRC_ALPHA,
                        over       ? GL_ONE_MINUS_SRC_ALPHA
                        : multiply ? GL_ZERO
                                   : GL_ONE,
                        over ? GL_ONE : GL_ZERO, over ? GL_ONE_MINUS_SRC_ALPHA : GL_ONE);
    const auto switched = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
    // OpenGL writes no depth while the test is off. Rules that keep depth without heeding it
    // therefore switch it on and let everything pass.
    switched(GL_DEPTH_TEST, wanted.heeds_depth || wanted.keeps_depth);
    glDepthFunc(wanted.heeds_depth ? GL_LEQUAL : GL_ALWAYS);
    glDepthMask(wanted.keeps_depth);
    switched(GL_CULL_FACE, wanted.hide != Hide::nothing);
    glCullFace(wanted.hide == Hide::fronts ? GL_FRONT : GL_BACK);
}

// The order decides: a material wins over all else, and a lone texture needs `mixed` as soon as
// something plain shares its batch. The last two lines are reached with exactly one texture, which
// is then that of `look`.
const Shader& Canvas::Gl::shader_for(const DrawList::Look& look, const Batch& batch) const {
    if (look.material) return *look.material->shader();
    if (batch.texture_count == 0) return plain;
    if (batch.texture_count > 1 || batch.has_plain) return mixed;
    if (look.filter == Filter::averaged) return averaged;
    return look.texture->is_target() ? from_target : textured;
}

// Expects what `paint` has set: its vertex array bound and the list's data uploaded.
void Canvas::Gl::paint_batch(const DrawList& list, const Batch& batch, const View& view) {
    const DrawList::Look& look = list.looks()[batch.look];
    const Shader& shader = shader_for(look, batch);
    GpuProgram& program = built(shader);
    if (!program.program) return;
    glUseProgram(program.program);
    obey(shader.rules());
    if (look.material)
        set_inputs(program, *look.material,
                   [&](int unit, const Texture* texture) { bind(unit, texture, look.filter); });
    // Every texture that a shader names has to be there, read or not. The last is `source`: uploading uses its unit.
    for (int slot = &shader == &mixed ? Batch::most_textures : 1; slot-- > 0;) {
        // Slots beyond the batch's textures get white. A vertex with slot `Batch::plain`, 255,
        // meets none of the conditions in `mixed` and keeps its plain colour.
        if (slot >= batch.texture_count) {
            bind(slot, nullptr, Filter::nearest);
            continue;
        }
        // Each slot names a look, not a texture, so that its own filter comes along.
        const DrawList::Look& held = list.looks()[batch.textures[slot]];
        bind(slot, held.texture.get(), held.filter);
    }
    // Negative when the program has no such uniform.
    if (program.source_size >= 0) {
        const Texture& source = look.texture ? *look.texture : *white;
        glUniform2f(program.source_size, float(source.width()), float(source.height()));
    }
    // To clip space, where the picture is two units wide and high, and y points up.
    double across = 2 / view.logical.x, down = (view.upside_down ? -2 : 2) / view.logical.y;
    // The mesh's own transform comes first. On a screen of 800 × 600 units, (0, 0) goes to (-1, 1)
    // and (800, 600) to (1, -1); in a target y keeps its direction, so the top is at -1.
    Transform t = Transform{across, 0, 0, down, -1, view.upside_down ? 1.0 : -1.0} * look.mesh_transform;
    const Color& tint = look.mesh_tint;
    // Three vectors of four for the shader: the matrix, the shift with two unused places, the
    // tint.
    std::array<float, 12> place{float(t.xx), float(t.xy), float(t.yx), float(t.yy), float(t.dx), float(t.dy),
                                0,           0,           tint.r,      tint.g,      tint.b,      tint.a};
    // A program keeps its uniforms while others are in use, so the comparison is with what this
    // one last received.
    if (program.sent_place != place) {
        program.sent_place = place;
        glUniform4fv(program.place, 3, place.data());
    }
    clip_to(look.clip, view);

    if (look.mesh) {
        // A mesh is drawn whole from its own buffers. Later batches count on the canvas's vertex
        // array, hence the way back below.
        glBindVertexArray(uploaded(*look.mesh).vertex_array);
        draw_elements(0, look.mesh->indices().size());
        glBindVertexArray(vertex_array);
        return;
    }
    // Mesa's software renderer has a quick way for boxes, but cuts a longer call where none ends, and then misses it.
    constexpr std::uint32_t whole_boxes = 170 * 6;
    // Each part ends with a whole box of six indices: 2500 indices go out as 1020, 1020 and 460.
    for (std::uint32_t drawn = 0; drawn < batch.index_count; drawn += whole_boxes)
        draw_elements(batch.first_index + drawn, std::min(batch.index_count - drawn, whole_boxes));
}

// `first` counts indices; OpenGL wants the distance in bytes within the index buffer of the bound
// vertex array.
void Canvas::Gl::draw_elements(std::size_t first, std::size_t count) {
    glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(first * sizeof(std::uint32_t)));
    ++cost.draw_calls;
    cost.triangles += int(count / 3);
}

Canvas::Canvas() : gl_(std::make_unique<Gl>()) {
#ifdef __GLIBC__
    // Drivers take and free megabytes in each frame. Handed back to the system, every page of them faults again.
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
#endif
}
// Stands here because `Gl` is complete only in this file, and the pointer needs that to destroy
// it.
Canvas::~Canvas() = default;

void Canvas::draw(const DrawList& list, Vec2 logical, int physical_width, int physical_height, Color background,
                  double detail) {
    gl_->cost = {};
    gl_->context->free_unused();
    // The host may have bound other textures since the last frame.
    gl_->bound = {};
    GLint screen = 0;  // not 0 on every host
    // Asked before the targets bind framebuffers of their own.
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &screen);
    gl_->paint_targets(list);
    // At detail 0.5, 1080 pixels become 540; a side never falls below one pixel.
    const auto drawn = [&](int pixels) { return std::max(1, int(std::lround(pixels * detail))); };
    const int width = drawn(physical_width), height = drawn(physical_height);
    const bool coarse = width < physical_width || height < physical_height;
    glBindFramebuffer(GL_FRAMEBUFFER, coarse ? gl_->coarse_picture(width, height) : GLuint(screen));
    gl_->clip_to({}, {});
    glClearColor(background.r, background.g, background.b, background.a);
    glClear(GL_COLOR_BUFFER_BIT);
    gl_->paint(list, {width, height, logical, true});
    if (!coarse) return;
    // The copy heeds the clip as clearing does, and the last batch may have left one.
    gl_->clip_to({}, {});
    // Only the side written to changes; the coarse picture stays bound for reading.
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, GLuint(screen));
    glBlitFramebuffer(0, 0, width, height, 0, 0, physical_width, physical_height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    // Gives the host its framebuffer back, and lets `read_back` read the enlarged picture.
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(screen));
}

// Reads the framebuffer that is bound, which after `draw` is the host's. The lowest row comes
// first, so the rows are turned over: of three, the last becomes the first.
Image Canvas::read_back(int physical_width, int physical_height) const {
    Image drawn(physical_width, physical_height), picture = drawn;
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, physical_width, physical_height, GL_RGBA, GL_UNSIGNED_BYTE, drawn.pixels.data());
    for (int y = 0; y < physical_height; ++y)
        std::copy_n(drawn.at(0, physical_height - 1 - y), std::size_t(physical_width) * 4, picture.at(0, y));
    return picture;
}

// The new `Gl` exists before the old one goes. Resources still hold objects of the old context,
// which `known` no longer accepts, so each is uploaded at its next use.
void Canvas::context_lost() { gl_ = std::make_unique<Gl>(); }

// The reference ends with the current `Gl`, so copy the numbers to keep them beyond
// `context_lost`.
const FrameCost& Canvas::last_cost() const { return gl_->cost; }

}  // namespace engine
