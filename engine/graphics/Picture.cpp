#include "engine/graphics/Picture.h"

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <cstdlib>

#include <jpeglib.h>
#include <png.h>

namespace Zuvo
{

namespace
{

constexpr int LongestSide = 8192;    // a few bytes of a bad file could otherwise ask for gigabytes

bool IsSane(uint64_t width, uint64_t height)
{
    return width > 0 && height > 0 && width <= LongestSide && height <= LongestSide;
}

std::optional<Picture> DecodePng(std::string_view bytes)
{
    png_image file{};
    file.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&file, bytes.data(), bytes.size()))
        return std::nullopt;
    std::optional<Picture> picture;
    if (IsSane(file.width, file.height))
    {
        file.format = PNG_FORMAT_RGBA;
        picture.emplace(static_cast<int>(file.width), static_cast<int>(file.height));
        // A negative stride fills the rows from the last one up.
        if (!png_image_finish_read(&file, nullptr, picture->Pixels.data(), -4 * picture->Width, nullptr))
            picture.reset();
    }
    png_image_free(&file);
    return picture;
}

/// libjpeg leaves through a long jump; nothing with a destructor may be born between the set and the jump.
struct JpegErrors
{
    jpeg_error_mgr Base;
    std::jmp_buf Exit;
};

jpeg_error_mgr* QuietErrors(JpegErrors& errors)
{
    jpeg_std_error(&errors.Base);
    errors.Base.error_exit = [](j_common_ptr file) { std::longjmp(reinterpret_cast<JpegErrors*>(file->err)->Exit, 1); };
    errors.Base.output_message = [](j_common_ptr) {};
    return &errors.Base;
}

std::optional<Picture> DecodeJpeg(std::string_view bytes)
{
    Picture picture;
    JpegErrors errors;
    jpeg_decompress_struct file;
    file.err = QuietErrors(errors);
    if (setjmp(errors.Exit) != 0)
    {
        jpeg_destroy_decompress(&file);
        return std::nullopt;
    }
    jpeg_create_decompress(&file);
    jpeg_mem_src(&file, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&file, TRUE);
    if (!IsSane(file.image_width, file.image_height))
        std::longjmp(errors.Exit, 1);
    file.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&file);
    picture = Picture(static_cast<int>(file.output_width), static_cast<int>(file.output_height));
    while (file.output_scanline < file.output_height)
    {
        JSAMPROW row = reinterpret_cast<JSAMPROW>(&picture.At(0, picture.Height - 1 - static_cast<int>(file.output_scanline)));
        jpeg_read_scanlines(&file, &row, 1);
    }
    jpeg_finish_decompress(&file);
    jpeg_destroy_decompress(&file);
    return picture;
}

}

std::optional<Picture> DecodePicture(std::string_view bytes)
{
    if (bytes.starts_with("\x89PNG"))
        return DecodePng(bytes);
    if (bytes.starts_with("\xFF\xD8"))
        return DecodeJpeg(bytes);
    return std::nullopt;
}

std::string EncodePng(const Picture& picture)
{
    if (picture.IsEmpty())
        return {};
    png_image file{};
    file.version = PNG_IMAGE_VERSION;
    file.width = static_cast<png_uint_32>(picture.Width);
    file.height = static_cast<png_uint_32>(picture.Height);
    file.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(file);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&file, bytes.data(), &size, 0, picture.Pixels.data(), -4 * picture.Width, nullptr))
        return {};
    bytes.resize(size);
    return bytes;
}

std::string EncodeJpeg(const Picture& picture, int quality)
{
    if (picture.IsEmpty())
        return {};
    JpegErrors errors;
    jpeg_compress_struct file;
    unsigned char* out = nullptr;
    unsigned long size = 0;
    file.err = QuietErrors(errors);
    if (setjmp(errors.Exit) != 0)
    {
        jpeg_destroy_compress(&file);
        std::free(out);
        return {};
    }
    jpeg_create_compress(&file);
    jpeg_mem_dest(&file, &out, &size);
    file.image_width = static_cast<JDIMENSION>(picture.Width);
    file.image_height = static_cast<JDIMENSION>(picture.Height);
    file.input_components = 4;
    file.in_color_space = JCS_EXT_RGBA;
    jpeg_set_defaults(&file);
    jpeg_set_quality(&file, std::clamp(quality, 0, 100), TRUE);
    jpeg_start_compress(&file, TRUE);
    while (file.next_scanline < file.image_height)
    {
        const Color32* pixels = &picture.At(0, picture.Height - 1 - static_cast<int>(file.next_scanline));
        JSAMPROW row = reinterpret_cast<JSAMPROW>(const_cast<Color32*>(pixels));
        jpeg_write_scanlines(&file, &row, 1);
    }
    jpeg_finish_compress(&file);
    jpeg_destroy_compress(&file);
    std::string bytes(reinterpret_cast<const char*>(out), size);
    std::free(out);
    return bytes;
}

Picture Resized(const Picture& picture, int width, int height)
{
    Picture result(std::max(width, 1), std::max(height, 1));
    if (picture.IsEmpty())
        return result;
    // Each new pixel covers a box of old ones; those at its edges count by the part that lies inside.
    const float stepX = static_cast<float>(picture.Width) / static_cast<float>(result.Width);
    const float stepY = static_cast<float>(picture.Height) / static_cast<float>(result.Height);
    const auto share = [](int cell, float from, float to)
    { return std::min(static_cast<float>(cell + 1), to) - std::max(static_cast<float>(cell), from); };
    for (int y = 0; y < result.Height; ++y)
        for (int x = 0; x < result.Width; ++x)
        {
            const float left = static_cast<float>(x) * stepX, right = left + stepX;
            const float low = static_cast<float>(y) * stepY, high = low + stepY;
            Color sum{0, 0, 0, 0};
            float weights = 0.0f;
            for (int row = static_cast<int>(low); row < picture.Height && static_cast<float>(row) < high; ++row)
                for (int column = static_cast<int>(left); column < picture.Width && static_cast<float>(column) < right; ++column)
                {
                    const float weight = std::max(share(column, left, right) * share(row, low, high), 0.0f);
                    const Color texel = picture.At(column, row).ToColor();
                    // Weighed by alpha, or clear pixels would darken the edges of what stands beside them.
                    sum = sum + Color{texel.R * texel.A, texel.G * texel.A, texel.B * texel.A, texel.A} * weight;
                    weights += weight;
                }
            if (sum.A > 0.0f)
                result.At(x, y) = Color{sum.R / sum.A, sum.G / sum.A, sum.B / sum.A, sum.A / weights};
        }
    return result;
}

}
