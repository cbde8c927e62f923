#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

// Names for parts of sliders and panels, so that code can ask what lies under the pointer.
struct SliderHandleListener : engine::Component, engine::PressListener {
    FIELDS(SliderHandleListener)
    void PointerDown(engine::PointerEvent&) override {}
};
struct Slider_Fill : engine::Component {
    FIELDS(Slider_Fill)
};
struct Panel_Fill : engine::Component {
    FIELDS(Panel_Fill)
};
