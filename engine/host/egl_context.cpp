#include "engine/host/egl_context.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <fmt/format.h>

namespace engine {
namespace {

// Mesa's display without any window system; elsewhere the system's own.
EGLDisplay open_display() {
    for (EGLDisplay display : {eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr),
                               eglGetDisplay(EGL_DEFAULT_DISPLAY)})
        if (display != EGL_NO_DISPLAY && eglInitialize(display, nullptr, nullptr)) return display;
    return EGL_NO_DISPLAY;
}

Error failure(std::string_view step) {
    return {fmt::format("no graphics context without a window: {} failed ({:#x})", step, eglGetError())};
}

}  // namespace

Result<std::unique_ptr<EglContext>> EglContext::create(int width, int height) {
    std::unique_ptr<EglContext> made(new EglContext);
    made->display_ = open_display();
    if (!made->display_ || !eglBindAPI(EGL_OPENGL_ES_API)) return failure("opening the display");

    const EGLint wanted[] = {EGL_SURFACE_TYPE,
                             EGL_PBUFFER_BIT,
                             EGL_RENDERABLE_TYPE,
                             EGL_OPENGL_ES3_BIT,
                             EGL_RED_SIZE,
                             8,
                             EGL_GREEN_SIZE,
                             8,
                             EGL_BLUE_SIZE,
                             8,
                             EGL_ALPHA_SIZE,
                             8,
                             EGL_NONE};
    EGLint found = 0;
    if (!eglChooseConfig(made->display_, wanted, &made->config_, 1, &found) || found == 0)
        return failure("choosing a pixel format");
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    made->context_ = eglCreateContext(made->display_, made->config_, EGL_NO_CONTEXT, version);
    if (!made->context_) return failure("creating an OpenGL ES 3 context");
    if (Result<void> sized = made->resize(width, height); !sized) return Error{sized.error()};
    return made;
}

EglContext::~EglContext() {
    // The display stays open: others may use it.
    if (eglGetCurrentContext() == context_) eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (surface_) eglDestroySurface(display_, surface_);
    if (context_) eglDestroyContext(display_, context_);
}

Result<void> EglContext::resize(int width, int height) {
    const EGLint size[] = {EGL_WIDTH, width, EGL_HEIGHT, height, EGL_NONE};
    EGLSurface surface = eglCreatePbufferSurface(display_, config_, size);
    if (!surface) return failure(fmt::format("a picture of {} × {} pixels", width, height));
    std::swap(surface, surface_);
    make_current();
    if (surface) eglDestroySurface(display_, surface);
    return {};
}

void EglContext::resume() {
    if (eglGetCurrentContext() != context_) make_current();
}

void EglContext::make_current() {
    check(eglMakeCurrent(display_, surface_, surface_, context_), "a graphics context can be made current");
}

}  // namespace engine

// Drivers are loaded late. The leak sanitizer guesses where the thread-local memory of such libraries begins, and
// crashes at exit in one of 256 cases.
extern "C" const char* __asan_default_options();
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
