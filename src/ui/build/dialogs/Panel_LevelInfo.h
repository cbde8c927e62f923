#pragma once

#include "engine/ui/Animator.h"
#include "ui/Window.h"
#include "ui/WordsTexts.h"
#include "ui/build/stages/StagesDrag.h"

namespace engine {
class Button;
class Image;
class Label;
class ScrollView;
}  // namespace engine

// What a level asks for, before the player builds. When it closes, a new player is offered the tutorials.
class Panel_LevelInfo : public Window, public engine::AnimatorListener, public WordsTexts {
    FIELDS(Panel_LevelInfo)
    engine::Ref<engine::Image> m_WorldIcon;
    engine::Ref<engine::Label> m_Title, m_TitleSystemFont;
    float m_MostTitleWidth = 536.0f;
    engine::Ref<engine::Label> m_Budget;
    engine::Ref<engine::ScrollView> m_DescriptionFrame;
    engine::Ref<engine::Label> m_Description, m_DescriptionSystemFont;
    float m_MostDescriptionHeight = 100.0f;  // four lines; a longer one scrolls
    engine::Ref<engine::SceneObject> m_RoadIcon, m_WoodIcon, m_SteelIcon, m_HydraulicIcon, m_RopeIcon,
        m_CableIcon, m_SpringIcon;
    engine::Ref<Panel_Stages> m_Stages;
    engine::Ref<engine::Button> m_Cancel;
    engine::Ref<engine::SceneObject> m_LoadingBridgeIndicator;  // in the button's place
    engine::Ref<engine::SceneObject> m_ChallengeModeWaterMark;
    engine::Ref<engine::Animator> m_Animator;

    void Open();
    void Close();
    void CloseWithMode() override;
    bool WillOfferTutorial() const;  // once it is closed
    void RefreshTexts() override;
    bool PointerIsOverPanel() const;
    void SetMaterials() { EnableMaterialIcons(); }
    void DisableAllMaterialIcons();

    void Created() override;
    void Opened() override;
    void Update() override;
    void Closed() override;
    void OnAnimationEventTransitionedOut() override;

  private:
    bool IsOpen() const;
    void SetTitle();
    void SetBudget();
    void SetDescription();
    void EnableMaterialIcons();
    void ProcessInput();

    StagesDrag m_Drag;
};
