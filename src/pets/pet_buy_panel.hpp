#pragma once

#include <array>

#include "pets/pet_bands.hpp"
#include "shell/base_layer.hpp"

// The pet shop: three pets that have come, each to be taken in once, and the call for others.
class PetBuyPanel : public BaseLayer {
public:
    explicit PetBuyPanel(Session& session);

    bool goBack() override;

protected:
    void onOpened() override { session.guide.doGuide(); }
    void onNews() override { refreshView(); }

private:
    const PetOffer* offerAt(int site) const;
    bool isRare(const PetOffer& offer) const;
    bool isWatched(const PetOffer& offer) const;
    void refreshView();
    void showOdds();
    void showOffer(int site);
    void showBands();
    void take(int site);

    void call();
    void callUnlessGood();
    void sendCall();
    void called(const Reply& reply);

    const std::vector<Node*> offers = widgets("offer", 3);
    std::array<PetOffer, 3> shown;
    PetBands bands = readPetBands(session.model);
    bool needAlert = false;  // the charms that were used may be the last ones
};
