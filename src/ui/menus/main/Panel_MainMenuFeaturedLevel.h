#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
class WorkshopItemSlot;

// The tile of the weekly challenge in the main menu. The menu hides it in this edition.
class Panel_MainMenuFeaturedLevel : public engine::Component {
    FIELDS(Panel_MainMenuFeaturedLevel)
    engine::Ref<WorkshopItemSlot> m_WorkshopItemSlot;
    engine::Ref<engine::SceneObject> m_WaitingAnimation, m_NewBanner;
    engine::Ref<engine::Label> m_ErrorText;
    engine::Ref<engine::Button> m_ThumbnailButton;

    void Init(const std::string& itemId);
    void RefreshNewBannerState(const std::string& itemId);

    void Created() override;
    void Update() override;
    void LateUpdate() override;

  private:
    void ShowTile(bool isReady);
    void OnView();
};
