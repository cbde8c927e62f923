#pragma once

#include "foundation/Lives.h"
#include "physics/glue/listeners/StepListener.h"

class Vehicle;
class ZedAxisVehicle;

// Remembers the latest crash that put additional load on the bridge, so that the player can be told why the
// bridge broke. The physics world calls it after each step.
class CrashListener : public KeloPhysics::StepListener {
    FIELDS(CrashListener)

    struct Crash {
        const char* m_Text = "";                   // text key; empty if there was no crash
        engine::Ref<Vehicle> m_Vehicle{};          // road vehicle named in the text, if any
        engine::Ref<ZedAxisVehicle> m_Crossing{};  // boat or aircraft named in the text, if any
        int m_Step = 0;                            // physics step of the crash
    };
    static inline OfRun<Crash> m_Latest{};
    static inline OfRun<Crash> m_BeforeFirstBreak{};  // m_Latest when the first edge broke

    void AfterSolve(std::span<const KeloPhysics::CollisionInfo> contacts) override;
};
