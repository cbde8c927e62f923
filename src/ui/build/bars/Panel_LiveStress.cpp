//INC
void Panel_LiveStress::Update() {
    const float stress = StressSamples::ComputeAverage();
    m_StressFill->m_Fill = stress;
    m_StressFill->m_Color = Utils::GetStressColor(stress);
    m_StressLabel->SetText(Utils::FormatPercentage(stress));
}

FIELDS_OF(Panel_LiveStress, m_StressLabel, m_StressFill)
//USES Label Image UtilsFormat UtilsColors
