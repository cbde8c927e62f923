/*
 * Drives two lines of text, each with its own countdown. ShowMessage sets text, timer and full
 * opacity and activates the object; Update then counts down in unscaled time, so the game's speed
 * doesn't matter, and at the end puts the pinned text back or hides the object. Messages about the
 * player's actions also carry the time at which they were shown, by which a later key press finds
 * them. Both static lines have to be set before a message is shown; ClearActionMessages alone
 * tolerates null.
 */
#include "view/ScreenMessage.h"

#include <algorithm>

#include "bridge/Budget.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "view/GameUIBase.h"

FIELDS_OF(ScreenMessage, m_Message)

ScreenMessage& ScreenMessage::At(ScreenMessageLocation location) {
    return location == ScreenMessageLocation::TOP_LEFT ? *m_TopLeft : *m_TopCenter;
}

void ScreenMessage::Show(ScreenMessageLocation location, const std::string& text, float durationSeconds) {
    At(location).ShowMessage(text, durationSeconds);
    if (location == ScreenMessageLocation::TOP_CENTER && GameStateManager::GetState() != GameState::SIM)
        Budget::UpdateBridgeCost();
}

ScreenMessageLocation ScreenMessage::GetBuildModeLocation() {
    return engine::Device::IsPhone() ? ScreenMessageLocation::TOP_LEFT : ScreenMessageLocation::TOP_CENTER;
}

void ScreenMessage::ShowActionMessage(ScreenMessageLocation location, const std::string& text,
                                      float durationSeconds) {
    Show(location, text, durationSeconds);
    // Has to come after Show, because ShowMessage resets m_ActionTime to Never.
    At(location).m_ActionTime = engine::Time::UnscaledNow();
}

void ScreenMessage::ShowFailureReason(const std::string& text, float durationSeconds, bool hadNoEffect) {
    ShowActionMessage(GetBuildModeLocation(), hadNoEffect ? GameUIBase::MarkupForRed(text) : text,
                      durationSeconds);
}

void ScreenMessage::ShowEditorHint(std::string_view textKey, std::string_view parameter) {
    constexpr float Seconds = 6.0f;  // enough to read it
    ShowActionMessage(ScreenMessageLocation::TOP_CENTER, Localize::Get(textKey, parameter), Seconds);
}

void ScreenMessage::ClearActionMessages() {
    // Never is the largest float, so ordinary messages fail this comparison and stay. It is strict
    // so that a message from this frame survives the very key press that caused it. Only the timer
    // is zeroed here: UpdateMessageText then brings back the pinned text, which hiding the object
    // would not do.
    for (ScreenMessage* line : {m_TopLeft.Get(), m_TopCenter.Get()})
        if (line && line->m_ActionTime < engine::Time::UnscaledNow()) line->m_MessageTimer = 0.0f;
}

void ScreenMessage::ClearAll() {
    m_TopLeft->ClearMessage();
    m_TopCenter->ClearMessage();
}

void ScreenMessage::ShowMessage(const std::string& text, float durationSeconds) {
    m_Message->SetText(text);
    m_MessageTimer = durationSeconds;
    m_ActionTime = Never;
    // The fade takes the last second, which would be all of a short message.
    m_FadeOut = durationSeconds > 1.01f;
    // The previous message may have been replaced in the middle of its fade.
    SetAlpha(1.0f);
    Object().SetActive(true);
}

void ScreenMessage::ClearMessage() {
    Object().SetActive(false);
    m_MessageTimer = 0.0f;
}

void ScreenMessage::PinMessage(const std::string& text) {
    m_PinnedMessage = text;
    SetAlpha(1.0f);
    // A line that is already active keeps its current message, and UpdateMessageText swaps in the
    // pinned text when the timer has run out. An inactive line is activated empty, so that its old
    // message doesn't flash up before that update.
    if (text.empty() || Object().IsActive()) return;
    m_Message->SetText("");
    Object().SetActive(true);
}

// Also ends a message that is being shown: with the timer at 0 and nothing pinned, the next update
// hides the line.
void ScreenMessage::UnpinMessage() {
    m_MessageTimer = 0.0f;
    m_PinnedMessage.clear();
}

void ScreenMessage::Update() {
    if (engine::Input::AnyKeyWentDown()) ClearActionMessages();
    UpdateMessageText();
}

void ScreenMessage::UpdateMessageText() {
    if (m_MessageTimer > 0.0f) {
        m_MessageTimer -= engine::Time::UnscaledFrameTime();
        // The seconds left serve as the opacity: 1.5 is clamped to 1, and 0.4 gives 0.4, so that
        // only the last second fades.
        if (m_FadeOut) SetAlpha(std::clamp(m_MessageTimer, 0.0f, 1.0f));
        if (m_MessageTimer >= 0.0f) return;
    }
    m_Message->SetText(m_PinnedMessage);
    // A fade has just ended near 0, and the pinned text would inherit that opacity.
    SetAlpha(1.0f);
    Object().SetActive(!m_PinnedMessage.empty());
}

// Also fades the background of the text, if there is one.
void ScreenMessage::SetAlpha(float alpha) {
    if (auto* group = Object().Get<engine::CanvasGroup>())
        group->m_Alpha = alpha;
    else
        m_Message->m_Color.a = alpha;
}
