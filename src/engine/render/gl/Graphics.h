#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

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

// A buffer that is filled anew for each image. The device may still be reading what the last images wrote, so
// three frames take turns.
class StreamBuffer {
  public:
    explicit StreamBuffer(uint32_t target) : m_Target(target) {}
    uint32_t Fill(const void* data, size_t size);  // leaves it bound, and gives its handle

  private:
    struct Storage {
        uint32_t handle = 0;
        size_t size = 0;
    };
    uint32_t m_Target;
    std::vector<Storage> m_Storages[3];  // of each frame, in the order in which it fills them
    int64_t m_Frame = -1;
    size_t m_NumFilled = 0;
};

}  // namespace engine::Graphics
