/*
 * Formats a slider's value for the label that Created has looked up; without a label, SetText
 * changes nothing.
 */
#include "ui/widgets/SliderValueToText.h"

#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Slider.h"
#include "foundation/utils/UtilsFormat.h"

void SliderValueToText::Created() {
    text = Object().Get<engine::Label>();
}

void SliderValueToText::SetText(const engine::Slider& slider) {
    const double rounded = std::nearbyint(static_cast<double>(slider.Value()) * 100.0) / 100.0;
    // A value such as -0.004 rounds to -0.0, which also equals 0.0 and is replaced, so no minus
    // sign is shown before a zero.
    if (text) text->SetText(Utils::FormatShortest(rounded == 0.0 ? 0.0f : static_cast<float>(rounded)));
}

FIELDS_OF(SliderValueToText)
