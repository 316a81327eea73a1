#include "engine/ui/button.hpp"

#include "engine/engine.hpp"

Button::Button(const std::string& normalPicture) {
    setAnchor({0.5f, 0.5f});
    setTakesTouches(true);
    setPictures(normalPicture);
}

// "kit/btn_0" and 2 give "kit/btn_2", if there is such a picture.
static PictureRef stateOf(const std::string& normal, char state) {
    const size_t sign = normal.rfind("_0");
    if (sign == std::string::npos || (sign + 2 != normal.size() && normal[sign + 2] != '.')) return nullptr;
    std::string path = normal;
    path[sign + 1] = state;
    return engine().pictures.exists(path) ? engine().pictures.get(path) : nullptr;
}

void Button::setPictures(const std::string& normalPath, const std::string& pressedPath,
                         const std::string& disabledPath) {
    Pictures& pictures = engine().pictures;
    if (!normalPath.empty()) {
        normal = pictures.get(normalPath);
        pressed = stateOf(normalPath, '1');
        disabled = stateOf(normalPath, '2');
        if (!ownSize) Node::setSize(normal->size);
    }
    if (!pressedPath.empty()) pressed = pictures.get(pressedPath);
    if (!disabledPath.empty()) disabled = pictures.get(disabledPath);
    invalidate();
}

void Button::setSize(Size size) {
    ownSize = true;
    Node::setSize(size);
}

void Button::setDimmed(bool dim) {
    dimmed = dim;
    setEffect(dimmed ? grey : Effect{});  // the words on it, too
    invalidate();
}

void Button::setEnabled(bool enabled) {
    setTakesTouches(enabled);
    setDimmed(!enabled);
}

void Button::build(Mesh& mesh) {
    const bool down = isHighlighted();
    const PictureRef& shown = dimmed && disabled ? disabled : down && pressed ? pressed : normal;
    if (!shown) return;
    drawPicture(mesh, *shown, bounds(), shown->insets);
    if (!down || pressed) return;
    for (Quad& quad : mesh.quads)
        for (Vertex& corner : quad.corners) corner.r = corner.g = corner.b = 200;
}

CheckBox::CheckBox(const std::string& box, const std::string& markPicture) {
    setAnchor({0.5f, 0.5f});
    setPictures(box, markPicture);
    onTouch([](Node& touched, Touch phase) {  // or a copy of this one
        if (phase == Touch::ended && !engine().input.repeats()) static_cast<CheckBox&>(touched).turn();
    });
}

void CheckBox::setPictures(const std::string& box, const std::string& markPicture) {
    setStatePictures(box, box);
    mark = engine().pictures.get(markPicture);
}

void CheckBox::setStatePictures(const std::string& offPicture, const std::string& onPicture) {
    off = engine().pictures.get(offPicture);
    on = engine().pictures.get(onPicture);
    mark = nullptr;
    if (off) setSize(off->size);
    invalidate();
}

void CheckBox::setSelected(bool select) {
    selected = select;
    invalidate();
}

void CheckBox::turn() {
    setSelected(!selected);
    if (const auto handler = changeHandler) handler(selected);
}

void CheckBox::build(Mesh& mesh) {
    if (const PictureRef& shown = selected ? on : off) drawPicture(mesh, *shown, bounds(), shown->insets);
    if (!selected || !mark) return;
    const Size tick = mark->size;
    drawPicture(mesh, *mark,
                {(size().width - tick.width) / 2, (size().height - tick.height) / 2, tick.width, tick.height},
                {});
}
