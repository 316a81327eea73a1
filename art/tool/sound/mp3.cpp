#include "sound/mp3.hpp"

#include <lame/lame.h>

#include <cmath>
#include <memory>
#include <stdexcept>

namespace sound {

std::string mp3Of(const Stereo& mix) {
    const std::unique_ptr<lame_global_flags, decltype(&lame_close)> lame(lame_init(), lame_close);
    lame_set_in_samplerate(lame.get(), int(sampleRate));
    lame_set_num_channels(lame.get(), 2);
    lame_set_mode(lame.get(), JOINT_STEREO);
    lame_set_brate(lame.get(), 128);
    lame_set_bWriteVbrTag(lame.get(), 1);
    if (lame_init_params(lame.get()) < 0) throw std::runtime_error("the MP3 encoder refuses its settings");

    std::vector<short> samples;
    for (size_t i = 0; i < mix.left.size(); ++i)
        for (const Track* track : {&mix.left, &mix.right})
            samples.push_back(short(std::lround((*track)[i] * 32767)));
    std::string content(samples.size() + 7200 + 4096, '\0');  // more than the encoder ever needs
    auto at = [&](size_t place) { return reinterpret_cast<unsigned char*>(content.data()) + place; };
    const int sound = lame_encode_buffer_interleaved(lame.get(), samples.data(), int(mix.left.size()), at(0),
                                                     int(content.size()));
    if (sound < 0) throw std::runtime_error("cannot encode MP3");
    const int rest = lame_encode_flush(lame.get(), at(size_t(sound)), int(content.size()) - sound);
    content.resize(size_t(sound + rest));
    lame_get_lametag_frame(lame.get(), at(0), content.size());  // over the first frame, which is kept free
    return content;
}

}  // namespace sound
