/*
 * Draws into multisampled buffers and turns the result into a texture that can be shown. In each
 * frame, Bind() comes first and makes the buffers anew if the size or the quality has changed;
 * Resolve() then copies the colors into m_Resolved, and Show() draws that texture into whatever
 * target is bound. KeepAsPrevious() puts the resolved picture aside, so that Show() can blend a
 * later one over it.
 */
#include "engine/render/gl/RenderTarget.h"

#include <epoxy/gl.h>

#include <initializer_list>
#include <utility>

#include "engine/math/Numbers.h"
#include "engine/math/Rect.h"
#include "engine/platform/Quality.h"
#include "engine/render/gl/Graphics.h"
#include "engine/render/gl/WorldShaders.h"

namespace engine {
namespace {

// The alpha of the picture is ignored; Show() blends by a constant instead.
constexpr char CopyFragment[] = R"(
uniform sampler2D picture;
in vec2 uv;
out vec4 result;
void main() {
    result = vec4(texture(picture, uv).rgb, 1.0);
}
)";

}  // namespace

void RenderTarget::MakeResolved() {
    if (m_Resolved.width == m_Width && m_Resolved.height == m_Height) return;
    m_Resolved.width = m_Width;
    m_Resolved.height = m_Height;
    // The names are made once, and a new size only replaces the memory behind them. The contents
    // are undefined until the next Resolve().
    if (!m_Resolved.texture) {
        glGenFramebuffers(1, &m_Resolved.framebuffer);
        glGenTextures(1, &m_Resolved.texture);
    }
    glBindTexture(GL_TEXTURE_2D, m_Resolved.texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, m_Width, m_Height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    // The default filter expects mipmaps, and without them the texture would count as incomplete.
    for (const GLenum side : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, side, GL_LINEAR);
    for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, axis, GL_CLAMP_TO_EDGE);
    glBindFramebuffer(GL_FRAMEBUFFER, m_Resolved.framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_Resolved.texture, 0);
}

void RenderTarget::Make() {
    // This may leave the other framebuffer bound, so it comes before the multisampled one is
    // bound.
    MakeResolved();
    if (!m_Multisampled) {
        glGenFramebuffers(1, &m_Multisampled);
        glGenRenderbuffers(2, m_Buffers);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, m_Multisampled);
    const GLenum formats[] = {GL_RGBA8, GL_DEPTH_COMPONENT24};
    const GLenum attachments[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT};
    for (int i = 0; i < 2; i++) {
        glBindRenderbuffer(GL_RENDERBUFFER, m_Buffers[i]);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, m_Samples, formats[i], m_Width, m_Height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachments[i], GL_RENDERBUFFER, m_Buffers[i]);
    }
}

void RenderTarget::Bind(int width, int height) {
    if (width != m_Width || height != m_Height || m_Samples != Quality::AntiAliasing()) {
        m_Samples = Quality::AntiAliasing();
        m_Width = width;
        m_Height = height;
        Make();
    }
    glBindFramebuffer(GL_FRAMEBUFFER, m_Multisampled);
    glViewport(0, 0, width, height);
    // This switch holds for all targets and not just for this one, so it has to be turned off
    // explicitly as well.
    discardsPixels ? glEnable(GL_RASTERIZER_DISCARD) : glDisable(GL_RASTERIZER_DISCARD);
}

uint32_t RenderTarget::Resolve() {
    // No pixel was filled, so the texture keeps what an earlier call put there.
    if (discardsPixels) return m_Resolved.texture;
    glDisable(GL_SCISSOR_TEST);  // the scissor test would also clip the copy
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_Multisampled);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_Resolved.framebuffer);
    // Resolving samples requires both rectangles to be equal, which MakeResolved() ensures by
    // giving the texture the same size. Depth isn't copied.
    glBlitFramebuffer(0, 0, m_Width, m_Height, 0, 0, m_Width, m_Height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, m_Multisampled);
    return m_Resolved.texture;
}

void RenderTarget::KeepAsPrevious() {
    // The two textures take turns. After the swap, m_Resolved is the older one, which may have
    // another size or not exist yet, so it is adapted. It needs a new Resolve() before it is
    // shown.
    std::swap(m_Resolved, m_Previous);
    MakeResolved();
}

// A software driver translates glBlitFramebuffer to shader code again at each start, which takes 25 ms, but
// it keeps the translations of the game's own shaders.
void RenderTarget::Show(const Rect& rect, float opacity) const {
    static const uint32_t program = Graphics::MakeProgram(Shaders::FullScreenVertex, CopyFragment);
    glViewport(RoundToInt(rect.x), RoundToInt(rect.y), RoundToInt(rect.width), RoundToInt(rect.height));
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glUseProgram(program);
    glBindVertexArray(0);
    // The previous picture is drawn opaque first, and the new one is mixed over it. At opacity
    // 0.25, a new value of 200 over an old one of 100 gives 50 + 75 = 125. If none was kept, the
    // contents of the target shine through instead.
    if (opacity < 1.0f) {
        glBindTexture(GL_TEXTURE_2D, m_Previous.texture);
        if (m_Previous.texture) glDrawArrays(GL_TRIANGLES, 0, 3);
        glEnable(GL_BLEND);
        glBlendFunc(GL_CONSTANT_ALPHA, GL_ONE_MINUS_CONSTANT_ALPHA);
        glBlendColor(0.0f, 0.0f, 0.0f, opacity);
    }
    glBindTexture(GL_TEXTURE_2D, m_Resolved.texture);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace engine
