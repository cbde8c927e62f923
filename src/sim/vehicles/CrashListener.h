#pragma once

#include "foundation/ScopedState.h"
#include "physics/glue/listeners/StepListener.h"

class Vehicle;
class ZedAxisVehicle;

// Why a piece of the bridge broke, for the player.
struct BreakReason {
    const char* m_Text = "";                         // text key; empty if there is nothing to say
    engine::Ref<Vehicle> m_Vehicle{};                // road vehicle named in the text, if any
    engine::Ref<ZedAxisVehicle> m_ZedAxisVehicle{};  // boat or aircraft named in the text, if any
    int m_Step = 0;                                  // physics step of the crash, if it was one
};

// Remembers the latest crash that put additional load on the bridge, in case the bridge breaks. The
// physics world calls it after each step.
class CrashListener : public KeloPhysics::StepListener {
    FIELDS(CrashListener)
    static inline RunScoped<BreakReason> m_Latest{};

    void AfterSolve(std::span<const KeloPhysics::CollisionInfo> contacts) override;
};
