#pragma once

#include "engine/math/Vector2.h"
#include "ui/TextRefreshListener.h"
#include "ui/Window.h"
#include "ui/build/stages/StagesDrag.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

// A small window with the level's title and stages, for the editor and for runs. During a run it highlights
// the active stages. Activate its object to open it.
class Panel_LevelInfoLite : public Window, public TextRefreshListener {
    FIELDS(Panel_LevelInfoLite)
    engine::Ref<engine::Label> m_Title;
    engine::Ref<engine::Button> m_Cancel;
    engine::Ref<Panel_Stages> m_Stages;

    void RefreshTexts() override;
    void OnCancel();
    bool PointerIsOverPanel() const;

    void Created() override;
    void Opened() override;
    void Update() override;
    void Closed() override;

  private:
    void MoveBesideMenu();
    void ProcessInput();

    engine::Vector2 m_EdgePosition;
    StagesDrag m_Drag;
};
