#pragma once

#include "ui/build/tooltips/ToolTipText.h"

class BridgeMaterial;

// The tooltip of a material's button: name and key, and the price below.
class MaterialToolTipText : public ToolTipText {
    FIELDS(MaterialToolTipText)
    engine::Ref<BridgeMaterial> m_Material;

    std::string GetText() const override;
};
