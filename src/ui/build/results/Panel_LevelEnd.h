#pragma once

#include <cstdint>

#include "engine/ui/Animator.h"
#include "ui/Window.h"
#include "ui/WordsTexts.h"

namespace engine {
class Button;
class Element;
class Label;
class Layout;
}  // namespace engine
class Panel_Replay;
class ToolTipText;

// What the two dialogs at the end of a run share: the level's title, the replay, and the way out to wherever
// the level came from.
class Panel_LevelEnd : public Window, public engine::AnimatorListener, public WordsTexts {
    FIELDS(Panel_LevelEnd)
    engine::Ref<Panel_Replay> m_ReplayPanel;
    engine::Ref<engine::Label> m_LevelNameText, m_LevelNameTextSystemFont;
    engine::Ref<ToolTipText> m_ExitToolTipText;
    engine::Ref<engine::Button> m_CancelButton, m_RetryButton, m_ExitButton, m_ShareButton;
    engine::Ref<engine::Animator> m_Animator;
    engine::Ref<engine::Layout> m_Texts;
    int64_t m_FrameOfOpening = -1;  // its keys were meant for what the player still saw
    // Stays set while the dialog is already on its way out, until the game has left the run.
    bool m_Open = false;

    Panel_LevelEnd();

    void Created() override;
    void Closed() override;
    void OnAnimationEventTransitionedOut() override;

    void RefreshTexts() override;
    virtual void OnExit();
    void OnShare();

  protected:
    static constexpr float Width = 400.0f;
    static constexpr float HeightWithReplay = 420.0f;
    float m_Height = 0.0f;  // of the card, while its words are few

    bool Appear();  // true when there is a replay to show
    void Disappear();
    void MakeRoomForWords(engine::Element& card) const;
    static void LeaveRun();
    static bool CameFromWorkshop();
    static bool IsSharing();
    bool TakesKeys() const;
    static bool RetryKeyWentDown();

  private:
    void SetExitButtonTooltip();
    static void ExitToWorldsMenu();
    static void ExitToWorkshop();
    void ExitToMainMenu();
};
