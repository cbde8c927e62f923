#pragma once

#include "engine/scene/Component.h"

class Panel_ColorPicker;

// Edits a custom shape. Empty so far.
class Panel_SandboxEditCustomShape : public engine::Component {
    FIELDS(Panel_SandboxEditCustomShape)
    engine::Ref<Panel_ColorPicker> m_ColorPicker;

    bool IsDraggingScrollbar() const { return false; }
    bool HasScrollFocus() const { return false; }
};
