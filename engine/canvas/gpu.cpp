/*
 * Makes names on the graphics card and pairs each with the function that deletes it. ~GpuName only
 * puts the pair into the context's list, and free_unused empties that list later, so it has to run
 * while the graphics context is current.
 */
#include "engine/canvas/gpu.h"

namespace engine {

void GpuContext::free_unused() {
    for (auto [free, name] : unused) free(name);
    unused.clear();
}

GpuName GpuName::texture(const std::shared_ptr<GpuContext>& context) {
    GLuint name = 0;
    glGenTextures(1, &name);
    // The lambda captures nothing, so it converts to the plain function pointer that
    // GpuContext::Free asks for.
    return {context, name, [](GLuint old) { glDeleteTextures(1, &old); }};
}

GpuName GpuName::buffer(const std::shared_ptr<GpuContext>& context) {
    GLuint name = 0;
    glGenBuffers(1, &name);
    return {context, name, [](GLuint old) { glDeleteBuffers(1, &old); }};
}

GpuName GpuName::framebuffer(const std::shared_ptr<GpuContext>& context) {
    GLuint name = 0;
    glGenFramebuffers(1, &name);
    return {context, name, [](GLuint old) { glDeleteFramebuffers(1, &old); }};
}

GpuName GpuName::vertex_array(const std::shared_ptr<GpuContext>& context) {
    GLuint name = 0;
    glGenVertexArrays(1, &name);
    return {context, name, [](GLuint old) { glDeleteVertexArrays(1, &old); }};
}

GpuName GpuName::sampler(const std::shared_ptr<GpuContext>& context) {
    GLuint name = 0;
    glGenSamplers(1, &name);
    return {context, name, [](GLuint old) { glDeleteSamplers(1, &old); }};
}

}  // namespace engine
