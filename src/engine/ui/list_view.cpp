#include "engine/ui/list_view.hpp"

#include <algorithm>
#include <cmath>

// Tells the list when a row came, went or changed its size.
class ListView::Rows : public Node {
protected:
    NodeRef copy() const override { return NodeRef(new Rows(*this)); }
    void childrenChanged() override {
        if (parent()) static_cast<ListView*>(parent())->arrange();
    }
};

static float lengthOf(const Node& row, Axis axis) {
    return axis == Axis::vertical ? row.size().height * std::abs(row.scaleY())
                                  : row.size().width * std::abs(row.scaleX());
}

// Moves a row so that it begins at a place along the axis, measured from the lower or left end.
static void placeAlong(Node& row, Axis axis, float start) {
    const Vec2 at = row.position();
    if (axis == Axis::vertical)
        row.setPosition(at.x, start + row.anchor().y * lengthOf(row, axis));
    else
        row.setPosition(start + row.anchor().x * lengthOf(row, axis), at.y);
}

static void centerAcross(Node& row, Axis axis, Size view) {
    const Vec2 at = row.position();
    const float width = row.size().width * std::abs(row.scaleX()),
                height = row.size().height * std::abs(row.scaleY());
    if (axis == Axis::vertical)
        row.setPosition((view.width - width) / 2 + row.anchor().x * width, at.y);
    else
        row.setPosition(at.x, (view.height - height) / 2 + row.anchor().y * height);
}

ListView::ListView(Size size, float gap, Axis axis) : ScrollView(make<Rows>(), size, axis), distance(gap) {}

void ListView::takeFirstRowAsTemplate() {
    if (count() == 0) return;
    rowTemplate = row(0)->shared_from_this();
    rowTemplate->removeFromParent();
}

Node& ListView::append() { return append(rowTemplate->clone()); }

Node& ListView::append(NodeRef row) {
    centerAcross(*row, axis(), size());
    return content().add(std::move(row));
}

void ListView::remove(int index) {
    Node* const gone = row(index);
    if (!gone) return;
    if (index == tipAt) closeTip(false);
    if (index < tipAt) --tipAt;
    if (index < int(records.size())) records.erase(records.begin() + index);
    gone->removeFromParent();
}

void ListView::setRecords(std::vector<std::string> ids) {
    const std::string tipped = tipAt >= 0 && tipAt < int(records.size()) ? records[size_t(tipAt)] : "";
    records = std::move(ids);
    const auto now = std::find(records.begin(), records.end(), tipped);
    if (tipped.empty() || now == records.end())
        closeTip(false);
    else
        tipAt = int(now - records.begin());
    while (count() > int(records.size())) row(count() - 1)->removeFromParent();
    while (count() < int(records.size())) append();
    arrange();
}

void ListView::clear() {
    onFrame(nullptr);  // whoever still adds rows means the old ones
    closeTip(false);
    records.clear();
    arranging = true;
    content().removeAllChildren();
    arranging = false;
    arrange();
    scrollToStart();
}

int ListView::count() const { return int(content().children().size()) - (tip() ? 1 : 0); }

// It has the highest z and so comes after the rows.
Node* ListView::tip() const {
    const std::vector<NodeRef>& all = content().children();
    return !all.empty() && all.back()->tag == tipTag ? all.back().get() : nullptr;
}

void ListView::setSize(Size size) {
    ScrollView::setSize(size);
    for (const NodeRef& row : content().children()) centerAcross(*row, axis(), size);
    arrange();
}

Node* ListView::row(int index) const {
    return index < 0 || index >= count() ? nullptr : content().children()[size_t(index)].get();
}

int ListView::indexOf(const Node& wanted) const {
    for (int i = 0; i < count(); ++i)
        if (row(i) == &wanted) return i;
    return -1;
}

void ListView::setGap(float gap) {
    distance = gap;
    arrange();
}

void ListView::arrange() {
    if (arranging) return;
    arranging = true;
    const bool down = axis() == Axis::vertical;
    Node* const open = tip();
    const int rows = count();
    float length = tipLength() + oldTipLength - (rows > 0 ? distance : 0);
    for (int i = 0; i < rows; ++i) length += lengthOf(*row(i), axis()) + distance;
    setContentSize(down ? Size{size().width, length} : Size{length, size().height});
    float passed = 0;
    const auto put = [&](Node& node, float own) {
        placeAlong(node, axis(), down ? length - passed - own : passed);
    };
    for (int i = 0; i < rows; ++i) {
        const float own = lengthOf(*row(i), axis());
        put(*row(i), own);
        passed += own + distance;
        if (i == oldTipAt) passed += oldTipLength;
        if (i != tipAt || !open) continue;
        put(*open, lengthOf(*open, axis()));
        passed += tipLength();
    }
    arranging = false;
}

// ---- The tip

void ListView::fingerDown(Vec2 point) {
    ScrollView::fingerDown(point);
    for (int i = 0; i < count(); ++i)
        if (row(i)->bounds().contains(row(i)->toNode(point))) touched = row(i)->weak_from_this();
}

int ListView::touchedRow() const {
    const NodeRef last = touched.lock();
    return last ? indexOf(*last) : -1;
}

// With the gap after it.
float ListView::tipLength() const { return tip() ? lengthOf(*tip(), axis()) + distance * tipShare : 0; }

// Opens the tip, or closes it, from where it stands.
struct ListView::Unfold {
    ListView* list;
    float to;
    float from = 0, oldLength = 0;
    void start(Node&) {
        from = list->tipShare;
        oldLength = list->oldTipLength;
    }
    void apply(Node& tip, float t) {
        list->tipShare = from + (to - from) * t;
        list->oldTipLength = oldLength * (1 - t);
        const bool down = list->axis() == Axis::vertical;
        tip.setScale(down ? 1 : list->tipShare, down ? list->tipShare : 1);
        list->arrange();
        if (to > 0) list->showTip();
    }
};

// What unfolds beyond the end of the view draws the list along.
void ListView::showTip() {
    if (isMoving()) return;
    const Node& open = *tip();
    const Vec2 near = open.position() + content().position();
    const float length = lengthOf(open, axis());
    const float beyond = axis() == Axis::vertical ? open.anchor().y * length - near.y
                                                  : near.x + (1 - open.anchor().x) * length - viewLength();
    if (beyond > 0) setOffset(offset() + (axis() == Axis::vertical ? beyond : -beyond));
}

Node* ListView::openTip() {
    const int index = touchedRow();
    if (index < 0 || !tipTemplate) return nullptr;
    if (tip() && index == tipAt) {
        if (tipShare == 1) closeTip();
        return nullptr;
    }
    if (tip()) {
        oldTipAt = tipAt;
        oldTipLength = tipLength();
        tip()->removeFromParent();
    }
    tipAt = index;
    tipShare = 0;
    const NodeRef opened = tipTemplate->clone();
    centerAcross(*opened, axis(), size());
    Node& shield = opened->add(make<Node>(), INT32_MAX);
    shield.setSize(opened->size());
    shield.setTakesTouches(true);
    Node& added = content().add(opened, 1, tipTag);
    Unfold unfold{this, 1};
    unfold.start(added);
    unfold.apply(added, 0);
    added.run(actions::interval(tipSeconds, unfold).ease(Ease::sineOut));
    shield.run(actions::sequence(actions::delay(tipSeconds), actions::removeSelf()));
    return &added;
}

void ListView::closeTip(bool animated) {
    Node* const open = tip();
    if (!open) return;
    open->stopActions();
    if (animated) {
        open->run(actions::sequence(actions::interval(tipSeconds, Unfold{this, 0}).ease(Ease::sineOut),
                                    actions::call([this] { closeTip(false); })));
        return;
    }
    tipAt = oldTipAt = -1;
    oldTipLength = 0;
    open->removeFromParent();
    arrange();
}

// ---- TableView

void TableView::ask() {
    for (Cell& cell : cells) used.push_back(std::move(cell.node));
    cells.clear();
    content().removeAllChildren();
    starts.assign(1, 0);
    const int count = source.count ? source.count() : 0;
    for (int i = 0; i < count; ++i) starts.push_back(starts.back() + source.length(i));
    setContentSize(axis() == Axis::vertical ? Size{size().width, starts.back()}
                                            : Size{starts.back(), size().height});
}

void TableView::reload() {
    ask();
    scrollToStart();
    showCells();
    if (starts.size() > 1) ScrollView::scrolled();
}

void TableView::refresh() {
    ask();
    if (!isMoving())
        setOffset(
            std::clamp(offset(), std::min(startOffset(), endOffset()), std::max(startOffset(), endOffset())));
    showCells();
    ScrollView::scrolled();
}

void TableView::setContentSize(Size size) {
    ScrollView::setContentSize(size);
    for (const Cell& cell : cells) place(cell);
}

void TableView::setSize(Size size) {
    ScrollView::setSize(size);
    for (const Cell& cell : cells) centerAcross(*cell.node, axis(), size);
    showCells();
}

Node* TableView::cellAt(int index) const {
    for (const Cell& cell : cells)
        if (cell.index == index) return cell.node.get();
    return nullptr;
}

void TableView::scrolled() {
    showCells();
    ScrollView::scrolled();
}

void TableView::place(const Cell& cell) const {
    const float start = starts[size_t(cell.index)], end = starts[size_t(cell.index) + 1];
    placeAlong(*cell.node, axis(), startsAtZero() ? start : contentLength() - end);
}

void TableView::showCells() {
    if (starts.size() < 2) return;
    // The part of the content that is in view, measured along the rows.
    const float low = startsAtZero() ? -offset() : contentLength() + offset() - viewLength();
    const auto isSeen = [&](int index) {
        return starts[size_t(index) + 1] > low && starts[size_t(index)] < low + viewLength();
    };
    for (Cell& cell : cells)
        if (!isSeen(cell.index)) {
            cell.node->removeFromParent();
            used.push_back(std::move(cell.node));
        }
    std::erase_if(cells, [](const Cell& cell) { return !cell.node; });
    const auto first = std::upper_bound(starts.begin(), starts.end() - 1, std::max(low, 0.f)) - 1;
    for (int index = int(first - starts.begin()); index < int(starts.size()) - 1 && isSeen(index); ++index) {
        if (cellAt(index)) continue;
        NodeRef last;
        if (!used.empty()) {
            last = std::move(used.back());
            used.pop_back();
        }
        const Cell& cell = cells.emplace_back(Cell{index, source.cell(index, std::move(last))});
        centerAcross(*cell.node, axis(), size());
        content().add(cell.node);
        place(cell);
    }
}

// ---- PageView

Node& PageView::addPage(NodeRef page) {
    page->setAnchor({0, 0});
    Node& added = content().add(std::move(page));
    placePages();
    return added;
}

void PageView::setSize(Size size) {
    ScrollView::setSize(size);
    placePages();
    setOffset(-float(current) * size.width);
}

void PageView::placePages() {
    float x = 0;
    for (const NodeRef& page : content().children()) {
        page->setPosition(x, 0);
        page->setSize(size());
        x += size().width;
    }
    setContentSize({x, size().height});
}

void PageView::clear() {
    content().removeAllChildren();
    setContentSize({0, size().height});
    current = 0;
    setOffset(0);
}

void PageView::goTo(int page, bool gliding) {
    scrollTo(-float(std::clamp(page, 0, std::max(0, count() - 1))) * size().width, gliding ? 0.3f : 0);
}

std::optional<float> PageView::restingPlace(float speed) const {
    // A quick flick turns the page, else the nearer one wins.
    constexpr float flick = 300;
    const float place = -offset() / size().width;
    const float page = speed < -flick  ? std::ceil(place)
                       : speed > flick ? std::floor(place)
                                       : std::round(place);
    return -std::clamp(page, 0.f, float(std::max(0, count() - 1))) * size().width;
}

void PageView::rested() {
    const int now = int(std::lround(-offset() / size().width));
    if (now == current) return;
    current = now;
    if (const auto handler = pageHandler) handler(current);
}
