/*
 * Packs a texture into a JPEG file in memory with libjpeg, row by row.
 */
#include "tests/engine/render/Jpeg.h"

#include <cstdio>

// jpeglib.h uses FILE without including <cstdio>.
#include <jpeglib.h>

#include "engine/render/Texture.h"

engine::Bytes JpegOf(const engine::Texture& picture, bool isProgressive) {
    jpeg_compress_struct jpeg;
    jpeg_error_mgr errors;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    const size_t width = static_cast<size_t>(picture.Width()), height = static_cast<size_t>(picture.Height());
    // libjpeg writes here only while the data fits and would otherwise go on in a buffer of its
    // own, so the room is generous: 4496 bytes for 10 by 10 pixels.
    engine::Bytes file(4096 + width * height * 4);
    uint8_t* start = file.data();
    unsigned long size = file.size();
    jpeg_mem_dest(&jpeg, &start, &size);
    jpeg.image_width = static_cast<JDIMENSION>(width);
    jpeg.image_height = static_cast<JDIMENSION>(height);
    jpeg.input_components = 4;
    jpeg.in_color_space = JCS_EXT_RGBA;
    // The defaults depend on the color space, which must be set before.
    jpeg_set_defaults(&jpeg);
    if (isProgressive) jpeg_simple_progression(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    // Textures begin with their lowest row, JPEG files with the highest.
    for (size_t row = height; row > 0; row--) {
        auto* pixels = const_cast<JSAMPROW>(picture.Pixels() + (row - 1) * width * 4);
        jpeg_write_scanlines(&jpeg, &pixels, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    // Finishing has set size to the bytes really written.
    file.resize(size);
    return file;
}
