/*
 * Keeps an OpenGL texture for each engine texture that has been asked for, and uploads only the
 * rows that changed since the last call. The handle and the range of new rows live in the Texture
 * itself, so Handle() can create, fill or refresh the copy, and does little when nothing changed.
 * Pixels are multiplied by alpha in a scratch buffer on the way up, and ReadBack() divides them
 * again on the way down. The functions change OpenGL's bindings and don't restore them.
 */
#include "engine/render/gl/TextureMemory.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

#include "engine/render/Texture.h"
#include "engine/render/gl/Graphics.h"

namespace engine {
namespace {

GLint WrapOf(Texture::Wrap wrap) {
    return wrap == Texture::Wrap::Repeat   ? GL_REPEAT
           : wrap == Texture::Wrap::Mirror ? GL_MIRRORED_REPEAT
                                           : GL_CLAMP_TO_EDGE;
}

// Multiplies two bytes as if 255 were 1, rounded to the nearest: 200 and 128 give (25600 + 127) /
// 255 = 100.
uint8_t Times(uint8_t a, uint8_t b) {
    return static_cast<uint8_t>((a * b + 127) / 255);
}

// Leaves the new texture bound, which both callers rely on for their glTexImage2D.
uint32_t MakeTexture(GLint wrap, bool hasMipmaps) {
    GLuint handle = 0;
    glGenTextures(1, &handle);
    glBindTexture(GL_TEXTURE_2D, handle);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    return handle;
}

uint32_t WhiteTexture() {
    static const uint32_t white = [] {
        const uint32_t handle = MakeTexture(GL_CLAMP_TO_EDGE, false);
        const uint32_t pixel = 0xffffffff;
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
        return handle;
    }();
    return white;
}

}  // namespace

uint32_t TextureMemory::Handle(const Texture* texture) {
    if (!texture) return WhiteTexture();
    const int width = texture->Width();
    if (!texture->m_Handle) {
        texture->m_Handle = MakeTexture(WrapOf(texture->wrap), texture->hasMipmaps);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, texture->Height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     nullptr);
        // The new texture has storage but no content, so every row counts as new and the upload
        // below fills it.
        texture->m_FirstNewRow = 0;
        texture->m_EndOfNewRows = texture->Height();
    }
    const int first = std::max(texture->m_FirstNewRow, 0);
    const int rows = std::min(texture->m_EndOfNewRows, texture->Height()) - first;
    texture->m_FirstNewRow = texture->m_EndOfNewRows = 0;
    if (rows <= 0) return texture->m_Handle;

    const uint8_t* source = texture->Pixels() + static_cast<size_t>(first) * width * 4;
    const size_t size = static_cast<size_t>(rows) * width * 4;
    static std::vector<uint8_t> pixels;  // reused, because allocating it costs more than filling it
    if (pixels.size() < size) pixels.resize(size);
    for (size_t i = 0; i < size; i += 4) {
        const uint8_t alpha = source[i + 3];
        std::memcpy(&pixels[i], &source[i], 4);
        if (alpha == 255) continue;
        for (size_t channel = 0; channel < 3; channel++)
            pixels[i + channel] = Times(pixels[i + channel], alpha);
    }
    glBindTexture(GL_TEXTURE_2D, texture->m_Handle);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, first, width, rows, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    if (texture->hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
    return texture->m_Handle;
}

void TextureMemory::Release(const Texture& texture) {
    // Zero afterwards, so a second call deletes nothing and a later Handle() makes a new copy.
    const GLuint handle = std::exchange(texture.m_Handle, 0);
    if (handle && Graphics::IsRunning()) glDeleteTextures(1, &handle);
}

void TextureMemory::ReadBack(Texture& texture, uint32_t framebuffer) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
    glReadPixels(0, 0, texture.Width(), texture.Height(), GL_RGBA, GL_UNSIGNED_BYTE, texture.Pixels());
    const size_t size = static_cast<size_t>(texture.Width()) * texture.Height() * 4;
    for (uint8_t* pixel = texture.Pixels(); pixel < texture.Pixels() + size; pixel += 4) {
        const int alpha = pixel[3];
        if (alpha == 0 || alpha == 255) continue;
        // A color can be larger than its alpha, so the result is capped: 100 at alpha 128 gives
        // 199, but 200 at alpha 128 would give 398.
        for (int i = 0; i < 3; i++) pixel[i] = static_cast<uint8_t>(std::min(pixel[i] * 255 / alpha, 255));
    }
}

}  // namespace engine
