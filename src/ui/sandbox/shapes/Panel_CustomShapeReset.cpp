/*
 * Turns a custom shape into a regular polygon from a typed number of sides and a radius. Open
 * stores the shape and shows the window, and Opened puts the defaults in both fields. OnOk leaves
 * the checks and the change to TryResetShape; a returned warning keeps the window open for another
 * try. Closing takes two steps: Close starts the animation, and the object is only deactivated by
 * the event at its end.
 */
#include "ui/sandbox/shapes/Panel_CustomShapeReset.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/Localize.h"
#include "foundation/ParseNumber.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsFormat.h"
#include "game/input/GameStateCommonInput.h"
#include "level/editor/SandboxUndo.h"
#include "level/shapes/CustomShapes.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/popups/PopUpWarning.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_CustomShapeReset, Window, m_NumSidesInputField, m_RadiusInputField, m_OkButton,
                  m_CancelButton, m_Animator)

namespace {

constexpr int MinShapeSides = 3;
constexpr float MinShapeRadius = 1.0f, MaxShapeRadius = 50.0f;

}  // namespace

void Panel_CustomShapeReset::Created() {
    Connect(*m_OkButton, this, &Panel_CustomShapeReset::OnOk);
    Connect(*m_CancelButton, this, &Panel_CustomShapeReset::Close);
}

void Panel_CustomShapeReset::Opened() {
    m_NumSidesInputField->SetText(std::to_string(CustomShapes::DEFAULT_NUM_EDGES));
    m_RadiusInputField->SetText(Utils::FormatShortest(CustomShapes::DEFAULT_RADIUS));
}

void Panel_CustomShapeReset::Update() {
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    if (engine::Input::WentDown(engine::KeyCode::Escape)) Close();
}

void Panel_CustomShapeReset::Open(CustomShape& shape) {
    m_CustomShape = &shape;
    Object().SetActive(true);
    m_Animator->SetBool("visible", true);
}

void Panel_CustomShapeReset::Close() {
    // Escape can come again while the closing animation runs, and must not restart it or repeat
    // the sound.
    if (!IsActiveAndEnabled() || m_Animator->IsClosing()) return;
    m_Animator->SetBool("visible", false);
    InterfaceAudio::Play("ui_window_close");
}

void Panel_CustomShapeReset::OnAnimationEventTransitionedOut() {
    Object().SetActive(false);
}

void Panel_CustomShapeReset::OnOk() {
    if (const char* warning = TryResetShape()) return PopUpWarning::Display(Localize::Get(warning));
    InterfaceAudio::Play("ui_menu_accept");
    Close();
}

const char* Panel_CustomShapeReset::TryResetShape() const {
    constexpr const char* Failed = "WARN_FAILED_SHAPE_CREATE";
    const std::optional<int> sides = ParseWholeNumber(Utils::Trim(m_NumSidesInputField->Text()));
    if (!sides) return Failed;
    if (*sides < MinShapeSides) return "WARN_SHAPE_MIN_SIDES";
    if (*sides > CustomShape::MAX_VERTS) return "WARN_SHAPE_MAX_SIDES";
    // A decimal comma is accepted: "2,5" is parsed as "2.5".
    const std::optional<float> radius =
        ParseNumber(Utils::ReplaceAll(Utils::Trim(m_RadiusInputField->Text()), ",", "."));
    if (!radius || !std::isfinite(*radius)) return Failed;
    if (*radius > MaxShapeRadius) return "WARN_SHAPE_MAX_RADIUS";
    // The shape hasn't been touched up to here, so a warning always leaves it as it was.
    if (!m_CustomShape) return Failed;

    const float scale = std::fabs(m_CustomShape->GetTransform().LocalScale().y);
    // A radius that is too small is raised without a warning: 0.2 becomes 1. Dividing by the scale
    // makes the typed radius the visible one: 3 at a scale of 2 is passed as 1.5.
    m_CustomShape->InitializeFromParameters(*sides, std::max(*radius, MinShapeRadius) / scale,
                                            CustomShapes::DEFAULT_DEPTH, m_CustomShape->m_Color);
    m_CustomShape->UpdateVisualScale();
    SandboxUndo::SnapShotIfChanged();
    return nullptr;
}
