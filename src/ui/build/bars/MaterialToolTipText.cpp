/*
 * Puts the tooltip together from the translated name with its keys and, on a second line, the
 * price per meter.
 */
#include "ui/build/bars/MaterialToolTipText.h"

#include "bridge/BridgeMaterial.h"
#include "engine/content/FieldValues.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "input/Binding.h"
#include "input/Bindings.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/build/tooltips/ToolTipText.h"

FIELDS_OF_DERIVED(MaterialToolTipText, ToolTipText, m_Material)

std::string MaterialToolTipText::GetText() const {
    // Looked up in each call, because Panel_Materials moves the road's key between two buttons
    // during the game.
    const Binding* binding = Bindings::GetBinding(m_BindingType);
    const std::string keys = binding ? binding->GetTooltipBindingString() : "";
    std::string text = Localize::Get(Key(), keys);
    // Without a key, the parenthesis has nothing to say.
    if (keys.empty()) text = ToolTip::WithoutParenthesis(text);
    if (m_Material) text += "\n$" + Utils::FormatShortest(m_Material->m_PricePerMeter) + "/m";
    return text;
}
