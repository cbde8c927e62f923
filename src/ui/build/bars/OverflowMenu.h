#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace engine {
class Button;
}

// A phone's top bar has no room for all of its buttons. There, this component moves the less used ones into a
// tray below the bar, which another button opens.
class OverflowMenu : public engine::Component {
    FIELDS(OverflowMenu)
    engine::Ref<engine::Button> m_MoreButton;
    engine::Ref<engine::SceneObject> m_Tray;
    // The buttons that move to the tray, in its order.
    std::vector<engine::Ref<engine::SceneObject>> m_OverflowButtons;
    // Those of m_OverflowButtons that stay in the bar if the screen is wide enough.
    std::vector<engine::Ref<engine::SceneObject>> m_WideBarButtons;

    void Created() override;
    void LateUpdate() override;  // after all updates, so that a new bar is drawn in its right form at once
    void Disabled() override;

    void OnMore();

  private:
    // Full: a desktop's bar, without a tray. Wide and Narrow: a phone's.
    enum class Form { Full, Wide, Narrow };
    Form WantedForm() const;
    void ApplyForm(Form form);

    // A button in the tray, and where it was in the bar.
    struct Moved {
        engine::Ref<engine::SceneObject> object, parent;
        size_t siblingIndex = 0;
    };
    std::vector<Moved> m_Moved;
    Form m_Form = Form::Full;
    size_t m_NumWindows = 0;  // number of open windows in the last frame
};
