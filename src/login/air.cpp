#include "login/air.hpp"

#include "core/random.hpp"
#include "engine/ui/image.hpp"

using namespace actions;

// A bank of mist that wanders past the gate.
static NodeRef makeMist(Random& random, Size air) {
    auto mist = make<Image>("ui/kit/mist");
    mist->setOpacity(0);
    mist->setScale(float(random.between(10, 16)) / 10);
    const Vec2 start{float(random.between(-200, int(air.width) - 200)),
                     air.height * float(random.between(30, 48)) / 100};
    const auto time = float(random.between(14, 22));
    mist->run(forever(sequence(
        place(start), parallel(moveBy(time, {240, 0}), sequence(fadeTo(time / 2, 200), fadeOut(time / 2))),
        delay(float(random.between(0, 4))))));
    return mist;
}

// A petal that tumbles down across the whole screen.
static NodeRef makePetal(Random& random, Size air) {
    auto petal = make<Image>("scene/1000" + std::to_string(random.between(1, 4)) + ".png");
    petal->setScale(float(random.between(14, 30)) / 100);
    petal->setOpacity(float(random.between(140, 255)));
    const Vec2 start{float(random.between(-250, int(air.width))), air.height + 30};
    const auto time = float(random.between(9, 16));
    const float drift = float(random.between(120, 320)), fall = air.height + 60;
    petal->setPosition(start);
    petal->run(sequence(
        delay(float(random.between(0, 90)) / 10),
        forever(sequence(place(start),
                         curveBy(time, {drift, -fall / 3}, {-drift / 3, -fall * 2 / 3}, {drift, -fall})))));
    petal->run(forever(rotateBy(float(random.between(4, 9)), random.between(0, 1) ? 360 : -360)));
    return petal;
}

void fillAir(Node& air) {
    Random random;
    for (int i = 0; i < 4; ++i) air.add(makeMist(random, air.size()));
    for (int i = 0; i < 14; ++i) air.add(makePetal(random, air.size()));
}
