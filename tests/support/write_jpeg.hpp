#pragma once

#include <turbojpeg.h>

#include <string>
#include <vector>

// A square JPEG file, as players' portraits are.
inline std::string writeJpeg(int side) {
    const std::vector<unsigned char> grey(size_t(side) * size_t(side), 128);
    unsigned char* file = nullptr;
    unsigned long size = 0;
    const tjhandle writer = tjInitCompress();
    tjCompress2(writer, grey.data(), side, 0, side, TJPF_GRAY, &file, &size, TJSAMP_GRAY, 80, 0);
    const std::string content(reinterpret_cast<const char*>(file), size);
    tjFree(file);
    tjDestroy(writer);
    return content;
}
