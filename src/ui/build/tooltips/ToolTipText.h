#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "input/BindingType.h"
#include "ui/build/tooltips/ToolTipLocalizationKey.h"

// What a control says about itself, and the key that does the same, when a mouse rests on it (HoverToolTip).
class ToolTipText : public engine::Component, public engine::HoverListener {
    FIELDS(ToolTipText)
    static inline engine::Ref<ToolTipText> m_Hovered;

    BindingType m_BindingType = BindingType::NONE;
    std::string m_RawLocalizationKey;  // counts while the key below is TOOLTIP_MISSING
    ToolTipLocalizationKey m_LocalizationKey = ToolTipLocalizationKey::TOOLTIP_MISSING;
    std::string m_Text;  // without a key: the panel's own words for an icon

    virtual std::string GetText() const;

    void PointerEntered() override;
    void PointerLeft() override;
    void Disabled() override { PointerLeft(); }  // nobody tells a hidden control that the mouse has gone

  protected:
    std::string_view Key() const;
};
