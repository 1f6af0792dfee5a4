#include "Counters.h"

#include <epoxy/gl.h>

#include <cstdlib>
#include <new>

namespace {

thread_local std::size_t allocations = 0;
std::size_t glObjects = 0;

void* Allocate(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size == 0 ? 1 : size)) {
        return memory;
    }
    throw std::bad_alloc();
}

/// OpenGL is called through pointers. This replaces one of them, so that the objects which it makes are counted.
template <auto& Pointer>
void CountGenerated() {
    static const auto original = Pointer;
    Pointer = [](GLsizei count, GLuint* names) {
        glObjects += static_cast<std::size_t>(count);
        original(count, names);
    };
}

bool WatchGl() {
    // The first call of each finds the driver's function and replaces the pointer, so it comes before ours.
    GLuint name = 0;
    glGenTextures(0, &name);
    glGenBuffers(0, &name);
    glGenFramebuffers(0, &name);
    glGenRenderbuffers(0, &name);
    glGenSamplers(0, &name);
    glGenVertexArrays(0, &name);
    CountGenerated<epoxy_glGenTextures>();
    CountGenerated<epoxy_glGenBuffers>();
    CountGenerated<epoxy_glGenFramebuffers>();
    CountGenerated<epoxy_glGenRenderbuffers>();
    CountGenerated<epoxy_glGenSamplers>();
    CountGenerated<epoxy_glGenVertexArrays>();
    return true;
}

}  // namespace

std::size_t AllocationsSoFar() {
    return allocations;
}

std::size_t GlObjectsSoFar() {
    static const bool isWatching = WatchGl();
    return isWatching ? glObjects : 0;
}

void* operator new(std::size_t size) {
    return Allocate(size);
}
void* operator new[](std::size_t size) {
    return Allocate(size);
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete[](void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}
void operator delete[](void* memory, std::size_t) noexcept {
    std::free(memory);
}
