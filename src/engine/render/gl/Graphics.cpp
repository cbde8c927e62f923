/*
 * Keeps track of whether there is an OpenGL context, and makes one without a window if needed. The
 * state decides what may be called: Start() tries to make a context once, UseCurrentContext()
 * takes over one that is already current, and after Stop() the code that releases handles makes no
 * more OpenGL calls. MakeProgram() and StreamBuffer need a current context.
 */
#include "engine/render/gl/Graphics.h"

#include <epoxy/egl.h>
#include <epoxy/gl.h>

#include <string>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace engine::Graphics {
namespace {

enum class State { NotStarted, Running, Missing };
State state = State::NotStarted;

// Asking for an extension without a display is allowed for those of EGL itself, so this works
// before any display is open.
EGLDisplay FindDisplay() {
    // Mesa can draw without any display. Other drivers need the default one.
    if (epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless"))
        return eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    return eglGetDisplay(EGL_DEFAULT_DISPLAY);
}

bool MakeOwnContext() {
    const EGLDisplay display = FindDisplay();
    if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr) ||
        !eglBindAPI(EGL_OPENGL_ES_API))
        return false;
    const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT,
                             EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    // The call also succeeds if no configuration fits, and then only the count tells.
    if (!eglChooseConfig(display, wanted, &config, 1, &count) || count == 0) return false;
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    const EGLContext context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
    if (context == EGL_NO_CONTEXT) return false;
    // One pixel is enough, because framebuffer objects bring their own memory.
    const EGLint size[] = {EGL_WIDTH, 1, EGL_HEIGHT, 1, EGL_NONE};
    const EGLSurface surface = eglCreatePbufferSurface(display, config, size);
    return eglMakeCurrent(display, surface, surface, context);
}

uint32_t Compile(GLenum kind, const char* source) {
    // #version has to come first in a shader, and fragment shaders have no default precision for
    // floats. The two added lines shift the line numbers in error messages by 2.
    const std::string text = std::string("#version 300 es\nprecision highp float;\n") + source;
    const char* lines = text.c_str();
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &lines, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return shader;
    char message[1024] = {};
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    LogError(std::string("A shader does not compile: ") + message);
    // The handle is returned even after an error. Linking then fails too, and MakeProgram() logs
    // that as well.
    return shader;
}

}  // namespace

// A failure is remembered, so later calls return false at once without another warning. The same
// holds after Stop().
bool Start() {
    if (state != State::NotStarted) return state == State::Running;
    state = MakeOwnContext() ? State::Running : State::Missing;
    if (state == State::Missing) LogWarning("There is no graphics device: nothing will be drawn.");
    return state == State::Running;
}

bool IsRunning() {
    return state == State::Running;
}

// Only notes that a context is current; the caller must have made it so. If this comes before
// Start(), no other context is made.
void UseCurrentContext() {
    state = State::Running;
}

void Stop() {
    state = State::Missing;
}

uint32_t MakeProgram(const char* vertexSource, const char* fragmentSource) {
    const GLuint program = glCreateProgram();
    for (const GLuint shader :
         {Compile(GL_VERTEX_SHADER, vertexSource), Compile(GL_FRAGMENT_SHADER, fragmentSource)}) {
        glAttachShader(program, shader);
        // An attached shader is only marked here, and goes when its program does.
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (!linked) {
        char message[1024] = {};
        glGetProgramInfoLog(program, sizeof message, nullptr, message);
        LogError(std::string("A shader does not link: ") + message);
    }
    return program;
}

// Returns -1 if the program doesn't use the name. Setting a uniform at -1 has no effect.
int UniformLocation(uint32_t program, const char* name) {
    return glGetUniformLocation(program, name);
}

uint32_t StreamBuffer::Fill(const void* data, size_t size) {
    // The first call in a new frame starts again with the first storage of that frame's list.
    // Frame 7 uses list 7 % 3 = 1, which was last written in frame 4.
    if (std::exchange(m_Frame, Time::FrameCount()) != Time::FrameCount()) m_NumFilled = 0;
    std::vector<Storage>& storages = m_Storages[static_cast<size_t>(m_Frame) % std::size(m_Storages)];
    if (m_NumFilled == storages.size()) glGenBuffers(1, &storages.emplace_back().handle);
    Storage& storage = storages[m_NumFilled++];
    glBindBuffer(m_Target, storage.handle);
    if (size > storage.size) {
        // Half as much again is added, so that data growing slowly don't need new memory each
        // time: 1000 bytes reserve 1500.
        storage.size = size + size / 2;
        glBufferData(m_Target, static_cast<GLsizeiptr>(storage.size), nullptr, GL_STREAM_DRAW);
    }
    if (size > 0) glBufferSubData(m_Target, 0, static_cast<GLsizeiptr>(size), data);
    return storage.handle;
}

}  // namespace engine::Graphics
