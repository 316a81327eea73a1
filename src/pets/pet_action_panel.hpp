#pragma once

#include "shell/base_dialog.hpp"

// A pet is about to be set free, or has just come and may be looked at.
class PetActionPanel : public BaseDialog {
public:
    enum Type { DROP = 1, CHECK };

    PetActionPanel(Session& session, int petId, Type type);

private:
    void onNews() override {
        if (!session.model.pets.getPetById(petId)) close();
    }
    void view();
    void release();

    const int petId;
};
