/*
 * Turns a shader's texts into a linked program and feeds it a material's values. Each text is set
 * into a frame that supplies the declarations and `main`, so a shader writes only `vertex` or
 * `fragment`. After linking, `build_program` asks the driver which uniforms are in use and records
 * them as inputs; `set_inputs` later looks each one up in the material by name. Both need a
 * current graphics context.
 */
#include "engine/canvas/program.h"

#include <fmt/format.h>

#include <cstdio>

namespace engine {
namespace {

constexpr int first_material_unit = 1;  // `source` has unit 0

constexpr std::string_view vertex_frame = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
layout(location = 0) in vec4 mesh_position;
layout(location = 1) in vec2 mesh_uv;
layout(location = 2) in vec4 mesh_color;
layout(location = 3) in vec4 mesh_extra;
layout(location = 5) in float canvas_depth;
uniform vec4 canvas_place[3];  // a matrix, an offset, a tint
out vec2 canvas_uv;
out vec4 canvas_color;
float canvas_away = 1.0, canvas_z = 0.0;
#line 1
{}
void main() {{
    vec2 position = mesh_position.xy;
    vertex(position);
    gl_Position = vec4(dot(canvas_place[0].xy, position), dot(canvas_place[0].zw, position), canvas_z, 1.0);
    gl_Position.xy += canvas_place[1].xy;
    gl_Position *= canvas_depth * canvas_away;
    canvas_uv = mesh_uv;
    canvas_color = mesh_color * canvas_place[2];
}}
)";

// The second gap takes what is added to the result. `canvas_nothing` is not set here, and uniforms
// start at zero after linking, so adding it changes no colour.
constexpr std::string_view fragment_frame = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
uniform sampler2D source;
uniform vec2 source_size;
uniform vec4 canvas_nothing;
in vec2 canvas_uv;
in vec4 canvas_color;
out vec4 canvas_result;
#line 1
{}
void main() {{ canvas_result = fragment(canvas_uv, canvas_color){}; }}
)";

// Mesa's software renderer has a fast path for the simplest shaders that mixes up their colour parts ("color.a *
// color" becomes "color * color"). A sum keeps them off it; the canvas's own need no such care, and are faster.
constexpr std::string_view off_fast_path = " + canvas_nothing";

// Returns the shader's name even on failure, so the caller deletes it either way. Messages are
// appended, so that faults of both stages are reported together.
GLuint compile(GLenum stage, const std::string& text, std::string& problem) {
    const char* start = text.c_str();
    GLuint made = glCreateShader(stage);
    glShaderSource(made, 1, &start, nullptr);
    glCompileShader(made);
    GLint fine = 0;
    glGetShaderiv(made, GL_COMPILE_STATUS, &fine);
    if (!fine) {
        char log[2048] = "";
        glGetShaderInfoLog(made, sizeof log, nullptr, log);
        problem += fmt::format("{}: {}", stage == GL_VERTEX_SHADER ? "vertex" : "fragment", log);
    }
    return made;
}

// Single floats, ints and bools all come to one.
int parts_of(GLenum type) {
    switch (type) {
        case GL_FLOAT_VEC2:
            return 2;
        case GL_FLOAT_VEC3:
            return 3;
        case GL_FLOAT_VEC4:
            return 4;
        default:
            return 1;
    }
}

// Any value but a texture, as a row of numbers.
struct Numbers {
    std::vector<float>& out;

    // Whole numbers pass through float, which is exact up to 16777216.
    void operator()(int value) { out.push_back(float(value)); }
    void operator()(float value) { out.push_back(value); }
    template <std::size_t n>
    void operator()(const std::array<float, n>& value) {
        out.insert(out.end(), value.begin(), value.end());
    }
    template <class T>
    void operator()(const std::vector<T>& values) {
        // Each element goes through the overloads above, so a list of arrays becomes one flat row.
        for (const T& value : values) (*this)(value);
    }
    // Adds nothing, but `std::visit` needs an answer for every kind of value.
    void operator()(const TextureRef&) {}
};

}  // namespace

std::unique_ptr<GpuProgram> build_program(const std::shared_ptr<GpuContext>& context, const Shader& shader) {
    std::string_view vertex_text = "void vertex(inout vec2 position) {}", end;
    std::string_view fragment_text = "vec4 fragment(vec2 uv, vec4 color) { return texture(source, uv) * color; }";
    if (!shader.vertex().empty()) vertex_text = shader.vertex();
    if (!shader.fragment().empty()) fragment_text = shader.fragment(), end = off_fast_path;

    std::string problem;
    GLuint vertex = compile(GL_VERTEX_SHADER, fmt::format(vertex_frame, vertex_text), problem);
    GLuint fragment = compile(GL_FRAGMENT_SHADER, fmt::format(fragment_frame, fragment_text, end), problem);
    auto made = std::make_unique<GpuProgram>(context);
    GLuint program = glCreateProgram();
    // Owned from here on, before anything can fail.
    made->program = GpuName(context, program, [](GLuint old) { glDeleteProgram(old); });
    if (problem.empty()) {
        glAttachShader(program, vertex);
        glAttachShader(program, fragment);
        glLinkProgram(program);
        GLint fine = 0;
        glGetProgramiv(program, GL_LINK_STATUS, &fine);
        if (!fine) {
            char log[2048] = "";
            glGetProgramInfoLog(program, sizeof log, nullptr, log);
            problem = fmt::format("linking: {}", log);
        }
    }
    // Attached shaders are only marked by this and live on until the program is deleted.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    // A failure gives an object with an empty program and no inputs, not a null pointer.
    if (!problem.empty()) {
        fmt::print(stderr, "shader \"{}\" draws nothing: {}\n", shader.name(), problem);
        made->program = {};
        return made;
    }

    // `glUniform` calls act on the program in use, so this has to come before them. It is still in
    // use on return.
    glUseProgram(program);
    made->place = glGetUniformLocation(program, "canvas_place");
    made->source_size = glGetUniformLocation(program, "source_size");
    glUniform1i(glGetUniformLocation(program, "source"), 0);

    GLint count = 0;
    int unit = first_material_unit;
    glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    // Only uniforms that the linked code really uses are listed, so a material value that the
    // shader ignores gets no input.
    for (GLint i = 0; i < count; ++i) {
        char name[256] = "";
        GpuProgram::Input input;
        glGetActiveUniform(program, GLuint(i), sizeof name, nullptr, &input.count, &input.type, name);
        input.place = glGetUniformLocation(program, name);
        input.name = name;
        // The driver names an array by its first element, `name[0]`, while the material is asked
        // for `name`.
        if (input.name.ends_with("[0]")) input.name.resize(input.name.size() - 3);
        if (input.name.starts_with("canvas_") || input.name == "source" || input.name == "source_size") continue;
        if (input.type == GL_SAMPLER_2D) {
            // An array of textures takes units in a row: if the first has three, it gets 1 to 3
            // and the next sampler starts at 4. Units stay set in the program, so later only
            // textures have to be bound.
            input.texture_unit = unit;
            std::vector<GLint> units;
            while (int(units.size()) < input.count) units.push_back(unit++);
            glUniform1iv(input.place, input.count, units.data());
        }
        made->inputs.push_back(std::move(input));
    }
    return made;
}

// The program must be in use already, since the values go to whichever one is.
void set_inputs(const GpuProgram& program, const Material& material,
                const std::function<void(int unit, const Texture*)>& bind) {
    std::vector<float> numbers;
    for (const GpuProgram::Input& input : program.inputs) {
        const ShaderValue* value = material.get(input.name);
        if (input.type == GL_SAMPLER_2D) {
            const TextureRef* texture = value ? std::get_if<TextureRef>(value) : nullptr;
            // A missing value, or one that is no texture, is passed on as null.
            bind(input.texture_unit, texture ? texture->get() : nullptr);
            continue;
        }
        numbers.clear();
        if (value) std::visit(Numbers{numbers}, *value);
        // Fills up with zeros or cuts off, so that the driver reads exactly what is there: two
        // vec3 need 6 numbers, and 4 given ones get two zeros. A value the material lacks becomes
        // all zeros; otherwise the program would keep the one set before.
        numbers.resize(std::size_t(parts_of(input.type)) * input.count);
        switch (input.type) {
            case GL_FLOAT:
                glUniform1fv(input.place, input.count, numbers.data());
                break;
            case GL_FLOAT_VEC2:
                glUniform2fv(input.place, input.count, numbers.data());
                break;
            case GL_FLOAT_VEC3:
                glUniform3fv(input.place, input.count, numbers.data());
                break;
            case GL_FLOAT_VEC4:
                glUniform4fv(input.place, input.count, numbers.data());
                break;
            default: {  // int and bool
                // Fractions are dropped towards zero: 2.9 becomes 2.
                std::vector<GLint> whole(numbers.begin(), numbers.end());
                glUniform1iv(input.place, input.count, whole.data());
            }
        }
    }
}

}  // namespace engine
