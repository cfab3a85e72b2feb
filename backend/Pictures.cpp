#include "backend/Pictures.h"

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <cstdlib>
#include <vector>

#include <jpeglib.h>
#include <openssl/evp.h>

namespace Zuvo::Backend
{

namespace
{

constexpr int LongestSide = 1280, LongestThumbnail = 320, Quality = 88;
/// Cameras write some ten. Each costs a walk over the whole picture, however little it holds.
constexpr int MostScans = 100;

struct Image
{
    int Width = 0, Height = 0;
    std::vector<unsigned char> Pixels;    ///< RGB, row by row.
};

/// The library ends the program on broken data unless it can jump back.
struct Failure
{
    jpeg_error_mgr Manager;
    std::jmp_buf Back;
    jpeg_progress_mgr Progress;
};

void JumpBack(j_common_ptr jpeg) { std::longjmp(reinterpret_cast<Failure*>(jpeg->err)->Back, 1); }
void Ignore(j_common_ptr) {}
void IgnoreMessage(j_common_ptr, int) {}
void LimitScans(j_common_ptr jpeg)
{
    if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number > MostScans)
        JumpBack(jpeg);
}

bool Decode(std::string_view bytes, Image& image)
{
    jpeg_decompress_struct jpeg{};
    Failure failure{};
    jpeg.err = jpeg_std_error(&failure.Manager);
    failure.Manager.error_exit = JumpBack;
    failure.Manager.output_message = Ignore;
    failure.Manager.emit_message = IgnoreMessage;
    if (setjmp(failure.Back))
    {
        jpeg_destroy_decompress(&jpeg);
        return false;
    }
    jpeg_create_decompress(&jpeg);
    failure.Progress.progress_monitor = LimitScans;
    jpeg.progress = &failure.Progress;
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&jpeg, TRUE);
    const bool fits = jpeg.image_width <= LongestSide && jpeg.image_height <= LongestSide;
    if (fits)
    {
        jpeg.out_color_space = JCS_RGB;
        jpeg_start_decompress(&jpeg);
        image.Width = static_cast<int>(jpeg.output_width);
        image.Height = static_cast<int>(jpeg.output_height);
        image.Pixels.resize(static_cast<size_t>(image.Width) * image.Height * 3);
        while (jpeg.output_scanline < jpeg.output_height)
        {
            unsigned char* row = image.Pixels.data() + static_cast<size_t>(jpeg.output_scanline) * image.Width * 3;
            jpeg_read_scanlines(&jpeg, &row, 1);
        }
        jpeg_finish_decompress(&jpeg);
    }
    jpeg_destroy_decompress(&jpeg);
    return fits;
}

std::string Encode(const Image& image)
{
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors{};
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* out = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &out, &size);
    jpeg.image_width = static_cast<unsigned>(image.Width);
    jpeg.image_height = static_cast<unsigned>(image.Height);
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, Quality, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    while (jpeg.next_scanline < jpeg.image_height)
    {
        auto* row = const_cast<unsigned char*>(image.Pixels.data() + static_cast<size_t>(jpeg.next_scanline) * image.Width * 3);
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    std::string bytes(reinterpret_cast<char*>(out), size);
    std::free(out);
    return bytes;
}

/// Each new pixel is the mean of the old ones that it covers.
Image Shrink(const Image& image, int longest)
{
    const int side = std::max(image.Width, image.Height);
    if (side <= longest)
        return image;
    Image small;
    small.Width = std::max(1, image.Width * longest / side);
    small.Height = std::max(1, image.Height * longest / side);
    small.Pixels.resize(static_cast<size_t>(small.Width) * small.Height * 3);
    for (int y = 0; y < small.Height; ++y)
        for (int x = 0; x < small.Width; ++x)
        {
            const int left = x * image.Width / small.Width, right = std::max(left + 1, (x + 1) * image.Width / small.Width);
            const int top = y * image.Height / small.Height, bottom = std::max(top + 1, (y + 1) * image.Height / small.Height);
            int sum[3] = {};
            for (int sy = top; sy < bottom; ++sy)
                for (int sx = left; sx < right; ++sx)
                    for (int c = 0; c < 3; ++c)
                        sum[c] += image.Pixels[(static_cast<size_t>(sy) * image.Width + sx) * 3 + c];
            const int count = (right - left) * (bottom - top);
            for (int c = 0; c < 3; ++c)
                small.Pixels[(static_cast<size_t>(y) * small.Width + x) * 3 + c] = static_cast<unsigned char>(sum[c] / count);
        }
    return small;
}

}

std::optional<Picture> ReadPicture(std::string_view jpeg)
{
    Image image;
    if (!Decode(jpeg, image))
        return std::nullopt;
    return Picture{Encode(image), Encode(Shrink(image, LongestThumbnail)), image.Width, image.Height};
}

std::optional<std::string> DecodeBase64(std::string_view text)
{
    if (text.empty() || text.size() % 4 != 0)
        return std::nullopt;
    std::string bytes(text.size() / 4 * 3, '\0');
    const int size = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                                     reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
    if (size < 0)
        return std::nullopt;
    bytes.resize(static_cast<size_t>(size) - (text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0));
    return bytes;
}

}
