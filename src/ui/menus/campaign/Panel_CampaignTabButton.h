/*
 * Declares a campaign tab, which finds its world through an id and answers the menu's questions
 * about that world's levels and lock. The menu decides which tab is current; the tab only draws
 * itself accordingly.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Image;
class Label;
struct Picture;
}  // namespace engine
class PointerEvents;
struct CampaignLevel;
struct CampaignWorld;

// The tab of one world in the campaign menu.
class Panel_CampaignTabButton : public engine::Component {
    FIELDS(Panel_CampaignTabButton)
    using Sprite = std::shared_ptr<const engine::Picture>;

    std::string m_CampaignWorld;  // the world's id
    engine::Ref<engine::Button> m_Button;
    engine::Ref<engine::Image> m_Icon, m_Background;
    engine::Ref<engine::SceneObject> m_SeparatorsSelected, m_SeparatorUnSelected;
    engine::Ref<engine::Image> m_SkyTint;
    // The first two are the icons for an open and a locked world. The third is used by the menu
    // for levels whose own picture can't be loaded.
    Sprite m_Sprite, m_LockedSprite, m_FallbackThumbnail;
    engine::Ref<engine::Label> m_NameText, m_ProgressText;
    engine::Ref<engine::Image> m_ProgressBar;
    engine::Ref<PointerEvents> m_PointerEvents;

    CampaignWorld& World() const;
    // The challenges in challenge mode, otherwise the main levels.
    std::vector<CampaignLevel>& Levels() const;
    int GetNumLevels() const;
    bool IsWorldLocked() const;

    void UpdateIcon();
    void UpdateProgress();
    // These change only the look of the tab. The menu's m_CurrentTab says which one is selected.
    void Select() { SetSelected(true); }
    void UnSelect() { SetSelected(false); }

    void Created() override;

  private:
    void SetSelected(bool isSelected);
};
