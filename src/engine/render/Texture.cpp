/*
 * Loads, stores, samples and changes pictures, and puts off making their pixels until they are
 * needed. A texture may start with just packed bytes, a recipe or a future from another thread,
 * and EnsurePixels() turns these into memory. Preload() has another thread prepare the upload
 * instead, and TakeAwaited() collects the result. After changes, MarkDirty() gathers the rows for
 * the next upload. The lowest row comes first in memory, so PNG files are turned over on the way
 * in and out.
 */
#include "engine/render/Texture.h"

#include <png.h>
#include <zlib.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <new>
#include <utility>
#include <vector>

#include "engine/content/Content.h"
#include "engine/core/Worker.h"
#include "engine/math/Numbers.h"
#include "engine/render/Palette.h"
#include "engine/render/Renderer.h"
#include "engine/render/gl/GpuTextures.h"
#include "engine/render/recipes/PictureRecipe.h"

namespace engine {
namespace {

// Pictures can come from strangers. The largest one takes 256 MB.
constexpr uint32_t MaxSide = 8192;

std::atomic<uint32_t> textureCount = 0;  // other threads decode pictures

// Returns no bytes if libpng fails. `colors` is empty unless the format has a color map.
Bytes EncodePng(int width, int height, png_uint_32 format, png_uint_32 flags, const uint8_t* pixels,
                const std::vector<Palette::Rgb>& colors) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = format;
    image.flags = flags;
    image.colormap_entries = static_cast<png_uint_32>(colors.size());
    const int stride = -static_cast<int>(PNG_IMAGE_ROW_STRIDE(image));
    // The most that the file could take. Writing sets `size` to what was really used, and the rest
    // is cut off.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    Bytes bytes(size);
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, pixels, stride, colors.data())) return {};
    bytes.resize(size);
    return bytes;
}

// Drawn pictures are stored as compressed runs of equal pixels. Most of them are flat, so the runs are a
// seventh of the pixels, and that much less has to be decompressed.
struct Run {
    uint32_t pixel;
    uint32_t length;
};

// Stands before the runs, as it is in memory: the file is written by the build on the same type of machine.
struct PackedHeader {
    int32_t width;
    int32_t height;
    Texture::Wrap wrap;
    uint32_t hasMipmaps;
    uint32_t runCount;
};

// Such a file has its width and height at the bytes 16 and 20.
bool IsPng(const Bytes& bytes) {
    // The size check makes sure that both numbers can be read, even if the file ends early.
    return bytes.size() > 24 && png_sig_cmp(bytes.data(), 0, 8) == 0;
}

}  // namespace

Texture::Texture(int width, int height, Color color)
    : m_Number(++textureCount), m_Width(std::max(width, 1)), m_Height(std::max(height, 1)) {
    // New pixels are zeros anyway, so a clear texture needs no memory yet.
    if (color == Color::Clear()) return;
    const uint8_t bytes[4] = {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)};
    uint8_t* const pixels = EnsurePixels();
    for (size_t i = 0; i < SizeInBytes(); i++) pixels[i] = bytes[i % 4];
}

Texture::~Texture() {
    GpuTextures::Release(*this);
}

// Prefers the picture drawn by the build, then the recipe, then the PNG file. A recipe is only
// attached here, and EnsurePixels() draws it later. If it can't be loaded, the result is null, and
// the PNG file isn't tried.
std::shared_ptr<const Texture> Texture::Load(std::string_view contentName) {
    const std::string name(contentName);
    if (const auto drawn = ReadFile(ContentPath(JoinPath(DrawnFolder, name)))) return FromBytes(*drawn);
    if (FileExists(ContentPath(name + ".json"))) {
        const auto recipe = LoadAsset<PictureRecipe>(name);
        if (!recipe) return nullptr;
        const std::shared_ptr<Texture> picture = recipe->Blank();
        picture->m_Recipe = recipe;
        return picture;
    }
    const auto png = ReadFile(ContentPath(name + ".png"));
    return png ? FromBytes(*png) : nullptr;
}

// Preload() uses m_Awaited too, but only for packed textures, so m_Packed tells the two uses
// apart. Waiting for zero seconds only asks for the state.
bool Texture::IsAwaited() const {
    return HasWindow() && m_Awaited.valid() && !m_Packed &&
           m_Awaited.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

// Makes the pixels when someone first needs them.
uint8_t* Texture::EnsurePixels() const {
    // Comes first because it may bring finished pixels. It blocks until the other thread is done.
    TakeAwaited();
    if (m_Pixels) return m_Pixels.get();
    m_Pixels.reset(static_cast<uint8_t*>(std::calloc(SizeInBytes(), 1)));
    if (!m_Pixels) throw std::bad_alloc();
    // m_Pixels must be set before this and the recipe: a call of Pixels() while drawing then gets
    // this memory instead of starting over.
    if (m_Packed) Unpack();
    if (m_Recipe) m_Recipe->DrawOn(const_cast<Texture&>(*this));
    return m_Pixels.get();
}

std::shared_ptr<Texture> Texture::FromBytes(const Bytes& bytes) {
    PackedHeader header;
    if (bytes.size() < sizeof header) return nullptr;
    std::memcpy(&header, bytes.data(), sizeof header);
    // The size is needed at once, but the pixels aren't, so it is read without decoding. For a PNG
    // file, the header copied above has no meaning and is replaced.
    if (IsPng(bytes))
        header = {png_get_int_32(&bytes[16]), png_get_int_32(&bytes[20]), Wrap::Clamp, false, 0};
    auto texture = std::make_shared<Texture>(header.width, header.height);
    texture->wrap = header.wrap;
    texture->hasMipmaps = header.hasMipmaps != 0;
    texture->m_Packed = std::make_shared<Bytes>(bytes);
    return texture;
}

void Texture::Unpack() const {
    if (IsPng(*m_Packed)) {
        // If the file can't be decoded, the zeros from EnsurePixels() stay, and the picture is
        // transparent.
        if (const auto picture = FromPng(*m_Packed)) m_Pixels.swap(picture->m_Pixels);
        return;
    }
    PackedHeader header;
    std::memcpy(&header, m_Packed->data(), sizeof header);
    const size_t pixelCount = SizeInBytes() / 4;
    // ToBytes() never writes more runs than pixels, so this only limits the memory for a damaged
    // header. All runs start with length 0, and those that aren't unpacked fill nothing.
    std::vector<Run> runs(std::min<size_t>(header.runCount, pixelCount));
    uLongf size = runs.size() * sizeof(Run);
    uncompress(reinterpret_cast<Bytef*>(runs.data()), &size, m_Packed->data() + sizeof header,
               m_Packed->size() - sizeof header);
    auto* pixel = reinterpret_cast<uint32_t*>(m_Pixels.get());
    uint32_t* const end = pixel + pixelCount;
    // The last run is cut off at the end of the picture: with 10 pixels left, a length of 50 fills
    // 10.
    for (const Run& run : runs)
        pixel = std::fill_n(pixel, std::min<ptrdiff_t>(run.length, end - pixel), run.pixel);
}

bool Texture::Preload() const {
    if (!m_Packed || m_Pixels || m_Handle) return true;
    static Worker worker;
    // While the future is valid, further calls only ask for its state. The job holds the packed
    // bytes and not `this`, so it doesn't depend on how long this texture lives.
    if (!m_Awaited.valid())
        m_Awaited = worker.Run([packed = m_Packed] {
            const std::shared_ptr<Texture> picture = FromBytes(*packed);
            picture->PrepareUpload();
            picture->m_Pixels.reset();  // few pictures need them again
            return picture;
        });
    return m_Awaited.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

void Texture::PrepareUpload() const {
    m_Prepared = GpuTextures::PrepareUpload(*this);
}

// get() waits for the picture and makes the future invalid, so each result is taken once. After
// Preload() only m_Prepared arrives, and EnsurePixels() has to unpack the pixels again if someone
// wants them.
void Texture::TakeAwaited() const {
    if (!m_Awaited.valid()) return;
    const std::shared_ptr<Texture> picture = m_Awaited.get();
    if (!picture) return;
    m_Pixels.swap(picture->m_Pixels);
    m_Prepared.swap(picture->m_Prepared);
}

Bytes Texture::ToBytes() const {
    std::vector<Run> runs;
    for (size_t i = 0; i < SizeInBytes(); i += 4) {
        uint32_t pixel = 0;
        std::memcpy(&pixel, Pixels() + i, 4);
        // The pixels A, A, A, B become the runs {A, 3} and {B, 1}.
        if (runs.empty() || runs.back().pixel != pixel) runs.push_back({pixel, 0});
        runs.back().length++;
    }
    const PackedHeader header{m_Width, m_Height, wrap, hasMipmaps, static_cast<uint32_t>(runs.size())};
    // An upper limit for the compressed size; compress2() replaces it with the real one.
    uLongf size = compressBound(runs.size() * sizeof(Run));
    Bytes packed(sizeof header + size);
    std::memcpy(packed.data(), &header, sizeof header);
    compress2(packed.data() + sizeof header, &size, reinterpret_cast<const Bytef*>(runs.data()),
              runs.size() * sizeof(Run), Z_BEST_SPEED);
    packed.resize(sizeof header + size);
    return packed;
}

bool Texture::Exists(std::string_view contentName) {
    const std::string path = ContentPath(contentName);
    return FileExists(path + ".json") || FileExists(path + ".png");
}

std::shared_ptr<Texture> Texture::FromPng(const Bytes& png) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, png.data(), png.size())) return nullptr;
    // Only the file's header has been read so far, so a picture that is too large is refused
    // before its pixels take memory. Leaving without png_image_finish_read() means that libpng's
    // data must be freed here.
    if (image.width > MaxSide || image.height > MaxSide) {
        png_image_free(&image);
        return nullptr;
    }
    image.format = PNG_FORMAT_RGBA;
    auto texture = std::make_shared<Texture>(static_cast<int>(image.width), static_cast<int>(image.height));
    // A negative stride turns the picture over, because files begin with the top row.
    const int stride = -static_cast<int>(image.width) * 4;
    if (!png_image_finish_read(&image, nullptr, texture->Pixels(), stride, nullptr)) return nullptr;
    return texture;
}

Bytes Texture::ToPng() const {
    // A quarter of the time, for a file that is a few percent larger.
    return EncodePng(m_Width, m_Height, PNG_FORMAT_RGBA, PNG_IMAGE_FLAG_FAST, Pixels(), {});
}

Bytes Texture::ToSmallPng() const {
    // Each pixel becomes a one-byte index into the palette's colors.
    const Palette palette = Palette::Of(*this);
    return EncodePng(m_Width, m_Height, PNG_FORMAT_RGB_COLORMAP, 0, palette.indices.data(), palette.colors);
}

// Points outside give the nearest pixel at the edge, which Sample() relies on for Wrap::Clamp.
Color Texture::GetPixel(int x, int y) const {
    const uint8_t* pixel =
        EnsurePixels() +
        (static_cast<size_t>(Clamp(y, 0, m_Height - 1)) * m_Width + Clamp(x, 0, m_Width - 1)) * 4;
    return Color::FromBytes(pixel[0], pixel[1], pixel[2], pixel[3]);
}

void Texture::SetPixel(int x, int y, Color color) {
    // Unlike in GetPixel(), points outside are ignored.
    if (x < 0 || y < 0 || x >= m_Width || y >= m_Height) return;
    uint8_t* pixel = EnsurePixels() + (static_cast<size_t>(y) * m_Width + x) * 4;
    pixel[0] = ToByte(color.r);
    pixel[1] = ToByte(color.g);
    pixel[2] = ToByte(color.b);
    pixel[3] = ToByte(color.a);
}

Color Texture::Sample(Vector2 uv) const {
    // Pixel centers lie at halves, hence the 0.5. In a picture 4 pixels wide, u = 0.5 gives x =
    // 1.5, halfway between the pixels 1 and 2.
    const float x = Clamp(uv.x, -1e6f, 1e6f) * static_cast<float>(m_Width) - 0.5f;
    const float y = Clamp(uv.y, -1e6f, 1e6f) * static_cast<float>(m_Height) - 0.5f;
    const int left = ToInt(std::floor(x));
    const int bottom = ToInt(std::floor(y));
    const auto pixel = [&](int column, int row) {
        // Adding the period makes negative remainders positive. For size 4, Repeat turns -1 into
        // 3. Mirror has the period 8 and turns -1 into 7 and then 0, and 5 into 2.
        const auto wrapped = [&](int i, int size) {
            if (wrap == Wrap::Clamp) return i;
            const int period = wrap == Wrap::Mirror ? 2 * size : size;
            i = (i % period + period) % period;
            return i < size ? i : period - 1 - i;
        };
        return GetPixel(wrapped(column, m_Width), wrapped(row, m_Height));
    };
    const float right = x - static_cast<float>(left);
    return LerpUnclamped(LerpUnclamped(pixel(left, bottom), pixel(left + 1, bottom), right),
                         LerpUnclamped(pixel(left, bottom + 1), pixel(left + 1, bottom + 1), right),
                         y - static_cast<float>(bottom));
}

void Texture::MarkDirty(int firstRow, int endRow) {
    // The prepared data was made from the old pixels.
    m_Prepared.clear();
    // An empty range is replaced, any other grows to cover both: rows 2 to 5 and 8 to 10 become 2
    // to 10.
    if (m_FirstDirtyRow >= m_EndOfDirtyRows) {
        m_FirstDirtyRow = firstRow;
        m_EndOfDirtyRows = endRow;
        return;
    }
    m_FirstDirtyRow = std::min(m_FirstDirtyRow, firstRow);
    m_EndOfDirtyRows = std::max(m_EndOfDirtyRows, endRow);
}

}  // namespace engine
