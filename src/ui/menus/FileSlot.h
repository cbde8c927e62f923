#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/scene/Component.h"
#include "progress/CampaignLevelStatus.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
class PointerEvents;

// One row in a list of files (Panel_FileLoader).
class FileSlot : public engine::Component {
    FIELDS(FileSlot)
    using OnClickedDelegate = std::function<void(FileSlot&)>;
    using OnHoverChangeDelegate = std::function<void(FileSlot&, bool isHovering)>;

    engine::Ref<engine::Label> m_DisplayName;
    engine::Ref<engine::Label> m_DisplayNameSystemFont;
    engine::Ref<engine::Label> m_Budget;
    engine::Ref<engine::SceneObject> m_PassIcon;
    engine::Ref<engine::SceneObject> m_UnderBudgetIcon;
    engine::Ref<engine::SceneObject> m_UnderBudgetNoBreaksIcon;
    engine::Ref<engine::Button> m_FileSlotButton;
    engine::Ref<engine::Button> m_InfoButton;
    engine::Ref<engine::Button> m_RenameButton;
    engine::Ref<engine::Button> m_DeleteButton;
    engine::Ref<engine::SceneObject> m_SelectedHighlight;
    engine::Ref<engine::SceneObject> m_HoverHighlight;
    engine::Ref<PointerEvents> m_PointerEvents;
    engine::Ref<PointerEvents> m_InfoPointerEvents;

    std::string m_FileName;            // the file; the player sees m_DisplayName
    int64_t m_LastWriteTimeTicks = 0;  // lists are sorted by this
    OnHoverChangeDelegate m_OnHoverChangeCallback;
    OnClickedDelegate m_OnClickedCallback;
    OnClickedDelegate m_OnRenameCallback;
    OnClickedDelegate m_OnDeleteCallback;

    void Init();  // hides what a new row doesn't show yet; only the first call has an effect

    // These ignore an empty callback.
    void SetOnClickedCallback(OnClickedDelegate callback);
    void SetOnHoverChangeCallback(OnHoverChangeDelegate callback);
    void SetOnRenameCallback(OnClickedDelegate callback);
    void SetOnDeleteCallback(OnClickedDelegate callback);
    void EnableHighlightOnHover();
    void SetStatusIcon(CampaignLevelStatus status);
    float GetLastInfoClickRealtime() const { return m_LastInfoClickRealtime; }

    void Created() override { Init(); }
    void Enabled() override;
    void Disabled() override;

  private:
    void OnHoverChange(bool isHovering);

    float m_LastInfoClickRealtime = -1e9f;  // on the clock Time::UnscaledNow; long ago if there was no click
    bool m_IsInitialized = false;
};
