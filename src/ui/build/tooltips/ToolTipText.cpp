#include "ui/build/tooltips/ToolTipText.h"

#include "engine/content/FieldValues.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "game/input/Bindings.h"

FIELDS_OF(ToolTipText, m_BindingType, m_RawLocalizationKey, m_LocalizationKey, m_Text)

std::string_view ToolTipText::Key() const {
    const bool isRaw = m_LocalizationKey == ToolTipLocalizationKey::TOOLTIP_MISSING;
    return isRaw ? std::string_view(m_RawLocalizationKey) : KeyOf(m_LocalizationKey);
}

std::string ToolTipText::GetText() const {
    if (m_BindingType == BindingType::NONE) return Localize::Get(Key());
    const Binding* binding = Bindings::GetBinding(m_BindingType);
    if (!binding) return {};
    // An action without a key leaves no empty parentheses.
    return Utils::ReplaceAll(Localize::Get(Key(), binding->GetTooltipBindingString()), "()", "");
}
