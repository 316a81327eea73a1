#pragma once

#include "shell/base_ui.hpp"

struct Captive;
struct OtherPlayer;

// The seal altar of the player, or of somebody whom he visits: its owner, and those whom he holds. What each
// seal has earned waits there for him.
class SealUI : public BaseUI {
public:
    explicit SealUI(Session& session);

    void setParams(const std::shared_ptr<OtherPlayer>& visited);  // none: the own altar

protected:
    void onEnter() override;

private:
    // One of the five, with what stands there.
    struct Place {
        Node& panel;
        std::string shown;
    };

    const PlayerData& owner() const;
    bool isSelf() const { return !home; }
    Captive* captiveAt(int site);
    bool isOver(const Captive& captive) const;

    void update();
    void updateOwner();
    void updatePlace(int site);
    void writePlate(int site);
    void drawCaptive(int site);

    void onSeatClicked(int site);
    void onBallClicked(int site);
    void resist(int site);
    void save(int site);
    void collect(int site);
    // What the seal has earned flies from its place to the altar's owner.
    void absorb(int site, const std::string& light);

    std::shared_ptr<OtherPlayer> home;
    std::vector<Place> places;
    std::string shownOwner;
    std::shared_ptr<Armature> ownerBall;
    Node& earnings = widget("ly_mark").add(make<Node>(), 111);
};
