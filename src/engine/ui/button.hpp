#pragma once

#include "engine/ui/image.hpp"

// A button with a picture for each state. Given "…_0", the pressed and the disabled picture are "…_1" and
// "…_2"; without them it darkens when pressed and greys when disabled. Its size is that of the first picture
// unless set.
class Button : public Node {
public:
    explicit Button(const std::string& normal = "");

    // Keeps what is empty.
    void setPictures(const std::string& normal, const std::string& pressed = "",
                     const std::string& disabled = "");
    const PictureRef& picture() const { return normal; }
    void setSize(Size size) override;
    // How it looks is apart from whether it takes touches.
    void setDimmed(bool dimmed);
    bool isDimmed() const { return dimmed; }
    // Both at once.
    void setEnabled(bool enabled);

protected:
    Button(const Button&) = default;
    NodeRef copy() const override { return NodeRef(new Button(*this)); }
    void build(Mesh& mesh) override;
    void touched(Touch) override { invalidate(); }

private:
    PictureRef normal, pressed, disabled;
    bool ownSize = false;
    bool dimmed = false;
};

// A box that is ticked by a tap. The event comes after the state has changed, and only from a tap; its
// handler may set the state back.
class CheckBox : public Node {
public:
    explicit CheckBox(const std::string& box = "", const std::string& mark = "");

    // The mark lies on the box; a switch has a picture for each state instead, and no mark.
    void setPictures(const std::string& box, const std::string& mark);
    void setStatePictures(const std::string& off, const std::string& on);
    bool isSelected() const { return selected; }
    void setSelected(bool selected);
    void onChange(std::function<void(bool selected)> handler) { changeHandler = std::move(handler); }

protected:
    CheckBox(const CheckBox&) = default;
    NodeRef copy() const override { return NodeRef(new CheckBox(*this)); }
    void build(Mesh& mesh) override;

private:
    void turn();

    PictureRef off, on, mark;
    bool selected = false;
    std::function<void(bool)> changeHandler;
};
