#pragma once

#include <cstdlib>

#include "engine/render/Renderer.h"

// From now on each frame is drawn, but on a graphics device that accepts all calls and draws nothing, so that
// only the game's own work takes time. Returns false if there is no such device.
inline bool StartDrawing() {
    setenv("GALLIUM_NOOP", "1", true);  // for Mesa; all of its drivers know this setting
    // Or Mesa's second thread would store more and more calls that the device never takes.
    setenv("GALLIUM_THREAD", "0", true);
    if (!engine::TakePicture()) return false;
    engine::DrawInWindow();
    return true;
}
