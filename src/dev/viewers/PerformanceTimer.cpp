/*
 * Turns the timings of a finished physics step into a text table for a label. Enabling sets the
 * depth limit of Timer and disabling puts it back to zero, while each step in between swaps
 * Timer's buffers and formats the second one.
 */
#include "dev/viewers/PerformanceTimer.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "physics/debug/PerformanceTimerDisplay.h"

namespace KeloPhysics::Utils {

FIELDS_OF(PerformanceTimer, _maxTimerDepth, showMax, showExactFrameTime, resetMaxAfterNumFrames, _RESET_MAX,
          outputText, doDisplay, doConcatenate)

void PerformanceTimer::Enabled() {
    WorldListener::Enabled();
    Timer::Clear();
    Timer::maxDepth = _maxTimerDepth;
}

void PerformanceTimer::Disabled() {
    WorldListener::Disabled();
    Timer::maxDepth = 0;
}

void PerformanceTimer::AfterWorldFixedUpdate() {
    // The swap comes before Clear(), because Gather() still has to read the finished step from the
    // second buffer.
    Timer::SwapTimerStreams();
    Timer::Clear();
    frameCount++;
    // With 50, the maxima start afresh at steps 50, 100 and so on. Zero or less turns this off,
    // and is tested first so that nothing is divided by zero.
    const bool isDue = resetMaxAfterNumFrames > 0 && frameCount % resetMaxAfterNumFrames == 0;
    if (std::exchange(_RESET_MAX, false) || isDue) PerformanceTimerDisplay::ResetMax();
    const std::string table = PerformanceTimerDisplay::Gather(
        Timer::infosSecondBuffer, Timer::nextFreeIndexSecondary, showMax, showExactFrameTime, doConcatenate);
    if (outputText) outputText->SetText(doDisplay ? table : "");
}

}  // namespace KeloPhysics::Utils
