#pragma once

#include "engine/ui/label.hpp"

// Texts, pictures and any other nodes in reading order, on one line or wrapped at a width. Measured as soon
// as it is filled, also off stage.
class RichText : public Node {
public:
    explicit RichText(float wrapWidth = 0);

    void addText(const std::string& text, const TextStyle& style, Color color);
    void addPicture(const std::string& path);
    void addNode(NodeRef node);
    void removeElement(int index);
    void clear();
    int count() const { return int(elements.size()); }
    void setWrapWidth(float width);
    void setLineSpacing(float spacing);
    // What has no room in so many lines is left out, which "…" tells; 0 shows all.
    void setMaxLines(int lines);

protected:
    RichText(const RichText& other);
    NodeRef copy() const override { return NodeRef(new RichText(*this)); }

private:
    struct Element {
        std::string text;
        TextStyle style;
        Color color;
        NodeRef node;
    };

    struct Piece {
        NodeRef node;
        float x;
    };

    void arrange();
    void shorten(std::vector<Piece>& line) const;

    std::vector<Element> elements;
    float wrapWidth;
    float lineSpacing = 0;
    int maxLines = 0;
};
