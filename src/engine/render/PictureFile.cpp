#include "engine/render/PictureFile.h"

#include <png.h>

#include <algorithm>
#include <csetjmp>
#include <cstdio>

// It needs <cstdio> first.
#include <jpeglib.h>

#include "engine/core/Limits.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

bool IsWithinLimit(uint32_t width, uint32_t height) {
    return std::max(width, height) <= static_cast<uint32_t>(Limits::pictureSide);
}

bool IsPngWithinLimit(const Bytes& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    const bool isRead = png_image_begin_read_from_memory(&image, file.data(), file.size());
    png_image_free(&image);
    return isRead && IsWithinLimit(image.width, image.height);
}

// libjpeg leaves a damaged file by a long jump, so all that has to be cleaned up stands here.
class JpegReader {
  public:
    JpegReader() {
        m_Jpeg.err = jpeg_std_error(&m_Errors);
        m_Jpeg.client_data = this;
        m_Errors.error_exit = GiveUp;
        // Below 0 are the warnings. After one for a cut file, the rest of the picture would be grey.
        m_Errors.emit_message = [](j_common_ptr jpeg, int level) {
            if (level < 0) GiveUp(jpeg);
        };
        m_Progress.progress_monitor = [](j_common_ptr jpeg) {
            if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number > MostScans) GiveUp(jpeg);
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
    static constexpr int MostScans = 100;  // each costs a few bytes, and a pass over the whole picture

    static void GiveUp(j_common_ptr jpeg) {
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
    if (file[0] == 0xFF && file[1] == 0xD8) return JpegReader().Read(file);
    return IsPngWithinLimit(file) ? Texture::FromPng(file) : nullptr;
}

}  // namespace engine
