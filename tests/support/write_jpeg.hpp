#pragma once

#include <turbojpeg.h>

#include <string>
#include <vector>

// A square JPEG file of one colour, as players' portraits are; TJPF_CMYK makes it one of inks.
inline std::string writeJpeg(int side, const std::vector<unsigned char>& color = {128, 128, 128},
                             int format = TJPF_RGB) {
    std::vector<unsigned char> pixels;
    for (int i = 0; i < side * side; ++i) pixels.insert(pixels.end(), color.begin(), color.end());
    unsigned char* file = nullptr;
    unsigned long size = 0;
    const tjhandle writer = tjInitCompress();
    tjCompress2(writer, pixels.data(), side, 0, side, format, &file, &size, TJSAMP_444, 90, 0);
    const std::string content(reinterpret_cast<const char*>(file), size);
    tjFree(file);
    tjDestroy(writer);
    return content;
}
