#pragma once

#include "physics/world/WorldListener.h"

namespace engine {
class Label;
}

namespace KeloPhysics::Utils {

// Measures the physics steps while it is enabled, and shows the times as a table after each step.
class PerformanceTimer : public WorldListener {
    FIELDS(PerformanceTimer)
    int _maxTimerDepth = 10;
    bool showMax = true;
    bool showExactFrameTime = true;  // the time of the last step, in addition to the average
    int resetMaxAfterNumFrames = 50;
    bool _RESET_MAX = false;  // resets the maxima once, after the next step
    engine::Ref<engine::Label> outputText;
    bool doDisplay = true;
    bool doConcatenate = true;
    int frameCount = 0;

    void Enabled() override;
    void Disabled() override;
    void AfterWorldFixedUpdate() override;
};

}  // namespace KeloPhysics::Utils
