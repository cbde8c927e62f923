/*
 * Fills, places and hides a text box that is copied from a prefab into GameUI. Callers set the
 * text before the position, because the position depends on the size that the text gives the box.
 * Two separate timers can hide it: one starts with Disable, the other runs while mouse button 0 is
 * up. Both last 1.5 seconds.
 */
#include "ui/build/tooltips/ToolTip.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/core/Utf8.h"
#include "engine/platform/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/Prefabs.h"
#include "input/GameInput.h"
#include "ui/GameUI.h"

FIELDS_OF(ToolTip, m_Text, m_RectTransform, Optional, m_TextSystemFont)

namespace {

constexpr float LingerSeconds = 1.5f;

}  // namespace

ToolTip* ToolTip::Create(std::string_view name) {
    const engine::SceneObject* prefab = Prefabs::Instance().m_ToolTip;
    if (!prefab || !GameUI::m_Instance) return nullptr;
    engine::SceneObject& object = engine::SceneObject::Copy(*prefab, &GameUI::m_Instance->Object());
    object.name = name;
    object.SetActive(false);
    return object.Get<ToolTip>();
}

// Cuts the text before its first parenthesis, and also removes the character before that, which usually is a
// space.
std::string_view ToolTip::WithoutParenthesis(std::string_view text) {
    size_t end = text.find('(');
    // The wide parenthesis of Chinese and Japanese texts.
    if (end == std::string::npos) end = text.find("\uFF08");
    // A text that begins with a parenthesis stays whole, as nothing would be left of it.
    if (end == 0 || end == std::string::npos) return text;
    // Steps back to the start of a UTF-8 character, because the one before the parenthesis may
    // take several bytes. For "Move (M)" end goes from 5 to 4, which leaves "Move".
    do end--;
    while (end > 0 && !engine::BeginsCharacter(text[end]));
    return text.substr(0, end);
}

void ToolTip::SetFullText(std::string_view text) {
    // Saves a new layout when a caller sets the same text again.
    if (m_Text->Text() == text) return;
    GameUI::SetAndEnableText(*m_Text, m_TextSystemFont, std::string(text));
    // Callers place the box in this frame, and need its new size for that.
    engine::Layout::Arrange(*m_RectTransform);
}

void ToolTip::SetScreenPos(engine::Vector2 screenPos, float anchorOffsetX, float anchorOffsetY) {
    m_RectTransform->Place();
    // This has to come before the offset: it sets the place in pixels, and the next line reads the
    // resulting position and adds canvas units to it.
    GetTransform().SetPosition({screenPos.x, screenPos.y, 0.0f});
    m_RectTransform->SetPosition(m_RectTransform->Position() + engine::Vector2{anchorOffsetX, anchorOffsetY});
}

void ToolTip::SetScreenPosClamped(engine::Vector2 screenPos, float anchorOffsetX, float anchorOffsetY) {
    SetScreenPos(screenPos, anchorOffsetX, anchorOffsetY);
    const engine::Canvas& canvas = *GameUI::m_Instance->m_RectTransform;
    const auto box = m_RectTransform->Corners();
    const auto screen = canvas.Corners();
    const engine::Vector2 toLowerLeft = screen[0] - box[0];
    const engine::Vector2 toUpperRight = screen[2] - box[2];
    // Corner 0 is the lower left one and corner 2 the upper right one. A box that begins 30 pixels
    // left of the screen is moved by +30, one that ends 20 pixels beyond the right edge by -20,
    // and one that fits by 0.
    const engine::Vector2 shift{std::max(toLowerLeft.x, 0.0f) + std::min(toUpperRight.x, 0.0f),
                                std::max(toLowerLeft.y, 0.0f) + std::min(toUpperRight.y, 0.0f)};
    // The corners are in pixels, but the position of the element is in canvas units.
    m_RectTransform->SetPosition(m_RectTransform->Position() + shift / canvas.PixelsPerUnit());
}

void ToolTip::Enable() {
    // Calls off a pending Disable, which would otherwise hide the box that has just been shown
    // again.
    m_DoDisableTimer = false;
    Object().SetActive(true);
}

void ToolTip::Disable() {
    // A second call doesn't extend the countdown. To start it afresh, call Enable first, as
    // ToolTipTextMobile does.
    if (!Object().IsActiveInTree() || m_DoDisableTimer) return;
    m_DoDisableTimer = true;
    m_DisableTimer = LingerSeconds;
}

void ToolTip::DisableImmediate() {
    Object().SetActive(false);
}

void ToolTip::Update() {
    UpdateDisableTimer();
    UpdateNoInputTimer();
}

void ToolTip::Disabled() {
    // Without this, IsLingering would stay true for a hidden box.
    m_DoDisableTimer = false;
    DisableImmediate();
}

void ToolTip::UpdateDisableTimer() {
    if (!m_DoDisableTimer) return;
    m_DisableTimer -= engine::Time::UnscaledFrameTime();
    const bool touchesAgain = engine::Input::IsFinger() && GameInput::GetMouseButtonDown(0);
    if (m_DisableTimer <= 0.0f || touchesAgain) DisableImmediate();
}

void ToolTip::UpdateNoInputTimer() {
    // A held button counts as input for as long as it is down, so the time runs from its release.
    if (GameInput::GetMouseButton(0)) return ResetNoInputTimer();
    m_NoInputTimer += engine::Time::UnscaledFrameTime();
    if (m_NoInputTimer <= LingerSeconds) return;
    ResetNoInputTimer();
    DisableImmediate();
}
