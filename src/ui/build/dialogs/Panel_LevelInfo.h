#pragma once

#include "engine/ui/Animator.h"
#include "ui/TextRefreshListener.h"
#include "ui/Window.h"
#include "ui/build/stages/StagesDrag.h"

namespace engine {
class Button;
class Image;
class Label;
class ScrollView;
}  // namespace engine

// The window that introduces a level before the player builds: description, budget, materials and stages.
// When it closes, it offers the tutorials to players who haven't seen them yet.
class Panel_LevelInfo : public Window, public engine::AnimatorListener, public TextRefreshListener {
    FIELDS(Panel_LevelInfo)
    engine::Ref<engine::Image> m_WorldIcon;
    engine::Ref<engine::Label> m_Title, m_TitleSystemFont;
    engine::Ref<engine::Label> m_Budget;
    engine::Ref<engine::ScrollView> m_DescriptionFrame;
    engine::Ref<engine::Label> m_Description, m_DescriptionSystemFont;
    float m_MaxDescriptionHeight = 100.0f;  // four lines; a longer description can be scrolled
    engine::Ref<engine::SceneObject> m_RoadIcon, m_WoodIcon, m_SteelIcon, m_HydraulicIcon, m_RopeIcon,
        m_CableIcon, m_SpringIcon;
    engine::Ref<Panel_Stages> m_Stages;
    engine::Ref<engine::Label> m_Legend;  // explains the signs on the stages and in the level
    engine::Ref<engine::Button> m_Cancel;
    // Replaces m_Cancel while the autosaved bridge is being loaded.
    engine::Ref<engine::SceneObject> m_LoadingBridgeIndicator;
    engine::Ref<engine::SceneObject> m_ChallengeModeWaterMark;
    engine::Ref<engine::Animator> m_Animator;

    void Open();
    void Close();
    void CloseOnStateChange() override;
    bool WillOfferTutorial() const;  // whether closing the window now would offer a tutorial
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
