#pragma once

#include <array>

#include "shell/base_layer.hpp"

struct Task;

// The player's tasks and challenges: a finished one is paid by a tap, any other leads to where it is done.
class TaskPanel : public BaseLayer {
public:
    explicit TaskPanel(Session& session);

private:
    void onOpened() override;
    void showTab(int number);
    ListView& list() const { return *lists[size_t(tab - 1)]; }
    std::vector<const Task*> tasks() const;
    void showTask(Node& row, const Task& task);
    void onTapped(int index);
    void finish(const Task& task, int index);
    void fillAgain();

    const std::vector<Node*> tabs{&widget("tab1"), &widget("tab2")};
    const std::array<ListView*, 2> lists{&widget<ListView>("lv_day"), &widget<ListView>("lv_dare")};
    int tab = 1;
};
