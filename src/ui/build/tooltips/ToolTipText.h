#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "game/input/BindingType.h"
#include "ui/build/tooltips/ToolTipLocalizationKey.h"

// What a control would say about itself, with the key that does the same.
class ToolTipText : public engine::Component {
    FIELDS(ToolTipText)
    BindingType m_BindingType = BindingType::NONE;
    std::string m_RawLocalizationKey;  // counts while the key below is TOOLTIP_MISSING
    ToolTipLocalizationKey m_LocalizationKey = ToolTipLocalizationKey::TOOLTIP_MISSING;
    std::string m_Text;  // for panels that have their own words for an icon

    virtual std::string GetText() const;

  protected:
    std::string_view Key() const;
};
