#pragma once

#include "physics/world/WorldListener.h"

namespace engine {
class Label;
}

namespace KeloPhysics::Utils {

// Has the steps timed while it is enabled, and shows the table after each.
class PerformanceTimer : public WorldListener {
    FIELDS(PerformanceTimer)
    int _maxTimerDepth = 10;
    bool showMax = true;
    bool showExactFrameTime = true;  // the last step's, beside the average
    int resetMaxAfterNumFrames = 50;
    bool _RESET_MAX = false;  // once, after the next step
    engine::Ref<engine::Label> outputText;
    bool doDisplay = true;
    bool doConcatenate = true;
    int frameCount = 0;

    void Enabled() override;
    void Disabled() override;
    void AfterWorldFixedUpdate() override;
};

}  // namespace KeloPhysics::Utils
