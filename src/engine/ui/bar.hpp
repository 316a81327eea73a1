#pragma once

#include "engine/ui/image.hpp"

// How far something has come: a picture of which a share is shown.
class Bar : public Node {
public:
    enum class From { left, right, bottom, top };

    explicit Bar(const std::string& path = "");

    void setPicture(const std::string& path);
    void setSize(Size size) override;
    // Held within 0 to 100; what is no number counts as 0.
    void setPercent(double percent);
    double percent() const { return share; }
    void setFrom(From side);

protected:
    Bar(const Bar&) = default;
    NodeRef copy() const override { return NodeRef(new Bar(*this)); }
    void build(Mesh& mesh) override;

private:
    PictureRef picture;
    double share = 100;
    From from = From::left;
    bool ownSize = false;
};

namespace actions {
// Lets a bar run to a percentage.
Action percentTo(float seconds, double percent);
}  // namespace actions

// A whole number chosen by dragging a knob, which stays within the groove. Only a drag reports.
class Slider : public Node {
public:
    static constexpr int most = 100'000'000;

    explicit Slider(const std::string& groove = "", const std::string& fill = "",
                    const std::string& knob = "");

    void setPictures(const std::string& groove, const std::string& fill, const std::string& knob);
    int value() const { return position; }
    // Values outside 0 to `most` are held within.
    void setValue(int value);
    void onChange(std::function<void(int value)> handler) { changeHandler = std::move(handler); }

protected:
    Slider(const Slider&) = default;
    NodeRef copy() const override { return NodeRef(new Slider(*this)); }
    void build(Mesh& mesh) override;
    void touched(Touch phase) override;

private:
    float knobReach() const { return knob ? knob->size.width / 2 : 0; }  // from its middle
    float way() const { return size().width - 2 * knobReach(); }

    PictureRef groove, fill, knob;
    int position = 0;
    std::function<void(int)> changeHandler;
};
