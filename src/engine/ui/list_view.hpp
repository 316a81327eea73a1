#pragma once

#include "engine/ui/scroll_view.hpp"

// Rows one below the other, or side by side. Rows may hold anything and change their size.
class ListView : public ScrollView {
public:
    static constexpr int tipTag = 998;

    explicit ListView(Size size = {}, float gap = 0, Axis axis = Axis::vertical);

    // Copied by append(). The first row of a layout file becomes the template and leaves the list.
    void setTemplate(NodeRef row) { rowTemplate = std::move(row); }
    const NodeRef& rowModel() const { return rowTemplate; }
    void takeFirstRowAsTemplate();

    Node& append();
    Node& append(NodeRef row);
    void remove(int index);
    void removeLast() { remove(count() - 1); }
    void clear();
    int count() const;
    Node* row(int index) const;  // none outside the list
    int indexOf(const Node& row) const;
    float gap() const { return distance; }
    void setGap(float gap);
    // Puts the rows in their places again. Only their place along the list changes: a row that slides in goes
    // on sliding.
    void arrange();

    // The row of the last touch, also on a widget inside it; -1 when there was none.
    int touchedRow() const;
    // Drops a copy of the tip template below the touched row, closing any other. On the row whose tip is open
    // it only closes that and returns none. Row numbers never count the tip.
    void setTipTemplate(NodeRef tip) { tipTemplate = std::move(tip); }
    Node* openTip();
    void closeTip(bool animated = true);
    Node* tip() const;
    void setSize(Size size) override;

protected:
    ListView(const ListView& other)
        : ScrollView(other),
          rowTemplate(other.rowTemplate),
          tipTemplate(other.tipTemplate),
          distance(other.distance) {}
    NodeRef copy() const override { return NodeRef(new ListView(*this)); }

private:
    class Rows;

    NodeRef rowTemplate, tipTemplate;
    float distance = 0;
    int tipRow = -1;
    float tipShare = 0;  // how far it has opened
    bool arranging = false;
};

// Very long lists: only the cells in view exist, and those that leave it are used again.
class TableView : public ScrollView {
public:
    struct Source {
        std::function<int()> count;
        std::function<float(int index)> length;
        // Fills a used cell, or a new one when there is none.
        std::function<NodeRef(int index, NodeRef used)> cell;
    };

    explicit TableView(Size size = {}, Axis axis = Axis::vertical) : ScrollView(size, axis) {}

    void setSource(Source source) { this->source = std::move(source); }
    // Asks for everything anew and shows the first row. Who wants to stay reads the offset before and sets it
    // after.
    void reload();
    // Fills the visible cells again and stays where it is.
    void refresh();
    // None for cells out of view.
    Node* cellAt(int index) const;
    // The first row at the foot.
    void setBottomUp(bool bottomUp) { fromFoot = bottomUp; }
    void setSize(Size size) override;

protected:
    TableView(const TableView& other) : ScrollView(other), source(other.source), fromFoot(other.fromFoot) {}
    NodeRef copy() const override { return NodeRef(new TableView(*this)); }
    void scrolled() override;

private:
    struct Cell {
        int index;
        NodeRef node;
    };

    void showCells();
    void place(const Cell& cell) const;

    Source source;
    std::vector<float> starts;  // of each row, and the end of the last
    std::vector<Cell> cells;
    std::vector<NodeRef> used;
    bool fromFoot = false;
};

// Pages side by side, each as large as the view; one is always at rest in the middle.
class PageView : public ScrollView {
public:
    explicit PageView(Size size = {}) : ScrollView(size, Axis::horizontal) {}

    Node& addPage(NodeRef page);
    void clear();
    int count() const { return int(content().children().size()); }
    int page() const { return current; }
    void goTo(int page, bool gliding = true);
    // Once when another page has come to rest, by finger or by code.
    void onPage(std::function<void(int page)> handler) { pageHandler = std::move(handler); }
    void setSize(Size size) override;
    void wheelTurned(float steps) override { goTo(current + (steps < 0 ? 1 : -1)); }

protected:
    PageView(const PageView& other) : ScrollView(other), pageHandler(other.pageHandler) {}
    NodeRef copy() const override { return NodeRef(new PageView(*this)); }
    std::optional<float> restingPlace(float speed) const override;
    void rested() override;

private:
    void placePages();

    int current = 0;
    std::function<void(int)> pageHandler;
};
