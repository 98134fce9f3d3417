#pragma once
// A graphics context without a window: it draws into memory, on the graphics card or with Mesa's software renderer.
#include <memory>

#include "engine/base/result.h"

namespace engine {

class EglContext {
public:
    static Result<std::unique_ptr<EglContext>> create(int width, int height);  // and makes it current
    ~EglContext();
    EglContext(const EglContext&) = delete;
    EglContext& operator=(const EglContext&) = delete;

    Result<void> resize(int width, int height);  // what was drawn is lost, the context's objects stay
    void make_current();
    void resume();  // after another one was current

private:
    EglContext() = default;
    void* display_ = nullptr;
    void* config_ = nullptr;
    void* context_ = nullptr;
    void* surface_ = nullptr;
};

}  // namespace engine
