// What the graphics card is spared.
#include "engine/gfx/changes.hpp"

#include <gtest/gtest.h>

#include <random>

#include "engine/gfx/joiner.hpp"
#include "engine/platform/pace.hpp"

namespace {

constexpr Size screen{640, 960};

struct Frame : DrawList {
    Frame& add(Rect place, std::uint8_t shade = 255, std::optional<Rect> clip = {}, Texture texture = 1) {
        const auto corner = [&](float x, float y) { return Vertex{x, y, 0.2f, 0.2f, shade, 0, 0, 255}; };
        const Quad quad{{corner(place.x, place.y), corner(place.right(), place.y),
                         corner(place.x, place.top()), corner(place.right(), place.top())}};
        DrawList::add(texture, {}, clip, &quad, 1);
        return *this;
    }
};

class ChangesTest : public testing::Test {
protected:
    // Shows one frame after another and tells how many pixels of the last had to be drawn.
    float drawn(const Frame& before, const Frame& after) {
        changes.find(before, screen);
        float pixels = 0;
        for (const Rect& part : changes.find(after, screen)) pixels += part.width * part.height;
        return pixels;
    }

    Changes changes;
    const Rect ground{0, 0, 640, 960}, one{10, 10, 10, 10}, other{330, 330, 10, 10};
    static constexpr float tile = 32 * 32;
};

TEST_F(ChangesTest, AreWhereQuadsCameLeftOrChanged) {
    EXPECT_EQ(drawn({}, Frame().add(ground)), 640 * 960);
    const Frame still = Frame().add(ground).add(one).add(other);
    EXPECT_EQ(drawn(still, still), 0);
    EXPECT_EQ(drawn(still, Frame().add(ground).add(one).add(other, 100)), tile);
    EXPECT_EQ(drawn(still, Frame().add(ground).add(other)), tile);
    EXPECT_EQ(drawn(still, Frame().add(ground).add(one).add({50, 50, 5, 5}).add({50, 50, 9, 9}).add(other)),
              tile);
    EXPECT_EQ(drawn(still, Frame().add(ground).add(other).add(one)), tile);  // only one of them counts
    EXPECT_EQ(drawn(still, Frame().add(ground, 9).add(one).add(other)), 640 * 960);
    EXPECT_EQ(drawn(still, Frame().add(ground).add(one).add(other, 255, {}, 2)), tile);
    EXPECT_EQ(drawn(still, Frame().add(ground).add(one).add(other).add({-50, -50, 20, 20})), 0);
    EXPECT_EQ(drawn(still, Frame().add(ground).add(one).add(other, 255, Rect{0, 0, 335, 960})), tile);
}

TEST_F(ChangesTest, AreAlsoWhereATextureWasWritten) {
    const Frame still = Frame().add(ground).add(one, 255, {}, 2);
    drawn(still, still);
    changes.textureWritten(2, 0.5f, 0.5f, 0.9f, 0.9f);
    EXPECT_TRUE(changes.find(still, screen).empty());
    changes.textureWritten(2, 0, 0, 0.9f, 0.9f);
    EXPECT_EQ(changes.find(still, screen).size(), 1u);
    EXPECT_TRUE(changes.find(still, screen).empty());
}

TEST(Pace, KeepsARestingSceneWithinItsBudget) {
    const struct {
        double cost;
        int pictures;  // a second
    } machines[] = {{0.002, 60}, {0.01, 30}, {0.015, 20}, {0.1, 15}};
    for (const auto& [cost, pictures] : machines) {
        Pace pace;
        double worked = 0;
        int shown = 0;
        for (int frame = 0; frame < 60 * 10; ++frame) {
            const bool shows = pace.shows(frame > 60, frame / 60.0, worked);
            EXPECT_TRUE(shows || frame > 60);
            if (shows) worked += cost;
            if (frame >= 60 * 9) shown += shows;
        }
        EXPECT_EQ(shown, pictures) << cost;
    }
}

TEST(Joiner, KeepsTheOrderOfWhatOverlaps) {
    std::mt19937 random(7);
    const auto upTo = [&](int most) { return float(random() % unsigned(most)); };
    Frame frame;
    for (int i = 0; i < 200; ++i)
        frame.add({upTo(600), upTo(900), upTo(90), upTo(90)}, std::uint8_t(i), {}, Texture(upTo(3)));
    Joiner joiner;
    const DrawList& joined = joiner.join(frame, screen);
    EXPECT_EQ(joined.quads.size(), 200u);
    EXPECT_LT(joined.batches.size(), frame.batches.size() / 3);
    const auto overlap = [](const Quad& one, const Quad& other) {
        const Vertex &a = one.corners[0], &b = one.corners[3], &c = other.corners[0], &d = other.corners[3];
        return a.x < d.x && c.x < b.x && a.y < d.y && c.y < b.y;
    };
    for (size_t i = 0; i < joined.quads.size(); ++i)
        for (size_t j = 0; j < i; ++j)
            EXPECT_FALSE(overlap(joined.quads[i], joined.quads[j]) &&
                         joined.quads[i].corners[0].r < joined.quads[j].corners[0].r);
    for (const DrawList::Batch& batch : joined.batches)
        for (std::uint32_t i = batch.first; i < batch.first + batch.count; ++i) {
            const std::uint8_t number = joined.quads[i].corners[0].r;
            const auto home = std::find_if(frame.batches.begin(), frame.batches.end(), [&](const auto& old) {
                return number >= old.first && number < old.first + old.count;
            });
            EXPECT_EQ(batch.texture, home->texture);
        }
}

}  // namespace
