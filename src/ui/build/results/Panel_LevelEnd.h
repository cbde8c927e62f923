#pragma once

#include <cstdint>

#include "engine/ui/Animator.h"
#include "ui/TextRefreshListener.h"
#include "ui/Window.h"

namespace engine {
class Button;
class Element;
class Label;
class Layout;
}  // namespace engine
class Panel_Replay;
class ToolTipText;

// Base of the two dialogs at the end of a run (Panel_LevelComplete and Panel_LevelFailed): the level's title,
// the replay, and the way back to where the player came from.
class Panel_LevelEnd : public Window, public engine::AnimatorListener, public TextRefreshListener {
    FIELDS(Panel_LevelEnd)
    engine::Ref<Panel_Replay> m_ReplayPanel;
    engine::Ref<engine::Label> m_LevelNameText, m_LevelNameTextSystemFont;
    engine::Ref<ToolTipText> m_ExitToolTipText;
    engine::Ref<engine::Button> m_CancelButton, m_RetryButton, m_ExitButton, m_ShareButton;
    engine::Ref<engine::Animator> m_Animator;
    engine::Ref<engine::Layout> m_Texts;
    // Keys pressed in this frame are ignored: the player hadn't seen the dialog yet.
    int64_t m_FrameOpened = -1;
    // Stays true while the dialog fades out, until the game has left the run.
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
    float m_Height = 0.0f;  // height of the dialog with a short text

    bool FadeIn();  // returns whether there is a replay to show
    void FadeOut();
    void FitHeightToTexts(engine::Element& dialog) const;
    void MoveToFreeCorner(const engine::Element& dialog);
    static void LeaveRun();
    static bool CameFromWorkshop();
    static bool IsSharing();
    bool ReadsKeys() const;
    static bool RetryKeyWentDown();

  private:
    void SetExitButtonTooltip();
    static void ExitToWorldsMenu();
    static void ExitToWorkshop();
    void ExitToMainMenu();
};
