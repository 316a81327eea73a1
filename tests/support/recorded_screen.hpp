#pragma once

#include <string>
#include <utility>
#include <vector>

#include "net/net_screen.hpp"

// Writes down what the road to the server wants shown.
class RecordedScreen : public NetScreen {
public:
    void showBusy(double delay) override { add(delay > 0 ? "busy later" : "busy"); }
    void closeBusy() override { add("idle"); }
    void showAlert(NetAlert next) override {
        alert = std::move(next);
        add("alert " + alert.text);
    }
    void showNotice(const std::string& text) override { add("notice " + text); }
    void showPlayerCard(const OtherPlayer& player) override { add("card " + player.name); }
    void showEnergyLack() override { add("energy lack"); }
    void exitBattle() override { add("exit battle"); }
    void logout() override { add("logout"); }
    std::string location() const override { return place; }

    // And forgets it.
    std::vector<std::string> take() { return std::exchange(shown, {}); }

    NetAlert alert;
    std::string place = "120.5_30.25|gps";

private:
    void add(const std::string& text) { shown.push_back(text); }

    std::vector<std::string> shown;
};
