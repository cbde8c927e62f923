/*
 * Controls for drawing a guide line and filling it with bridge pieces. The line and its state
 * belong to BridgeTrace; the panel passes presses on to it and reads the state back in every
 * Update, so the buttons also follow changes made elsewhere. The panel's own state is
 * m_FillSliderScrolling, which tells whether the fill slider is being dragged and thereby shows
 * the length preview. The preview and the fill itself take their length from GetFillSegmentLength,
 * so they agree.
 */
#include "ui/build/bars/Panel_TraceTool.h"

#include <algorithm>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterial.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/trace/ArcShape.h"
#include "bridge/tools/trace/ArcTracer.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/content/FieldValues.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/controls/Slider.h"
#include "foundation/GameState.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "input/GameInput.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/widgets/SliderMarkers.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_TraceTool, m_Shape, m_Fill, m_Clear, m_TangentsLocked, m_TangentsFree, m_ShapeText,
          m_FillText, m_TangentsLockedText, m_ClearText, m_RolloutPanel, m_FillPanel, m_FillSlider,
          m_FillSliderPreview, m_FillSliderPreviewText, m_ShapeIcon, m_StraightLineSprite, m_CurvedLineSprite)

namespace {

// In metres.
constexpr float MinFillLength = 1.0f;
constexpr float MaxFillLength = 4.0f;
constexpr float UnavailableAlpha = 0.55f;  // like a control that can't be used

// The button captions reuse the tooltip texts, passed through WithoutParenthesis.
void SetCaption(engine::Label& label, const char* key) {
    label.SetText(std::string(ToolTip::WithoutParenthesis(Localize::Get(key))));
}

}  // namespace

void Panel_TraceTool::Created() {
    Connect(*m_Shape, this, &Panel_TraceTool::OnShape);
    Connect(*m_Fill, this, &Panel_TraceTool::OnFill);
    Connect(*m_TangentsLocked, this, &Panel_TraceTool::OnTangentsLocked);
    Connect(*m_TangentsFree, this, &Panel_TraceTool::OnTangentsFree);
    Connect(*m_Clear, this, &Panel_TraceTool::OnClear);
}

// Brings the icon and buttons up to date at once instead of waiting for the first Update, and
// forgets any drag from before the panel was hidden.
void Panel_TraceTool::Enabled() {
    m_FillSliderScrolling = false;
    UpdateShape();
    UpdateButtons();
}

void Panel_TraceTool::Disabled() {
    m_FillSliderScrolling = false;
}

// The order matters: the preview needs this frame's drag state, and UpdateButtons decides whether
// the rollout panel is active before the captions are written.
void Panel_TraceTool::Update() {
    TrackFillSliderScrolling();
    UpdateFillSliderToolTip();
    UpdateButtons();
    UpdateShape();
    if (m_RolloutPanel->IsActive()) UpdateText();
}

float Panel_TraceTool::GetFillSegmentLength() const {
    const float maxLength =
        std::min(MaxFillLength, BridgeMaterials::GetMaterial(Bridge::m_BuildMaterialType)->m_MaxLength);
    return MinFillLength + (maxLength - MinFillLength) * engine::Clamp01(m_FillSlider->Value() / 100.0f);
}

void Panel_TraceTool::OnFill() {
    if (GameStateManager::GetPendingState() == GameState::SIM) return;
    if (BridgeTrace::IsFilling()) return InterfaceAudio::PlayErrorBeep();
    // A joint that is still being moved is settled first, so that the fill works with its final
    // position.
    BridgeJointMovement::FinalizeMovement();
    if (!BridgeTrace::Fill(GetFillSegmentLength())) return InterfaceAudio::PlayErrorBeep();
    // A fill that is already complete when Fill returns makes no sound here.
    if (BridgeTrace::IsFilling()) InterfaceAudio::Play("ui_build_tracetool_fill");
}

void Panel_TraceTool::OnShape() {
    const ArcShape shape = BridgeTrace::m_Shape == ArcShape::CURVED ? ArcShape::FLAT : ArcShape::CURVED;
    BridgeTrace::SetShape(shape);
    // The profile is saved only if the stored shape differs from the new one.
    if (std::exchange(Profile::m_ArcShape, shape) != shape) Profile::Save();
    InterfaceAudio::Play("ui_build_tracetool_shape_toggle");
}

// The button names the present state, not the action: pressing the locked one frees the tangents,
// and OnTangentsFree does the reverse.
void Panel_TraceTool::OnTangentsLocked() {
    ShowTangentButton(false);
    BridgeTrace::m_ArcTracer->UnLockTangents();
    InterfaceAudio::Play("ui_build_tracetool_tangent_toggle");
}

void Panel_TraceTool::OnTangentsFree() {
    ShowTangentButton(true);
    BridgeTrace::m_ArcTracer->LockTangents();
    InterfaceAudio::Play("ui_build_tracetool_tangent_toggle");
}

void Panel_TraceTool::OnFlip() {
    BridgeTrace::m_ArcTracer->Flip();
    InterfaceAudio::Play("ui_build_flip");
}

void Panel_TraceTool::OnClear() {
    // Turning tracing off isn't enough, since a placed line stays visible and usable after tracing
    // ends.
    BridgeTrace::ClearTraceLine();
    BridgeTrace::TurnOffTracing();
    InterfaceAudio::Play("ui_build_tracetool_clear_select");
}

void Panel_TraceTool::ShowTangentButton(bool locked) {
    SetShown(*m_TangentsLocked, locked);
    SetShown(*m_TangentsFree, !locked);
}

// A placed line stays visible when tracing ends, and can still be filled or cleared.
void Panel_TraceTool::UpdateButtons() {
    ShowTangentButton(BridgeTrace::TangentsLocked());
    const bool isTracing = BridgeTrace::IsTracingActive();
    const bool hasLine = isTracing ? BridgeTrace::IsTraceLinePlaced() : BridgeTrace::IsVisible();
    const bool isPasting = ClipboardManager::ReadyToPaste();
    // The highlight and fading are skipped if the panel has no bottom bar among its parents.
    if (const auto* bar = Object().GetInParents<Panel_BottomBar>()) {
        HighlightIcon(*bar->m_TraceIcon, isTracing);
        // While a copy waits to be placed, no arc can be drawn.
        bar->m_TraceButton->Object().Get<engine::CanvasGroup>()->m_Alpha =
            isPasting ? UnavailableAlpha : 1.0f;
    }
    // Panel_Clipboard needs the same place.
    m_RolloutPanel->SetActive(isTracing ? !ShouldHideTracePanelWhileTracing() : hasLine && !isPasting);
    m_FillPanel->SetActive(hasLine);
    m_Fill->m_IsInteractable = m_Clear->m_IsInteractable = hasLine;
    // Stricter than fill and clear: once tracing has ended, a line that is still visible can be
    // filled or cleared, but its tangents can't be switched.
    m_TangentsLocked->m_IsInteractable = m_TangentsFree->m_IsInteractable = isTracing && hasLine;
}

// The controls are hidden while the end of the line is dragged over them.
bool Panel_TraceTool::ShouldHideTracePanelWhileTracing() const {
    return BridgeTrace::m_TracingFollowsMouse &&
           m_RolloutPanel->Get<engine::Element>()->Contains(GameInput::GetMousePosition());
}

void Panel_TraceTool::UpdateShape() {
    switch (BridgeTrace::m_Shape) {
        case ArcShape::CURVED:
            m_ShapeIcon->m_Picture = m_CurvedLineSprite;
            return;
        case ArcShape::FLAT:
            m_ShapeIcon->m_Picture = m_StraightLineSprite;
            return;
    }
    // Reached only for a shape without a case above. The icon then keeps its last picture.
    engine::LogWarning("Unhandled Bridge Trace Shape " + engine::NameOf(BridgeTrace::m_Shape) +
                       " in GetSpriteForShape");
}

void Panel_TraceTool::UpdateText() {
    SetCaption(*m_ShapeText, "TOOLTIP_SHAPE");
    SetCaption(*m_FillText, "TOOLTIP_FILL");
    SetCaption(*m_ClearText, "TOOLTIP_CLEAR");
    SetCaption(*m_TangentsLockedText,
               BridgeTrace::TangentsLocked() ? "TOOLTIP_TANGENTS_LOCK" : "TOOLTIP_TANGENTS_FREE");
}

// The slider also counts as released when it disappears under the pointer, because the camera can't pan as
// long as it is held.
void Panel_TraceTool::TrackFillSliderScrolling() {
    // Set only by a press that begins on the slider. It then holds while the pointer strays off,
    // until the button is released.
    if (GameInput::GetMouseButtonDown(0) && GameUI::PointerOver(Slider_Fill::StaticType()))
        m_FillSliderScrolling = true;
    // Checked after the press, so a press and release within one frame end as not dragging.
    if (GameInput::GetMouseButtonUp(0) || !m_FillSlider->IsActiveAndEnabled()) m_FillSliderScrolling = false;
}

void Panel_TraceTool::UpdateFillSliderToolTip() {
    m_FillSliderPreview->SetActive(m_FillSliderScrolling);
    // The text is refreshed during the whole drag, so it follows the slider.
    if (m_FillSliderScrolling)
        m_FillSliderPreviewText->SetText(Utils::FormatDistanceOneDecimalPlace(GetFillSegmentLength()));
}
