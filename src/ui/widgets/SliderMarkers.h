#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

// Components without any behaviour. They mark parts of sliders and panels, so that GameUI::PointerOver can
// ask for them.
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
