#pragma once

#include "engine/ui/scroll_view.hpp"

// Rows one below the other, or side by side. Rows may hold anything and change their size.
//
// A tapped row may unfold a tip below it, with what can be done to its record:
//     list.setRecords(ids);                       // then fill the rows
//     if (Node* tip = list.openTip()) …           // in the row's tap: show the buttons that fit
//     sell(items[size_t(list.tipRow())]);         // in a button's tap
class ListView : public ScrollView {
public:
    static constexpr int tipTag = 998;
    static constexpr float tipSeconds = 0.2f;  // to open or close

    explicit ListView(Size size = {}, float gap = 0, Axis axis = Axis::vertical);

    // Copied by append(). The first row of a layout file becomes the template and leaves the list.
    void setTemplate(NodeRef row) { rowTemplate = std::move(row); }
    const NodeRef& rowModel() const { return rowTemplate; }
    void takeFirstRowAsTemplate();

    Node& append();
    Node& append(NodeRef row);
    // One row for each record: copies of the template come at the end, or rows leave there. Who calls it
    // fills them all anew. An open tip stays with its record, wherever that stands now, and goes with it.
    void setRecords(std::vector<std::string> ids);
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

    // The row that was touched last, also on a widget inside it; -1 when there was none.
    int touchedRow() const;
    void setTipTemplate(NodeRef tip) { tipTemplate = std::move(tip); }
    // Unfolds a copy of the tip template below the touched row, in place of any other, and scrolls it into
    // view; it takes touches once it is open. On the row whose tip is open it closes that and returns none.
    Node* openTip();
    void closeTip(bool animated = true);
    // The open tip and its row, -1 when there is none. Row numbers never count the tip.
    Node* tip() const;
    int tipRow() const { return tip() ? tipAt : -1; }

    void setSize(Size size) override;
    void fingerDown(Vec2 point) override;

protected:
    ListView(const ListView& other)
        : ScrollView(other),
          rowTemplate(other.rowTemplate),
          tipTemplate(other.tipTemplate),
          distance(other.distance) {}
    NodeRef copy() const override { return NodeRef(new ListView(*this)); }

private:
    class Rows;
    struct Unfold;

    float tipLength() const;
    void showTip();

    NodeRef rowTemplate, tipTemplate;
    float distance = 0;
    std::weak_ptr<Node> touched;
    std::vector<std::string> records;
    int tipAt = -1;
    float tipShare = 0;  // how far it has opened
    // The room of a tip that gave way to another closes while that one opens.
    int oldTipAt = -1;
    float oldTipLength = 0;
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
    // Asks for everything anew and stays where it is, also when rows came at the end: for the next page of a
    // long list.
    void refresh();
    // None for cells out of view.
    Node* cellAt(int index) const;
    // The first row at the foot.
    void setBottomUp(bool bottomUp) { setStartsAtFoot(bottomUp); }
    // May be shorter than its rows are, to keep the last ones out of reach.
    void setContentSize(Size size) override;
    void setSize(Size size) override;

protected:
    TableView(const TableView& other) : ScrollView(other), source(other.source) {}
    NodeRef copy() const override { return NodeRef(new TableView(*this)); }
    void scrolled() override;

private:
    struct Cell {
        int index;
        NodeRef node;
    };

    void ask();
    void showCells();
    void place(const Cell& cell) const;

    Source source;
    std::vector<float> starts;  // of each row, and the end of the last
    std::vector<Cell> cells;
    std::vector<NodeRef> used;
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
