#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/core/Files.h"
#include "engine/math/Color.h"
#include "engine/math/Vector2.h"

namespace engine {

struct PictureRecipe;

// A picture in memory, which the graphics device gets a copy of when it is first drawn.
class Texture {
  public:
    enum class Wrap { Clamp, Repeat, Mirror };

    Texture(int width, int height, Color color = Color::Clear());
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // content/<name>.png, or drawn from the shapes of content/<name>.json.
    static std::shared_ptr<const Texture> Load(std::string_view contentName);
    static bool Exists(std::string_view contentName);
    static std::shared_ptr<Texture> FromPng(const Bytes& png);  // none for bytes that hold no whole picture
    // What the build has drawn from recipes, each in this form, is unpacked in less time than drawing takes.
    static constexpr std::string_view DrawnFolder = "Drawn";
    Bytes ToBytes() const;
    Bytes ToPng() const;
    Bytes ToSmallPng() const;  // opaque, and in at most 256 colours

    int Width() const { return m_Width; }
    int Height() const { return m_Height; }
    // Red, green, blue, alpha; rows from the bottom up.
    const uint8_t* Pixels() const { return Drawn(); }
    uint8_t* Pixels() { return Drawn(); }
    Color GetPixel(int x, int y) const;
    void SetPixel(int x, int y, Color color);
    // Between the four nearest pixels; (0, 0) is the lower left corner of the picture, (1, 1) the upper
    // right.
    Color Sample(Vector2 place) const;

    // After pixels were written: rows `firstRow` up to, not including, `endRow` reach the device with the
    // next image.
    void Upload() { Upload(0, m_Height); }
    void Upload(int firstRow, int endRow);

    // From 1, in the order in which textures are made: drawing sorts by it.
    uint32_t Number() const { return m_Number; }

    // Both count from the first drawing on.
    Wrap wrap = Wrap::Clamp;
    bool hasMipmaps = false;

  private:
    friend class TextureMemory;

    uint8_t* Drawn() const;
    bool Unpack(const Bytes& packed) const;
    size_t SizeInBytes() const { return 4 * static_cast<size_t>(m_Width) * static_cast<size_t>(m_Height); }

    uint32_t m_Number;
    int m_Width;
    int m_Height;
    // Zeros straight from the system: of a large page for letters only the used rows take memory.
    std::unique_ptr<uint8_t, void (*)(void*)> m_Pixels;
    mutable std::shared_ptr<const PictureRecipe> m_Recipe;  // until someone looks at the pixels
    // What the device knows of it.
    mutable uint32_t m_Handle = 0;
    mutable int m_FirstNewRow = 0;
    mutable int m_EndOfNewRows = 0;
};

}  // namespace engine
