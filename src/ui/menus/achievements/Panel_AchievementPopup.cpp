/*
 * Announces achievements one at a time from a queue. Update() drives a cycle of states: Idle takes
 * the next entry, FetchingData sets the icon and starts the slide, and the two animation states
 * wait for a countdown before moving on. When Idle finds the queue empty, the object deactivates
 * itself, until ShowAchievementPopup() activates it again.
 */
#include "ui/menus/achievements/Panel_AchievementPopup.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/scene/TweenPosition.h"
#include "ui/GameUI.h"
#include "ui/menus/achievements/Panel_Achievements.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_AchievementPopup, m_IconImage, m_NameText)

namespace {

constexpr float DisplaySeconds = 3.5f;
constexpr float SlideOutSeconds = 1.0f;

}  // namespace

void Panel_AchievementPopup::Created() {
    m_TweenPosition = Object().Get<TweenPosition>();
}

void Panel_AchievementPopup::ShowAchievementPopup(AchievementData::Achievement achID) {
    // Leaves m_State alone, so an announcement on the screen is finished first. The sound below
    // doesn't wait for its turn.
    m_AchQueue.push_back(achID);
    Object().SetActive(true);
    InterfaceAudio::Play("ui_tutorial_achievement_unlocked");
}

void Panel_AchievementPopup::Update() {
    switch (m_State) {
        case PopupState::Idle:
            return ShowNext();
        case PopupState::FetchingData:
            return SlideIn();
        case PopupState::ForwardAnim:
            if (CountDown()) SlideOut();
            return;
        case PopupState::ReverseAnim:
            if (CountDown()) m_State = PopupState::Idle;
            return;
    }
}

void Panel_AchievementPopup::ShowNext() {
    if (m_AchQueue.empty()) return Object().SetActive(false);
    // Must be stored before RefreshTexts(), which reads the name by m_AchID.
    m_AchID = m_AchQueue.front();
    m_AchQueue.pop_front();
    RefreshTexts();
    m_State = PopupState::FetchingData;
}

void Panel_AchievementPopup::RefreshTexts() {
    m_NameText->SetText(AchievementData::GetLocalizedName(m_AchID));
}

void Panel_AchievementPopup::SlideIn() {
    const Panel_Achievements::Sprites& sprites = GameUI::m_Instance->m_Achievements->m_UnlockedSprites;
    // An achievement without a sprite leaves the previous picture in place.
    if (const auto index = static_cast<size_t>(m_AchID); index < sprites.size())
        m_IconImage->m_Picture = sprites[index];
    m_TweenPosition->Play();
    // The countdown starts together with the tween, so the 3.5 seconds include the slide-in.
    m_TimeTracker = DisplaySeconds;
    m_State = PopupState::ForwardAnim;
}

void Panel_AchievementPopup::SlideOut() {
    m_TweenPosition->PlayReverse();
    m_TimeTracker = SlideOutSeconds;
    m_State = PopupState::ReverseAnim;
}

// Takes off one frame's time, so call it once per frame.
bool Panel_AchievementPopup::CountDown() {
    m_TimeTracker -= engine::Time::UnscaledFrameTime();
    return m_TimeTracker <= 0.0f;
}
