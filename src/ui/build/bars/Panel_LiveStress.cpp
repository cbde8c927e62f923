/*
 * Reads the average stress once per frame and gives the same value to the bar's length, its color
 * and the percentage, so that they agree.
 */
#include "ui/build/bars/Panel_LiveStress.h"

#include "bridge/edges/StressSamples.h"
#include "engine/content/FieldValues.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/UtilsColors.h"
#include "foundation/utils/UtilsFormat.h"
#include "level/SandboxSettings.h"

void Panel_LiveStress::Update() {
    const float stress = StressSamples::ComputeAverage();
    m_StressFill->m_Fill = stress;
    m_StressFill->m_Color = Utils::GetStressColor(stress);
    // Both widgets follow one setting, checked in each frame, so exactly one of them is visible at
    // a time.
    SetVisible(&m_Caption->Object(), !SandboxSettings::m_Unbreakable);
    SetVisible(&m_Shield->Object(), SandboxSettings::m_Unbreakable);
    m_StressLabel->SetText(Utils::FormatPercentage(stress));
}

FIELDS_OF(Panel_LiveStress, m_StressLabel, m_StressFill, m_Caption, m_Shield)
