/*
 * Shows whether a control point is selected: yellow and 1.2 times as large if so, otherwise white
 * and at normal size, whatever it looked like before.
 */
#include "level/ramps/SplineControlPoint.h"

#include "engine/content/FieldValues.h"
#include "engine/render/SpriteRenderer.h"
#include "view/GameUIBase.h"

FIELDS_OF(SplineControlPoint, m_SpriteRenderer)

void SplineControlPoint::Select() {
    m_SpriteRenderer->m_Color = GameUIBase::YellowHighlight();
    GetTransform().SetLocalScale({1.2f, 1.2f, 1.2f});
}

void SplineControlPoint::DeSelect() {
    m_SpriteRenderer->m_Color = engine::Color::White();
    GetTransform().SetLocalScale({1.0f, 1.0f, 1.0f});
}
