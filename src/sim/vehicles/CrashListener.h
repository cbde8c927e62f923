#pragma once

#include "foundation/Lives.h"
#include "physics/glue/listeners/StepListener.h"

class Vehicle;
class ZedAxisVehicle;

// What has weighed on the bridge by a crash lately, for who wants to know why it broke.
class CrashListener : public KeloPhysics::StepListener {
    FIELDS(CrashListener)

    struct Crash {
        const char* m_Text = "";                   // its key; none without a crash
        engine::Ref<Vehicle> m_Vehicle{};          // named by the text, or
        engine::Ref<ZedAxisVehicle> m_Crossing{};  // this, or neither
        int m_Step = 0;
    };
    static inline OfRun<Crash> m_Latest{};
    static inline OfRun<Crash> m_BeforeFirstBreak{};

    void AfterSolve(std::span<const KeloPhysics::CollisionInfo> contacts) override;
};
