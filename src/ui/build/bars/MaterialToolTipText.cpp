//INC
std::string MaterialToolTipText::GetText() const {
    const Binding* binding = Bindings::GetBinding(m_BindingType);
    const std::string keys = binding ? binding->GetTooltipBindingString() : "";
    std::string text = keys.empty() ? Localize::Get(Key()) : Localize::Get(Key(), keys);
    if (m_Material) text += "\n$" + Utils::FormatShortest(m_Material->m_PricePerMeter) + "/m";
    return text;
}

FIELDS_OF_DERIVED(MaterialToolTipText, ToolTipText, m_Material)
//USES BridgeMaterial UtilsFormat
