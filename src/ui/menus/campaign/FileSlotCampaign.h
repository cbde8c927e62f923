#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
class PointerEvents;

// A row of a list that only shows a name. The campaign menu itself uses FileSlot, because its rows also show
// marks.
class FileSlotCampaign : public engine::Component {
    FIELDS(FileSlotCampaign)
    using OnClickedDelegate = std::function<void(FileSlotCampaign&)>;
    using OnHoverChangeDelegate = std::function<void(FileSlotCampaign&, bool isHovering)>;

    engine::Ref<engine::Label> m_DisplayName, m_DisplayNameSystemFont;
    engine::Ref<engine::Button> m_FileSlotButton;
    engine::Ref<engine::SceneObject> m_SelectedHighlight;
    engine::Ref<PointerEvents> m_PointerEvents;
    std::string m_FileName;
    int64_t m_LastWriteTimeTicks = 0;  // not used by any list

    // These ignore an empty callback.
    void SetOnClickedCallback(OnClickedDelegate callback);
    void SetOnHoverChangeCallback(OnHoverChangeDelegate callback);
    void EnableHighlightOnHover();

    void Created() override;
    void Enabled() override;
    void Disabled() override;

  private:
    OnHoverChangeDelegate m_OnHoverChangeCallback;
    OnClickedDelegate m_OnClickedCallback;
};
