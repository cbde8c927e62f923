/*
 * Shows the size of a stretch of water with a line in the world and a text in screen space.
 * UpdateManual refreshes both. The line is created by the first update and has its own object, so
 * enabling, disabling and destroying the ruler must each handle it too. The text moves with every
 * update, but is worded again only when its content changes.
 */
#include "sim/water/WaterRuler.h"

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "engine/text/Texts.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/Blueprint.h"
#include "level/editor/SandboxInput.h"
#include "level/terrain/TerrainIslands.h"
#include "ui/GameUI.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "view/Cameras.h"

using engine::Vector3;

FIELDS_OF(WaterRuler, m_Text)

void WaterRuler::Destroyed() {
    if (m_VectorLine) m_VectorLine->Object().Destroy();
}

void WaterRuler::Enable() {
    Object().SetActive(true);
    // Before the first update there is no line yet.
    if (m_VectorLine) m_VectorLine->SetEnabled(true);
}

void WaterRuler::Disable() {
    Object().SetActive(false);
    if (m_VectorLine) m_VectorLine->SetEnabled(false);
}

void WaterRuler::UpdateManual(Vector3 worldPos, float width, float height, engine::Color color) {
    UpdateVectorLine(worldPos, width, height, color);
    UpdateText(worldPos, width, height);
}

void WaterRuler::UpdateVectorLine(Vector3 worldPos, float width, float height, engine::Color color) {
    const GameUI& ui = *GameUI::m_Instance;
    if (!m_VectorLine)
        m_VectorLine = Blueprint::CreateVectorLine(ui.m_ChalkLineDashed, ui.m_ChalkOutlineWidth,
                                                   Utils::FOREGROUND_LAYER);
    engine::Line& line = *m_VectorLine;
    // Without a distance between the outer banks there is no gap to measure. This sets the
    // visibility anew on each call, so an update after Disable can show the line again.
    line.SetEnabled(!engine::Approximately(TerrainIslands::DistanceBetweenBookends(), 0.0f));
    // The line ends 0.1 short of each bank: a width of 4 gives 1.9 to either side of the middle.
    const float halfLength = width / 2.0f - 0.1f;
    line.m_Points = {{worldPos.x - halfLength, height}, {worldPos.x + halfLength, height}};
    Blueprint::SetWidth(line, Blueprint::WidthAtZoom(ui.m_ChalkOutlineWidth), 0.0f);
    line.m_Color = color;
}

// Places the text below the surface, or above it if the event editor would cover the text.
void WaterRuler::UpdatePosition(Vector3 worldPos) {
    constexpr float Gap = 0.1f;  // as a fraction of the text's height
    const engine::Vector2 surface = Cameras::MainCamera()->WorldToScreen(worldPos).XY();
    engine::Element& text = m_Text->GetElement();
    // The top edge of the event editor, in the same screen coordinates as the surface.
    const float covered = GameUI::m_Instance->m_EventEditor->m_RootRectTransform->PixelRect().Max().y;
    // A text 40 pixels high needs more than 44 pixels between the surface and the editor.
    const bool fitsBelow = surface.y - covered > (1.0f + Gap) * text.PixelRect().height;
    // The pivot is the point of the text that is put on the surface, counted from its lower edge
    // in text heights. 1.1 leaves the whole text a tenth of its height below the surface, and -0.1
    // leaves it as far above.
    const float pivot = fitsBelow ? 1.0f + Gap : -Gap;
    if (text.Pivot().y != pivot) text.SetPivot({0.5f, pivot});
    GetTransform().SetPosition({surface, 0.0f});
}

void WaterRuler::UpdateText(Vector3 worldPos, float width, float height) {
    // While a shape or ramp is being edited, the text could cover its handles.
    m_Text->SetEnabled(!SandboxInput::EditingCustomShape() && !SandboxInput::EditingRampSpline());
    // This must come before the early return, because the camera can move while the size stays the
    // same.
    UpdatePosition(worldPos);
    // The stored sizes start at the largest float, so the first call always sets the text. The
    // version makes the same numbers be worded again after the texts have changed.
    if (engine::Approximately(width, m_LastWidthForText) &&
        engine::Approximately(height, m_LastHeightForText) && m_TextsVersion == engine::Texts::Version())
        return;
    m_Text->SetText(Localize::Get("UI_WATER_WIDTH", Utils::FormatDistance(width)) + "\n" +
                    Localize::Get("UI_WATER_HEIGHT", Utils::FormatDistance(height)));
    m_LastWidthForText = width;
    m_LastHeightForText = height;
    m_TextsVersion = engine::Texts::Version();
}
