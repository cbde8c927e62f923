/*
 * Shows a slider's value in a label, rounded to two decimals: 0.456 becomes "0.46", and 2 stays
 * "2".
 */
#include "ui/menus/SliderValueToText.h"

#include <cmath>
#include <cstdio>

#include "engine/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"

void SliderValueToText::Created() {
    text = Object().Get<engine::Label>();
}

void SliderValueToText::SetText(const engine::Slider& slider) {
    const double rounded = std::nearbyint(static_cast<double>(slider.Value()) * 100.0) / 100.0;
    char shortest[32];
    // A value such as -0.001 rounds to negative zero, which would print as "-0".
    std::snprintf(shortest, sizeof shortest, "%.7g", rounded == 0.0 ? 0.0 : rounded);
    if (text) text->SetText(shortest);
}

FIELDS_OF(SliderValueToText)
