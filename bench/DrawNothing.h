#pragma once

#include <cstdlib>

#include "engine/render/Renderer.h"

// From here on each frame is drawn, on a graphics device that takes all calls and draws nothing. False
// without one.
inline bool StartDrawing() {
    setenv("GALLIUM_NOOP", "1", true);    // for Mesa, all of whose drivers know it
    setenv("GALLIUM_THREAD", "0", true);  // or its second thread keeps what the device never takes
    if (!engine::TakePicture()) return false;
    engine::DrawInWindow();
    return true;
}
