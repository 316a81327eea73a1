#pragma once

#include <functional>

#include "core/event_manager.hpp"
#include "data/trade_rules.hpp"
#include "engine/ui/label.hpp"
#include "shell/session.hpp"

namespace Hub {
inline constexpr HubEvent<> trade_update_sale{"trade_update_sale"};  // the player's own stall has changed
}

// Goods and listings as all lists of the market show them, in the fragments "goods" and "listing_row".
void showGoods(const Session& session, Node& row, const Goods& goods);
void showListing(const Session& session, Node& row, const Listing& listing);

// Who alone may buy something, on paper.
void showBuyer(Label& label, const std::string& name, int sex);

// Without those whose goods are unknown here.
std::vector<Listing> knownListings(std::vector<Listing> listings, const Tables& tables);

// Opens the details of a listing. `gone` runs when the player has bought it, or has taken it back, as long as
// its owner is there.
using ListingGone = std::function<void(const Listing& listing)>;
void openListing(Session& session, const Listing& listing, ListingGone gone = {}, Life owner = {});
