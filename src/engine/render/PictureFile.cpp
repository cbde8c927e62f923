#include "engine/render/PictureFile.h"

#include <png.h>
#include <zlib.h>

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <memory>
#include <span>
#include <string_view>

// jpeglib.h needs <cstdio> to be included before.
#include <jpeglib.h>

#include "engine/core/Limits.h"
#include "engine/core/Worker.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

bool IsWithinLimit(uint32_t width, uint32_t height) {
    return std::max(width, height) <= static_cast<uint32_t>(Limits::pictureSide);
}

// Reads PNG files from strangers. libpng unpacks everything in a file, including texts, color profiles and
// data behind the last row, and that can be a thousand times larger than the file. So this class passes on
// only the parts that are needed for the picture, and only if they aren't larger than the picture.
class StrippedPng {
  public:
    explicit StrippedPng(std::span<const uint8_t> file) {
        // A chunk's length, type and checksum take 12 bytes.
        constexpr size_t Signature = 8, AroundData = 12;
        if (file.size() < Signature) return;
        bool isValid = true;
        m_File.reserve(file.size());
        m_PackedRows.reserve(file.size());
        Append(m_File, file.first(Signature));
        for (auto rest = file.subspan(Signature); rest.size() >= AroundData;) {
            const size_t length = png_get_uint_32(rest.data());
            if (length > rest.size() - AroundData) return;
            const auto chunk = rest.first(length + AroundData);
            rest = rest.subspan(chunk.size());
            const std::string_view type(reinterpret_cast<const char*>(&chunk[4]), 4);
            if (std::ranges::count(NeededChunks, type) == 0) continue;
            Append(m_File, chunk);
            if (type == "IDAT") Append(m_PackedRows, chunk.subspan(8, length));
            const auto checksum = crc32(0, &chunk[4], static_cast<uInt>(length + 4));
            isValid = isValid && checksum == png_get_uint_32(&chunk[length + 8]);
            m_IsIntact = isValid && type == "IEND";
        }
    }

    // Whether the file has its end, and all checksums are right.
    bool IsIntact() const { return m_IsIntact; }

    // Returns a transparent texture of the picture's size, or null if the picture is too large.
    std::shared_ptr<Texture> Blank() const {
        png_image image{};
        image.version = PNG_IMAGE_VERSION;
        const bool isRead = png_image_begin_read_from_memory(&image, m_File.data(), m_File.size());
        png_image_free(&image);
        if (!isRead || !IsWithinLimit(image.width, image.height)) return nullptr;
        return std::make_shared<Texture>(static_cast<int>(image.width), static_cast<int>(image.height));
    }

    std::shared_ptr<Texture> Read() const {
        const auto blank = Blank();
        return blank && RowsFitInto(blank->Width(), blank->Height()) ? Texture::FromPng(m_File) : nullptr;
    }

  private:
    static constexpr std::string_view NeededChunks[] = {"IHDR", "PLTE", "tRNS", "gAMA",
                                                        "sRGB", "IDAT", "IEND"};

    static void Append(Bytes& bytes, std::span<const uint8_t> more) {
        bytes.insert(bytes.end(), more.begin(), more.end());
    }

    bool RowsFitInto(size_t width, size_t height) const {
        // An interlaced row can have up to four parts, with a byte before each.
        constexpr size_t MaxPerPixel = 8, MaxBeforeRow = 4;
        uLongf size = (width * MaxPerPixel + MaxBeforeRow) * height;
        const auto rows = std::make_unique_for_overwrite<uint8_t[]>(size);
        return uncompress(rows.get(), &size, m_PackedRows.data(), m_PackedRows.size()) == Z_OK;
    }

    Bytes m_File;
    Bytes m_PackedRows;
    bool m_IsIntact = false;
};

// Reads JPEG files from strangers. If a file is damaged, libjpeg leaves its functions with longjmp, which
// skips destructors. So everything that has to be freed belongs to this object.
class JpegReader {
  public:
    JpegReader() {
        m_Jpeg.err = jpeg_std_error(&m_Errors);
        m_Jpeg.client_data = this;
        m_Errors.error_exit = Fail;
        // Levels below 0 are warnings, such as for a truncated file. The rest of the picture would be gray
        // then, so it is refused.
        m_Errors.emit_message = [](j_common_ptr jpeg, int level) {
            if (level < 0) Fail(jpeg);
        };
        m_Progress.progress_monitor = [](j_common_ptr jpeg) {
            if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number > MaxScans) Fail(jpeg);
        };
    }
    ~JpegReader() { jpeg_destroy_decompress(&m_Jpeg); }

    std::shared_ptr<Texture> Read(const Bytes& file) {
        if (setjmp(m_Exit)) return nullptr;
        jpeg_create_decompress(&m_Jpeg);
        m_Jpeg.progress = &m_Progress;
        jpeg_mem_src(&m_Jpeg, file.data(), file.size());
        jpeg_read_header(&m_Jpeg, TRUE);
        if (!IsWithinLimit(m_Jpeg.image_width, m_Jpeg.image_height)) return nullptr;
        m_Jpeg.out_color_space = JCS_EXT_RGBA;
        jpeg_start_decompress(&m_Jpeg);
        m_Texture = std::make_shared<Texture>(m_Jpeg.output_width, m_Jpeg.output_height);
        while (m_Jpeg.output_scanline < m_Jpeg.output_height) {
            const size_t rowFromBottom = m_Jpeg.output_height - 1 - m_Jpeg.output_scanline;
            JSAMPROW row = m_Texture->Pixels() + rowFromBottom * m_Jpeg.output_width * 4;
            jpeg_read_scanlines(&m_Jpeg, &row, 1);
        }
        return m_Texture;
    }

  private:
    // A scan takes only a few bytes in the file, but a pass over the whole picture here.
    static constexpr int MaxScans = 100;

    static void Fail(j_common_ptr jpeg) {
        std::longjmp(static_cast<JpegReader*>(jpeg->client_data)->m_Exit, 1);
    }

    jpeg_decompress_struct m_Jpeg{};
    jpeg_error_mgr m_Errors{};
    jpeg_progress_mgr m_Progress{};
    std::jmp_buf m_Exit;
    std::shared_ptr<Texture> m_Texture;
};

}  // namespace

std::shared_ptr<Texture> DecodePicture(const Bytes& file) {
    if (file.size() < 2) return nullptr;
    const bool isJpeg = file[0] == 0xFF && file[1] == 0xD8;
    std::shared_ptr<Texture> picture = isJpeg ? JpegReader().Read(file) : StrippedPng(file).Read();
    // Pictures from the web are also shown in small tiles, where thin beams would get lost without mipmaps.
    if (picture) picture->hasMipmaps = true;
    return picture;
}

std::shared_ptr<Texture> DecodePictureAsync(const Bytes& file) {
    StrippedPng png(file);
    // Whether any other file holds a picture is known only once it is decoded.
    const std::shared_ptr<Texture> picture = png.IsIntact() ? png.Blank() : nullptr;
    if (!picture) return DecodePicture(file);
    static Worker worker;
    picture->Await(worker.Run([png = std::move(png)] {
        const std::shared_ptr<Texture> decoded = png.Read();
        if (!decoded) return decoded;
        decoded->hasMipmaps = true;
        decoded->PrepareUpload();
        return decoded;
    }));
    picture->hasMipmaps = true;
    return picture;
}

}  // namespace engine
