#pragma once

#include <cstddef>
#include <cstdint>

// The graphics device: its context, and the few things all drawing code needs from it. Only sources that draw
// include this.
namespace engine::Graphics {

// Gives the device a context of its own when no window brought one. False, with one warning in the log, where
// there is no device.
bool Start();
bool IsRunning();
void UseCurrentContext();  // a window's
void Stop();               // the context is going, and all that was in it

// Sources without the version line. Programs live as long as the context.
uint32_t MakeProgram(const char* vertexSource, const char* fragmentSource);
int UniformPlace(uint32_t program, const char* name);

// A buffer that is filled anew for each image, and grows as needed.
class StreamBuffer {
  public:
    explicit StreamBuffer(uint32_t target) : m_Target(target) {}
    uint32_t Fill(const void* data, size_t size);  // leaves it bound, and gives its handle

  private:
    uint32_t m_Target;
    uint32_t m_Handle = 0;
    size_t m_Size = 0;
};

}  // namespace engine::Graphics
