#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/owner.hpp"
#include "engine/gfx/renderer.hpp"
#include "engine/scene/actions.hpp"

class Node;
class Scroller;
using NodeRef = std::shared_ptr<Node>;

// Makes a node: add(make<Label>("青云门", 24)).
template <class T, class... Args>
std::shared_ptr<T> make(Args&&... args) {
    return std::make_shared<T>(std::forward<Args>(args)...);
}

// Distances from the parent's edges. Two opposite ones stretch the node; `centerX` and `centerY` shift its
// middle from the parent's. What is absent leaves the node where it is.
struct Edges {
    std::optional<float> left, right, top, bottom, centerX, centerY;
};

// A touch as its node sees it: `ended` is lifted inside, `cancelled` lifted outside or taken over by a list.
enum class Touch { began, moved, ended, cancelled };

// What a node shows, in its own coordinates: quads and the textures they come from. Colours are plain here,
// with the part's opacity as alpha.
struct Mesh {
    struct Run {
        Texture texture;
        std::uint32_t count;
        bool light;  // adds to what is behind it
    };
    std::vector<Quad> quads;
    std::vector<Run> runs;
    bool isPlain = false;  // one colour, which has nothing to blur and must meet its neighbours

    void add(Texture texture, const Quad& quad, bool light = false);
    // An upright rectangle showing a region from its upper left to its lower right.
    void add(Texture texture, const Rect& rect, float u0, float v0, float u1, float v1, Color color = white,
             float opacity = 255);
};

// Everything on the screen: a tree of nodes, drawn from back to front. A node is "on stage" while it hangs in
// the tree of the running scene; only then its actions and timers run. Whoever keeps a node longer than the
// tree does holds a NodeRef; whoever only looks holds a weak one.
//
// Removal takes effect at once, also from within the node's own callbacks: it stays valid until the frame is
// over.
class Node : public Owner, public std::enable_shared_from_this<Node> {
public:
    Node();
    virtual ~Node();

    // ---- The tree. Siblings are drawn by z, those of equal z as they came; z below 0 is behind the parent.

    template <class T>
    T& add(std::shared_ptr<T> child, int z = 0, int tag = -1) {
        T& added = *child;
        addNode(std::move(child), z, tag);
        return added;
    }
    void removeFromParent();
    void removeAllChildren();

    Node* parent() const { return parentNode; }
    const std::vector<NodeRef>& children() const { return childNodes; }
    int z() const { return order; }
    void setZ(int z);

    Node* childByTag(int tag) const;
    Node* childByName(std::string_view name) const;
    // The first node of that name, depth first, beginning with this one.
    Node* find(std::string_view name);
    template <class T>
    T* find(std::string_view name) {
        return dynamic_cast<T*>(find(name));
    }
    // "a/b/c": child by child.
    Node* findPath(std::string_view path);

    // A copy with its children and handlers; the handlers get the copy as sender. Actions, timers and free
    // fields stay behind.
    NodeRef clone() const;

    std::string name;
    int tag = -1;
    // Free fields for whoever builds the screen.
    template <class T>
    void setData(const std::string& field, T value) {
        freeFields[field] = std::move(value);
    }
    template <class T>
    T data(const std::string& field, const T& standIn = {}) const {
        const auto found = freeFields.find(field);
        const T* value = found == freeFields.end() ? nullptr : std::any_cast<T>(&found->second);
        return value ? *value : standIn;
    }

    // ---- Place and look. The place is that of the anchor, from the parent's lower left corner.

    Vec2 position() const { return at; }
    void setPosition(Vec2 position);
    void setPosition(float x, float y) { setPosition({x, y}); }
    Vec2 anchor() const { return anchorPoint; }
    void setAnchor(Vec2 anchor);
    Size size() const { return contentSize; }
    virtual void setSize(Size size);
    // Keeps these distances whenever this node or its parent changes its size.
    void setEdges(const Edges& edges);
    float scaleX() const { return scales.x; }
    float scaleY() const { return scales.y; }
    void setScale(float x, float y);
    void setScale(float scale) { setScale(scale, scale); }
    float rotation() const { return turned; }
    void setRotation(float degrees);
    // About the upright axis, like a card; from 90 to 270 degrees its back would show.
    void setTurn(float degrees);
    bool isVisible() const { return visible; }
    void setVisible(bool visible);
    float opacity() const { return opaque; }
    void setOpacity(float opacity);
    // Whether the opacity reaches the children.
    void setCascadesOpacity(bool cascades);
    Color color() const { return tint; }
    void setColor(Color color);
    const Effect& effect() const { return colorEffect; }
    void setEffect(const Effect& effect);
    // Cuts off what children draw outside this node, and touches there.
    bool clips() const { return clipping; }
    void setClips(bool clips);

    Rect bounds() const { return {0, 0, contentSize.width, contentSize.height}; }
    // From this node's coordinates to the parent's, and to the screen's. Right at any time, also off stage.
    Transform transform() const;
    Transform worldTransform() const;
    Vec2 toWorld(Vec2 point) const { return worldTransform().apply(point); }
    Vec2 toNode(Vec2 worldPoint) const { return worldTransform().unapply(worldPoint); }

    // ---- The stage.

    bool isOnStage() const { return onStage; }
    // One pair of hooks for whoever uses the node; a later pair replaces it.
    void setHooks(std::function<void()> enter, std::function<void()> exit);
    // An owner that ends when the node leaves the stage, while a kept node itself lives on.
    const Owner& visit();

    // ---- Time. Everything starts in the next frame, runs only on stage, and ends when the node is removed.

    void run(Action action);
    void stopActions();
    // Also those of all nodes below.
    void stopAllActions();
    bool hasActions() const;
    // For steps in the middle of their work: they ended the very action they belong to.
    bool stoppedAction() const;

    void every(double interval, std::function<void()> callback);
    void after(double seconds, std::function<void()> callback);
    void stopTimers();
    // Called in every frame; a second start replaces the first.
    void onFrame(std::function<void(double seconds)> callback);

    // ---- Touches.

    using TouchHandler = std::function<void(Node& sender, Touch phase)>;
    // Takes touches from now on. A later handler replaces the first.
    void onTouch(TouchHandler handler);
    // A touch that ended inside.
    void onClick(std::function<void()> handler);
    bool takesTouches() const { return touch && touch->enabled; }
    void setTakesTouches(bool takes);
    // Whether nodes behind this one get nothing; at first they don't.
    void setSwallows(bool swallows) { touchPart().swallows = swallows; }
    bool swallows() const { return !touch || touch->swallows; }
    void setTakesWholeScreen(bool whole) { touchPart().wholeScreen = whole; }
    bool takesWholeScreen() const { return touch && touch->wholeScreen; }
    Vec2 touchStart() const { return touch ? touch->start : Vec2{}; }  // on the screen
    Vec2 touchPoint() const { return touch ? touch->point : Vec2{}; }
    // Whether the finger that began on this node is over it now.
    bool isHighlighted() const { return touch && touch->highlighted; }
    // Shrinks or grows about its middle while highlighted, apart from its own scale.
    void setPressScale(float share) { touchPart().pressScale = share; }

    // For the input system: passes a phase on to the node.
    void deliverTouch(Touch phase, Vec2 point);
    virtual Scroller* scroller() { return nullptr; }

protected:
    Node(const Node& other);

    virtual NodeRef copy() const;
    virtual void onEnter() {}
    virtual void onExit() {}
    // Fills the mesh when invalidate() was called since. Not called for nodes that nobody sees.
    virtual void build(Mesh&) {}
    void invalidate();
    // A widget's own reaction to a touch, before the handler's.
    virtual void touched(Touch) {}
    // Called in every frame on stage, after actions, once asked for.
    virtual void animate(double) {}
    void setAnimates(bool animates);
    // A child came, went, or changed its size.
    virtual void childrenChanged() {}
    // Children whose z is below this are drawn behind the node itself.
    virtual int frontZ() const { return 0; }

private:
    friend class Stage;
    friend class Director;
    friend class Input;
    struct Work;
    struct Drawn;
    struct Visit : Owner {};
    struct TouchPart {
        bool enabled = false, swallows = true, wholeScreen = false, highlighted = false;
        bool held = false;  // by a finger, since it came to the stage
        float pressScale = 1;
        Vec2 start, point;
        TouchHandler handler;
    };

    struct Rest {
        Vec2 place, scale;
    };

    void applyEdges();
    void addNode(NodeRef child, int z, int tag);
    void insert(NodeRef child);
    void enterStage();
    void exitStage();
    bool isLeaving() const;
    void rebuild();
    void addShown(Shares& shares) const;
    void forgetWork();
    void changed();
    void moved();
    Work& startWork();
    void updateActivity();
    TouchPart& touchPart();
    void letGo();
    void runTimers(double seconds);
    void runActions(double seconds);
    void draw(DrawList& list, const Transform& world, float opacity, const std::optional<Rect>& clip,
              bool moved);

    Node* parentNode = nullptr;
    std::vector<NodeRef> childNodes;
    Vec2 at;
    Vec2 anchorPoint;
    Size contentSize;
    Vec2 scales{1, 1};
    float turned = 0;
    float cardWidth = 1;
    float opaque = 255;
    Color tint = white;
    bool visible = true;
    bool cascadesOpacity = true;
    bool clipping = false;
    bool onStage = false;
    bool leaving = false;
    bool placeChanged = true;  // since the last frame drew it
    bool contentChanged = true;
    bool animates = false;
    int order = 0;
    std::uint32_t arrival = 0;
    int activeIndex = -1;  // in the stage's list of nodes with work
    Effect colorEffect;
    std::unique_ptr<Edges> edges;
    std::optional<Rest> rest;  // as the edges have placed it last
    std::unique_ptr<Drawn> drawn;
    std::unique_ptr<Work> work;
    std::unique_ptr<TouchPart> touch;
    std::unique_ptr<Visit> stay;
    std::function<void()> enterHook, exitHook;
    std::map<std::string, std::any> freeFields;
};
