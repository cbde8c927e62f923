#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "input/BindingType.h"
#include "ui/build/tooltips/ToolTipLocalizationKey.h"

// The tooltip of a control: what it does, and the key that does the same. HoverToolTip shows it while the
// mouse rests on the control.
class ToolTipText : public engine::Component {
    FIELDS(ToolTipText)
    BindingType m_BindingType = BindingType::NONE;
    std::string m_RawLocalizationKey;  // used while m_LocalizationKey is TOOLTIP_MISSING
    ToolTipLocalizationKey m_LocalizationKey = ToolTipLocalizationKey::TOOLTIP_MISSING;
    std::string m_Text;  // used without any key; set by the panel
    bool m_ShowsOnTap = false;

    virtual std::string GetText() const;

  protected:
    std::string_view Key() const;
};
