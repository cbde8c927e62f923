#pragma once

#include "ui/build/tooltips/ToolTipText.h"

class BridgeMaterial;

// A material's name and key, with its price below.
class MaterialToolTipText : public ToolTipText {
    FIELDS(MaterialToolTipText)
    engine::Ref<BridgeMaterial> m_Material;

    std::string GetText() const override;
};
