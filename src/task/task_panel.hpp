#pragma once

#include <array>

#include "data/task_data.hpp"
#include "shell/base_layer.hpp"
#include "shell/record_list.hpp"

// The player's tasks and challenges: a finished one is paid by a tap, any other leads to where it is done.
class TaskPanel : public BaseLayer {
public:
    explicit TaskPanel(Session& session);

private:
    void onOpened() override;
    void showTab(int number);
    void update(bool appears = false);
    std::vector<const Task*> tasksOf(int tab) const;
    bool isDone(const Task& task) const;
    void showTask(const Task& task, Node& row);
    void finish(const Task& task, Node& row);

    const std::vector<Node*> tabs = widgets("tab", 2), pages{&widget("ly_day"), &widget("ly_dare")};
    const std::array<ListView*, 2> lists{&widget<ListView>("lv_day"), &widget<ListView>("lv_dare")};
    std::vector<RecordList<&Task::id>> rows;
    int tab = 1;
    bool standsStill = false, pays = false;
};
