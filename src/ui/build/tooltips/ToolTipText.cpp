#include "ui/build/tooltips/ToolTipText.h"

#include "engine/content/FieldValues.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "input/Bindings.h"

FIELDS_OF(ToolTipText, m_BindingType, m_RawLocalizationKey, m_LocalizationKey, m_Text, m_ShowsOnTap)

std::string_view ToolTipText::Key() const {
    const bool isRaw = m_LocalizationKey == ToolTipLocalizationKey::TOOLTIP_MISSING;
    return isRaw ? std::string_view(m_RawLocalizationKey) : KeyOf(m_LocalizationKey);
}

std::string ToolTipText::GetText() const {
    if (Key().empty()) return m_Text;
    if (m_BindingType == BindingType::NONE) return Localize::Get(Key());
    const Binding* binding = Bindings::GetBinding(m_BindingType);
    if (!binding) return {};
    const std::string keys = binding->GetTooltipBindingString();
    const std::string text = Localize::Get(Key());
    // Texts that are also used as captions have no placeholder for the key, so append it.
    if (text.find("{0}") == std::string::npos) return keys.empty() ? text : text + " (" + keys + ")";
    // If the action has no key, remove the empty parentheses.
    return Utils::ReplaceAll(Localize::Get(Key(), keys), "()", "");
}
