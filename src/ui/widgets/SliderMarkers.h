#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

// Components without any behaviour. They mark parts of sliders and panels for GameUI::PointerOver, which
// tells whether the pointer is over an object with a certain component. At present, only Slider_Fill is asked
// for.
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
