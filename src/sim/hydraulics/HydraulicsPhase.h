#pragma once

#include <string>

#include "engine/scene/Component.h"

class Piston;
class SandboxItem;

// An event in a timeline: hydraulics move. Which pistons and split joints take part is stored with the
// bridge, in HydraulicsController.
class HydraulicsPhase : public engine::Component {
    FIELDS(HydraulicsPhase)

    float m_TimeDelaySeconds = 0.0f;  // after its stage has started
    std::string m_Guid;
    engine::Ref<SandboxItem> m_SandboxItem;
    int m_PhysicsSetIndex = 0;  // in the sets of the physics' HydraulicController
    bool m_AudioLoopPlaying = false;

    void Created() override;
    void Update() override;
    void Destroyed() override;

    void AddToPhysicsHydraulicController();
    void StartSimulation();
    bool IsComplete() const;
    static bool PistonWillSimulate(const Piston* piston);
    void StartPistonAudio();
    void StopPistonAudio();
};
