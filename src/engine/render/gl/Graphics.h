#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

// The OpenGL context, and a few functions that all drawing code needs. Only files that draw include this
// header.
namespace engine::Graphics {

// Creates a context if no window has provided one. Returns false if there is no graphics device; the first
// time, this also logs a warning.
bool Start();
bool IsRunning();
void UseCurrentContext();  // uses the context of a window
void Stop();               // call this before the context is destroyed

// Compiles a shader program. The sources have no #version line. Programs exist as long as the context.
uint32_t MakeProgram(const char* vertexSource, const char* fragmentSource);
int UniformLocation(uint32_t program, const char* name);

// A buffer whose data are written again for each image. The graphics device may still be reading the data of
// earlier images, so three frames use different storages in turn.
class StreamBuffer {
  public:
    explicit StreamBuffer(uint32_t target) : m_Target(target) {}
    uint32_t Fill(const void* data, size_t size);  // leaves the buffer bound, and returns its handle

  private:
    struct Storage {
        uint32_t handle = 0;
        size_t size = 0;
    };
    uint32_t m_Target;
    // One list for each of three frames; each call of Fill() in a frame uses the next storage.
    std::vector<Storage> m_Storages[3];
    int64_t m_Frame = -1;
    size_t m_NumFilled = 0;
};

}  // namespace engine::Graphics
