/*
 * Shows one suggestion with its name, age, tag and status, and opens it on a click. Init fills the
 * row once; after that Update polls the shared suggestion, so whoever changes its status needn't
 * know about the row. The tag is set in Init alone, while the age and the status follow later
 * changes.
 */
#include "ui/streaming/slots/KeloTwitchSuggestionSlot.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/DateText.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/controls/Button.h"
#include "foundation/Localize.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/tooltips/ToolTipText.h"
#include "ui/streaming/Panel_KeloTwitchBridge.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"

FIELDS_OF(KeloTwitchSuggestionSlot, m_Button, m_Name, m_Time, m_StatusIcon, m_TagIcon, m_ViewedSprite,
          m_FailedSprite, m_PassedSprite, m_NewDesignSprite, m_CorrectionSprite, m_FunSprite, Optional,
          m_NameSystemFont)

namespace {

// Sets the picture before the object is activated, so the icon doesn't appear with an old one. An
// icon without a ToolTipText is still shown, just without a changed tip.
void ShowIcon(engine::Image& icon, std::shared_ptr<const engine::Picture> picture, const char* toolTipKey) {
    icon.m_Picture = std::move(picture);
    if (ToolTipText* toolTip = icon.Object().Get<ToolTipText>()) toolTip->m_RawLocalizationKey = toolTipKey;
    icon.Object().SetActive(true);
}

}  // namespace

void KeloTwitchSuggestionSlot::Init(std::shared_ptr<KeloTwitchSuggestion> suggestion) {
    m_Suggestion = std::move(suggestion);
    ShowNameAndTime();
    // Lets the next Update refresh the age at once, also when the row is given another suggestion.
    m_NextRefreshTime = 0.0;
    SetTagIconSprite(m_Suggestion->m_Tag);
    // Starts with a hidden icon whatever the real status is. If that is PASSED, for example, the
    // next Update sees the difference and shows the icon.
    SetStatusIconSprite(KeloTwitchSuggestionStatus::UNVIEWED);
}

void KeloTwitchSuggestionSlot::Created() {
    Connect(*m_Button, this, &KeloTwitchSuggestionSlot::OnButton);
}

void KeloTwitchSuggestionSlot::Update() {
    // Update can do nothing until Init has supplied a suggestion.
    if (!m_Suggestion) return;
    // Rebuilds the text once in about 5 seconds instead of in each frame. Unscaled time keeps the
    // age running when the game's time is slowed or stopped.
    if (engine::Time::UnscaledNow() > m_NextRefreshTime) {
        m_Time->SetText(ElapsedTimeFormatted(m_Suggestion->m_DateTime));
        m_NextRefreshTime = engine::Time::UnscaledNow() + REFRESH_SECONDS;
    }
    if (m_ShownStatus != m_Suggestion->m_Status) SetStatusIconSprite(m_Suggestion->m_Status);
}

void KeloTwitchSuggestionSlot::ShowNameAndTime() {
    GameUI::SetAndEnableText(*m_Name, m_NameSystemFont.Get(), m_Suggestion->GetDisplayNameWithBits());
    m_Time->SetText(ElapsedTimeFormatted(m_Suggestion->m_DateTime));
}

// Both steps round to the nearest number, so minutes begin before a full one has passed: 29 s
// gives 0 minutes and is shown as 29 seconds, 31 s already gives 1 minute. From 100 rounded
// minutes on the text stays "99+", which 5980 s (99.67 minutes) reaches. A time in the future
// counts as 0 seconds.
std::string KeloTwitchSuggestionSlot::ElapsedTimeFormatted(int64_t createDateTime) {
    // The system clock may have been set back since.
    const int64_t ticks = std::max<int64_t>(engine::Time::LocalTicks() - createDateTime, 0);
    const int seconds = engine::RoundToInt(static_cast<float>(ticks) / engine::TicksPerSecond);
    const int minutes = engine::RoundToInt(static_cast<float>(seconds) / 60.0f);
    if (minutes == 0) return Localize::Get("UI_KELOTWITCH_SECONDS_AGO", std::to_string(seconds));
    return Localize::Get("UI_KELOTWITCH_MINUTES_AGO", minutes < 100 ? std::to_string(minutes) : "99+");
}

void KeloTwitchSuggestionSlot::OnButton() {
    // The suggestion is handed over first, then the main panel is told to display the bridge once
    // its image has loaded.
    GameUI::m_Instance->m_KeloTwitchBridge->ViewSuggestion(m_Suggestion);
    GameUI::m_Instance->m_KeloTwitchMain->DisplayBridgeAfterImageLoads();
}

void KeloTwitchSuggestionSlot::SetStatusIconSprite(KeloTwitchSuggestionStatus status) {
    using enum KeloTwitchSuggestionStatus;
    // Remembered before the switch, since each case returns from it. Without this Update would set
    // the icon again in each frame.
    m_ShownStatus = status;
    switch (status) {
        case UNVIEWED:
            return m_StatusIcon->Object().SetActive(false);
        case VIEWED:
        case SIMULATED:
            return ShowIcon(*m_StatusIcon, m_ViewedSprite, "UI_KELOTWITCH_STATUS_VIEWED");
        case FAILED:
            return ShowIcon(*m_StatusIcon, m_FailedSprite, "UI_KELOTWITCH_STATUS_FAILED");
        case PASSED:
            return ShowIcon(*m_StatusIcon, m_PassedSprite, "UI_KELOTWITCH_STATUS_PASSED");
    }
}

void KeloTwitchSuggestionSlot::SetTagIconSprite(KeloTwitchSuggestionTag tag) {
    using enum KeloTwitchSuggestionTag;
    switch (tag) {
        case NONE:
            return m_TagIcon->Object().SetActive(false);
        case NEW_DESIGN:
            return ShowIcon(*m_TagIcon, m_NewDesignSprite, "UI_KELOTWITCH_TAG_NEW_DESIGN");
        case CORRECTION:
            return ShowIcon(*m_TagIcon, m_CorrectionSprite, "UI_KELOTWITCH_TAG_CORRECTION");
        case JUST_FOR_FUN:
            return ShowIcon(*m_TagIcon, m_FunSprite, "UI_KELOTWITCH_TAG_FOR_FUN");
    }
}
