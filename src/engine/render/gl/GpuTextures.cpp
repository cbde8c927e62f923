/*
 * Keeps OpenGL textures in step with the engine's textures, on demand: Handle() makes the OpenGL
 * texture at its first use, and later sends only what was marked as dirty. Colors pass through
 * FillUploadBuffer(), which multiplies them by alpha and appends the mipmaps, and then through
 * Upload(), which walks the same layout of levels. PrepareUpload() does the first step without any
 * OpenGL call, and Handle() sends a result left in m_Prepared as it is. ReadBack() goes the other
 * way and divides the colors by alpha again.
 */
#include "engine/render/gl/GpuTextures.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <bit>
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

// The longer side decides: 300 x 20 pixels give bit_width(300) = 9 levels, the last of them 1 x 1.
int CountMipLevels(int width, int height, bool hasMipmaps) {
    return hasMipmaps ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : 1;
}

// The shorter side reaches 1 first and stays there: at level 5, 300 x 20 pixels become 9 x 1.
int SizeAtLevel(int level, int side) {
    return std::max(side >> level, 1);
}

uint32_t MakeTexture(int width, int height, GLint wrap, bool hasMipmaps, bool isAlphaOnly = false) {
    GLuint handle = 0;
    glGenTextures(1, &handle);
    glBindTexture(GL_TEXTURE_2D, handle);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    if (isAlphaOnly)  // white that is multiplied by its alpha
        for (const GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
    // The size of this storage is fixed from here on. A texture of another size needs a new
    // handle.
    glTexStorage2D(GL_TEXTURE_2D, CountMipLevels(width, height, hasMipmaps), isAlphaOnly ? GL_R8 : GL_RGBA8,
                   width, height);
    return handle;
}

// Two channels of a pixel can be calculated at once, with 8 free bits above each.
constexpr uint32_t TwoChannels = 0x00ff00ff;

// Returns two channels multiplied by `alpha` / 255, rounded.
uint32_t Scaled(uint32_t channels, uint32_t alpha) {
    // Adding 128 rounds both products. Each is at most 255 * 255 + 128 = 65153, so it stays within
    // its 16 bits and can't spill into the other channel. For example, 200 at alpha 128 gives
    // 25728, which the next line turns into (25728 + 100) >> 8 = 100.
    const uint32_t product = channels * alpha + 0x00800080;
    return (product + (product >> 8 & TwoChannels)) >> 8 & TwoChannels;  // a division by 255
}

// Returns the pixel with its color multiplied by its alpha.
uint32_t Premultiplied(uint32_t pixel) {
    // Alpha is the highest byte because the bytes R, G, B, A are read as a little-endian number.
    const uint32_t alpha = pixel >> 24;
    if (alpha == 0 || alpha == 255) return alpha ? pixel : 0;  // most pixels
    return Scaled(pixel & TwoChannels, alpha) | Scaled(pixel >> 8 & 0xff, alpha) << 8 | alpha << 24;
}

// Returns the average of four pixels, channel by channel.
uint32_t Average(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    if (a == b && c == d && a == c) return a;  // most pixels
    constexpr uint32_t Even = TwoChannels, Rounding = 0x00020002;
    // Four channels and the 2 for rounding add up to 1022 at most, which fits into 16 bits. For
    // example, 1, 2, 2 and 2 give (7 + 2) >> 2 = 2.
    const uint32_t even = (a & Even) + (b & Even) + (c & Even) + (d & Even) + Rounding;
    const uint32_t odd = (a >> 8 & Even) + (b >> 8 & Even) + (c >> 8 & Even) + (d >> 8 & Even) + Rounding;
    return (even >> 2 & Even) | (odd >> 2 & Even) << 8;
}

// Writes the next smaller level directly behind the given one, so the memory must already be large
// enough. If a side is one pixel long, the offset to the neighbour is 0 and the same pixel counts
// twice. Of a longer odd side, the last column or row is left out: 5 columns become 2.
void AppendMipmap(uint32_t* pixels, int width, int height) {
    const int right = width > 1 ? 1 : 0, above = height > 1 ? width : 0;
    uint32_t* next = pixels + static_cast<size_t>(width) * height;
    for (int y = 0; y < SizeAtLevel(1, height); y++) {
        const uint32_t* from = pixels + 2 * y * width;
        for (int x = 0; x < SizeAtLevel(1, width); x++, from += 2)
            *next++ = Average(from[0], from[right], from[above], from[above + right]);
    }
}

// Fills `copy` with rows of the texture, their colors multiplied by alpha, and with the mipmaps behind them.
// glGenerateMipmap would interrupt the drawing of the frame, and without a graphics card it takes 60 ms for
// the first textures after each start.
void FillUploadBuffer(const Texture& texture, int firstRow, int endRow, std::vector<uint32_t>& copy) {
    const int width = texture.Width(), height = endRow - firstRow;
    const int levels = CountMipLevels(width, height, texture.hasMipmaps);
    const auto countPixels = [&](int level) {
        return static_cast<size_t>(SizeAtLevel(level, width)) * SizeAtLevel(level, height);
    };
    size_t size = 0;
    for (int level = 0; level < levels; level++) size += countPixels(level);
    // The buffer only grows, so it may be longer than this picture needs. Upload() therefore goes
    // by the sizes of the levels and not by the length of the buffer.
    if (copy.size() < size) copy.resize(size);
    const uint8_t* source = texture.Pixels() + static_cast<size_t>(firstRow) * width * 4;
    for (size_t i = 0; i < countPixels(0); i++, source += 4) {
        uint32_t pixel;
        std::memcpy(&pixel, source, sizeof pixel);
        copy[i] = Premultiplied(pixel);
    }
    uint32_t* pixels = copy.data();
    // Each step reads one level and writes the one behind it, so the loop ends before the last
    // level. The pointer moves on by the size of the level just read: for 4 x 2 pixels, the levels
    // start at 0, 8 and 10.
    for (int level = 0; level + 1 < levels; pixels += countPixels(level++))
        AppendMipmap(pixels, SizeAtLevel(level, width), SizeAtLevel(level, height));
}

// Needs the texture to be bound. `firstRow` is used unchanged at each level, so it must be 0 if
// there are mipmaps; Handle() sees to that.
void Upload(const uint32_t* copy, int width, int firstRow, int endRow, bool hasMipmaps) {
    const int height = endRow - firstRow;
    for (int level = 0; level < CountMipLevels(width, height, hasMipmaps); level++) {
        const int columns = SizeAtLevel(level, width), rows = SizeAtLevel(level, height);
        glTexSubImage2D(GL_TEXTURE_2D, level, 0, firstRow, columns, rows, GL_RGBA, GL_UNSIGNED_BYTE, copy);
        copy += static_cast<size_t>(columns) * rows;
    }
}

uint32_t MakeOnePixelTexture(uint32_t pixel) {
    const uint32_t handle = MakeTexture(1, 1, GL_CLAMP_TO_EDGE, false);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
    return handle;
}

}  // namespace

// Binds the texture only if something is sent, and may bind others on the way, so the caller has
// to bind the returned handle itself.
uint32_t GpuTextures::Handle(const Texture* texture) {
    static const uint32_t white = MakeOnePixelTexture(0xffffffff), clear = MakeOnePixelTexture(0);
    if (!texture) return white;
    if (texture->IsAwaited()) return clear;
    const int width = texture->Width(), height = texture->Height();
    if (!texture->m_Handle) {
        texture->m_Handle =
            MakeTexture(width, height, WrapOf(texture->wrap), texture->hasMipmaps, texture->isAlphaOnly);
        // Of a page for letters, only the rows with letters are sent.
        if (texture->m_FirstDirtyRow >= texture->m_EndOfDirtyRows) texture->m_EndOfDirtyRows = height;
    }
    int first = std::max(texture->m_FirstDirtyRow, 0), end = std::min(texture->m_EndOfDirtyRows, height);
    // This marks the rows as sent. The range is then empty, so if Release() drops the handle, the
    // next call sends the whole height again.
    texture->m_FirstDirtyRow = texture->m_EndOfDirtyRows = 0;
    if (first >= end) return texture->m_Handle;
    if (texture->hasMipmaps) {  // mipmaps are made from the whole picture
        first = 0;
        end = height;
    }

    glBindTexture(GL_TEXTURE_2D, texture->m_Handle);
    texture->TakeAwaited();
    if (texture->isAlphaOnly) {
        // There is one byte per pixel and no color to multiply, so the rows go out directly, and
        // their offset has no factor 4.
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, first, width, end - first, GL_RED, GL_UNSIGNED_BYTE,
                        texture->Pixels() + static_cast<size_t>(first) * width);
    } else if (const std::vector<uint32_t> prepared = std::exchange(texture->m_Prepared, {});
               !prepared.empty()) {
        Upload(prepared.data(), width, first, end, texture->hasMipmaps);
    } else {
        static std::vector<uint32_t> copy;  // reused, because allocating it costs more than filling it
        // The shared buffer ties this function to one thread. PrepareUpload() fills a vector of
        // its own instead.
        FillUploadBuffer(*texture, first, end, copy);
        Upload(copy.data(), width, first, end, texture->hasMipmaps);
    }
    return texture->m_Handle;
}

std::vector<uint32_t> GpuTextures::PrepareUpload(const Texture& texture) {
    std::vector<uint32_t> copy;
    FillUploadBuffer(texture, 0, texture.Height(), copy);
    return copy;
}

void GpuTextures::Release(const Texture& texture) {
    // With the handle set to 0, a second call does nothing, and Handle() would make a new texture.
    const GLuint handle = std::exchange(texture.m_Handle, 0);
    if (handle && Graphics::IsRunning()) glDeleteTextures(1, &handle);
}

void GpuTextures::ReadBack(Texture& texture, uint32_t framebuffer) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
    glReadPixels(0, 0, texture.Width(), texture.Height(), GL_RGBA, GL_UNSIGNED_BYTE, texture.Pixels());
    const size_t size = static_cast<size_t>(texture.Width()) * texture.Height() * 4;
    for (uint8_t* pixel = texture.Pixels(); pixel < texture.Pixels() + size; pixel += 4) {
        const int alpha = pixel[3];
        if (alpha == 0 || alpha == 255) continue;
        // Undoes the multiplication by alpha: 64 at alpha 128 becomes 127. A color greater than
        // its alpha would exceed a byte, as 130 at alpha 128 gives 258, so the result is limited
        // to 255. Alpha 0 was skipped above, as it can't be a divisor.
        for (int i = 0; i < 3; i++) pixel[i] = static_cast<uint8_t>(std::min(pixel[i] * 255 / alpha, 255));
    }
}

}  // namespace engine
