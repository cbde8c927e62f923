#pragma once

#include <cstdint>
#include <cstdlib>
#include <future>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Files.h"
#include "engine/math/Color.h"
#include "engine/math/Vector2.h"

namespace engine {

struct PictureRecipe;

// A picture in memory. The graphics device gets a copy when it is first drawn.
class Texture {
  public:
    enum class Wrap { Clamp, Repeat, Mirror };

    Texture(int width, int height, Color color = Color::Clear());
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // Reads content/<name>.png, or draws the recipe in content/<name>.json.
    static std::shared_ptr<const Texture> Load(std::string_view contentName);
    static bool Exists(std::string_view contentName);
    static std::shared_ptr<Texture> FromPng(const Bytes& png);  // null if the bytes aren't a complete picture
    // The build draws all recipes once and stores the pictures in this folder, in the format of ToBytes(),
    // because reading them is faster than drawing.
    static constexpr std::string_view DrawnFolder = "Drawn";
    Bytes ToBytes() const;
    // Keeps the bytes of a PNG file of ours or of ToBytes(), and unpacks them when the pixels are needed.
    static std::shared_ptr<Texture> FromBytes(const Bytes& bytes);
    Bytes ToPng() const;
    Bytes ToSmallPng() const;  // opaque, with at most 256 colors

    int Width() const { return m_Width; }
    int Height() const { return m_Height; }
    // Four bytes for each pixel: red, green, blue, alpha. The lowest row comes first.
    const uint8_t* Pixels() const { return EnsurePixels(); }
    uint8_t* Pixels() { return EnsurePixels(); }
    Color GetPixel(int x, int y) const;
    void SetPixel(int x, int y, Color color);
    // Interpolates between the four nearest pixels. (0, 0) is the lower left corner of the picture, (1, 1)
    // the upper right one.
    Color Sample(Vector2 uv) const;

    // Takes over the pixels of a picture of the same size, which another thread is making. Until it is done,
    // a window shows this texture as transparent. Functions that need its pixels wait for them.
    void Await(std::future<std::shared_ptr<Texture>> picture) { m_Awaited = std::move(picture); }
    bool IsAwaited() const;  // always false without a window, where no later picture follows

    // Another thread unpacks a picture from FromBytes() for the graphics device. Returns whether it is ready.
    bool Preload() const;
    // Does most of what the first drawing would do. For threads that make a picture to be awaited.
    void PrepareUpload() const;

    // Call this after changing pixels. The rows from `firstRow` to before `endRow` are sent to the graphics
    // device when the texture is drawn again.
    void MarkDirty() { MarkDirty(0, m_Height); }
    void MarkDirty(int firstRow, int endRow);

    // Numbers the textures from 1, in the order in which they were made. Drawing is sorted by this number.
    uint32_t Number() const { return m_Number; }

    // Set these before the texture is first drawn.
    Wrap wrap = Wrap::Clamp;
    bool hasMipmaps = false;
    bool isAlphaOnly = false;  // white, and Pixels() has one byte for each pixel: its alpha

  private:
    friend class GpuTextures;

    uint8_t* EnsurePixels() const;
    void TakeAwaited() const;
    void Unpack() const;
    size_t SizeInBytes() const {
        return (isAlphaOnly ? 1 : 4) * static_cast<size_t>(m_Width) * static_cast<size_t>(m_Height);
    }

    uint32_t m_Number;
    int m_Width;
    int m_Height;
    // Null until the pixels are needed: most pictures only go to the graphics device. Allocated by calloc,
    // because the system provides memory for zeros only when it is written to. Large textures for letters are
    // mostly empty.
    mutable std::unique_ptr<uint8_t, void (*)(void*)> m_Pixels{nullptr, std::free};
    // Where the pixels come from, if not from code.
    std::shared_ptr<const PictureRecipe> m_Recipe;
    std::shared_ptr<const Bytes> m_Packed;
    mutable std::future<std::shared_ptr<Texture>> m_Awaited;  // invalid once its pixels were taken over
    mutable std::vector<uint32_t> m_Prepared;                 // what to send to the graphics device, if known
    // The copy on the graphics device, and the rows that have changed since it was updated.
    mutable uint32_t m_Handle = 0;
    mutable int m_FirstDirtyRow = 0;
    mutable int m_EndOfDirtyRows = 0;
};

}  // namespace engine
