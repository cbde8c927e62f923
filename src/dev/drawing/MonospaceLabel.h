#pragma once

#include "engine/ui/Label.h"

// A label whose characters all have the same width, for tables that are aligned with spaces.
class MonospaceLabel : public engine::Label {
    FIELDS(MonospaceLabel)
    void Paint(const engine::Brush& brush, const engine::Rect& rect) const override;
};
