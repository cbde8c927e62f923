#include "ui/build/Panel_TopBar.h"

#include "engine/Numbers.h"

void Panel_TopBar::SetSimSpeedLabel(float timeScale) {
    m_SimSpeedLabel = std::to_string(engine::RoundToInt(timeScale * 100.0f)) + "%";
}
