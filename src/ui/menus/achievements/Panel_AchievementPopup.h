#pragma once

#include <deque>

#include "engine/scene/Component.h"
#include "progress/AchievementData.h"
#include "ui/TextRefreshListener.h"

namespace engine {
class Image;
class Label;
}  // namespace engine
class TweenPosition;

// Slides in to announce a new achievement. Several are shown one after the other, also while the game is
// paused.
class Panel_AchievementPopup : public engine::Component, public TextRefreshListener {
    FIELDS(Panel_AchievementPopup)
    engine::Ref<engine::Image> m_IconImage;
    engine::Ref<engine::Label> m_NameText;

    void ShowAchievementPopup(AchievementData::Achievement achID);
    void RefreshTexts() override;

    void Created() override;
    void Update() override;

  private:
    // FetchingData lasts a single frame, because the icons ship with the game.
    enum class PopupState { Idle, FetchingData, ForwardAnim, ReverseAnim };

    void ShowNext();
    void SlideIn();
    void SlideOut();
    bool CountDown();

    std::deque<AchievementData::Achievement> m_AchQueue;
    AchievementData::Achievement m_AchID{};
    engine::Ref<TweenPosition> m_TweenPosition;
    PopupState m_State = PopupState::Idle;
    float m_TimeTracker = 0.0f;  // seconds left in this state
};
