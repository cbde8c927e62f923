#pragma once

#include <cstdlib>

#include "engine/render/Renderer.h"

// Whoever starts to draw from now on, also in processes that this one starts, gets a graphics device that
// accepts all calls and draws nothing, so that only the game's own work takes time.
inline void SelectNullDevice() {
    setenv("GALLIUM_NOOP", "1", true);  // for Mesa; all of its drivers know this setting
    // Mesa's second thread would store more and more calls that the device never takes. It also crashes with
    // this device, which gives it records that are too short: writing a part of a buffer again after drawing
    // is enough.
    setenv("GALLIUM_THREAD", "0", true);
}

// From now on each frame is drawn, but on that device. Returns false if there is none.
inline bool AttachToNullDevice() {
    SelectNullDevice();
    if (!engine::TakeScreenshot()) return false;
    engine::AttachToWindow();
    return true;
}
