#include "engine/ui/rich_text.hpp"

#include "core/utf8.hpp"
#include "engine/engine.hpp"
#include "engine/ui/image.hpp"

RichText::RichText(float wrapWidth) : wrapWidth(wrapWidth) { setAnchor({0.5f, 0.5f}); }

// Each has nodes of its own, or one would take the other's.
RichText::RichText(const RichText& other)
    : Node(other),
      elements(other.elements),
      wrapWidth(other.wrapWidth),
      lineSpacing(other.lineSpacing),
      maxLines(other.maxLines) {
    for (Element& element : elements)
        if (element.node) element.node = element.node->clone();
}

void RichText::addText(const std::string& text, const TextStyle& style, Color color) {
    elements.push_back({text, style, color, nullptr});
    arrange();
}

void RichText::addPicture(const std::string& path) { addNode(make<Image>(path)); }

void RichText::addNode(NodeRef node) {
    elements.push_back({"", {}, white, std::move(node)});
    arrange();
}

void RichText::removeElement(int index) {
    elements.erase(elements.begin() + index);
    arrange();
}

void RichText::clear() {
    elements.clear();
    arrange();
}

void RichText::setWrapWidth(float width) {
    wrapWidth = width;
    arrange();
}

void RichText::setLineSpacing(float spacing) {
    lineSpacing = spacing;
    arrange();
}

void RichText::setMaxLines(int lines) {
    maxLines = lines;
    arrange();
}

// The last letters and pictures of the line give way to "…".
void RichText::shorten(std::vector<Piece>& line) const {
    for (; !line.empty(); line.pop_back()) {
        auto* label = dynamic_cast<Label*>(line.back().node.get());
        if (!label) continue;
        std::string text = label->text();
        for (;; text = UTF8::sub(text, 1, UTF8::len(text) - 1)) {
            label->setText(text + "…");
            if (line.back().x + label->size().width <= wrapWidth) return;
            if (text.empty()) break;
        }
    }
}

void RichText::arrange() {
    removeAllChildren();
    std::vector<std::vector<Piece>> lines(1);
    float x = 0;
    const auto put = [&](NodeRef node) {
        const float width = node->size().width * std::abs(node->scaleX());
        if (wrapWidth > 0 && x > 0 && x + width > wrapWidth + 0.01f) {
            lines.emplace_back();
            x = 0;
        }
        lines.back().push_back({std::move(node), x});
        x += width;
    };
    for (const Element& element : elements) {
        if (element.node) {
            put(element.node);
            continue;
        }
        // A label for each line that the text fills.
        TextStyle style = element.style;
        style.wrapWidth = wrapWidth;
        style.align = Align::left;
        const TextLayout text = layoutText(engine().fonts, element.text, style, x);
        auto letter = text.letters.begin();
        for (int number = 0; number < text.lines; ++number) {
            std::string piece;
            for (; letter != text.letters.end() && letter->line == number; ++letter)
                UTF8::append(piece, letter->character);
            if (number > 0) {
                lines.emplace_back();
                x = 0;
            }
            const bool ends = number + 1 == text.lines;
            if (piece.empty() && (ends || x > 0)) continue;  // else an empty line keeps its height
            auto label = make<Label>(piece, style.size, element.color);
            label->setFont(style.font);
            if (style.outline > 0) label->setOutline(black, style.outline);
            put(std::move(label));
        }
    }
    if (maxLines > 0 && int(lines.size()) > maxLines) {
        lines.resize(maxLines);
        shorten(lines.back());
    }

    std::vector<float> heights;
    Size whole{wrapWidth, -lineSpacing};
    for (const auto& line : lines) {
        float height = 0;
        for (const Piece& piece : line) {
            height = std::max(height, piece.node->size().height * std::abs(piece.node->scaleY()));
            whole.width =
                std::max(whole.width, piece.x + piece.node->size().width * std::abs(piece.node->scaleX()));
        }
        heights.push_back(height);
        whole.height += height + lineSpacing;
    }
    setSize(whole);
    float top = whole.height;
    for (size_t i = 0; i < lines.size(); ++i) {
        for (Piece& piece : lines[i]) {
            const Node& node = *piece.node;
            const float width = node.size().width * std::abs(node.scaleX());
            const float height = node.size().height * std::abs(node.scaleY());
            piece.node->setPosition(piece.x + node.anchor().x * width,
                                    top - heights[i] + (heights[i] - height) / 2 + node.anchor().y * height);
            add(std::move(piece.node));
        }
        top -= heights[i] + lineSpacing;
    }
}
