#pragma once

#include "config/config_progress.hpp"
#include "engine/armature/armature.hpp"
#include "shell/session.hpp"

// The player tries a skill out, again and again: on a beast, or on himself where it heals.
class SkillPreview {
public:
    // The stage has a place for each of them: "caster" and "target".
    SkillPreview(Session& session, Node& stage)
        : session(session), stage(stage), caster(*stage.find("caster")), target(*stage.find("target")) {}

    // Both as they look today.
    void takeFigures();
    void show(const SkillRow& skill);
    // Until the next one is shown.
    void rest() { stage.stopActions(); }

private:
    void cast(const SkillRow& skill);

    Session& session;
    Node& stage;
    Node& caster;
    Node& target;
};
