/*
 * Picks one of three scales for m_Transform by the aspect ratio of the screen, and sets it only in
 * a frame in which that ratio has changed.
 */
#include "ui/widgets/PanelAspectRatioFitter.h"

#include "engine/content/FieldValues.h"
#include "engine/platform/Screen.h"

FIELDS_OF(PanelAspectRatioFitter, m_Transform, m_NarrowScreenAspectRatioThreshold,
          m_WidescreenAspectRatioThreshold, m_NarrowScreenScale, m_WidescreenScale)

engine::Vector3 PanelAspectRatioFitter::ScaleFor(float aspectRatio) const {
    // Both comparisons are strict, so a ratio equal to a threshold keeps the scale 1.
    if (aspectRatio > m_WidescreenAspectRatioThreshold) return m_WidescreenScale;
    if (aspectRatio < m_NarrowScreenAspectRatioThreshold) return m_NarrowScreenScale;
    return {1.0f, 1.0f, 1.0f};
}

void PanelAspectRatioFitter::Update() {
    const float aspectRatio = engine::Screen::Aspect();
    // The stored ratio starts at 0, so the first real ratio counts as a change.
    if (aspectRatio == m_PreviousAspectRatio) return;
    m_Transform->transform.SetLocalScale(ScaleFor(aspectRatio));
    m_PreviousAspectRatio = aspectRatio;
}
