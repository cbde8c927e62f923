#pragma once

#include "ui/Window.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
enum class TutorialType;
struct Tip;

// The window from which the player can play one of the two tutorials again. Opened from the campaign menu or
// from a tip, and returns there.
class Panel_ReplayTutorial : public Window {
    FIELDS(Panel_ReplayTutorial)
    engine::Ref<engine::Button> m_BasicButton, m_HydraulicButton, m_CancelButton;
    engine::Ref<engine::Label> m_BasicName, m_HydraulicName;
    engine::Ref<engine::SceneObject> m_DuckingObject;  // darkens the level when opened from a tip

    void Open() { OpenFromTip(nullptr); }
    void OpenFromTip(const Tip* tipToReturnTo);
    void Close();

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    void OnBasics();
    void OnHydraulics();
    void OnCancel();
    void StartTutorial(TutorialType type);
    void LoadTutorial(TutorialType type);
    void GoBack();

    const Tip* m_TipToReturnTo = nullptr;
};
