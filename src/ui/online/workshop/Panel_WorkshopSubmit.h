#pragma once

#include "engine/scene/Component.h"

// Sends a level to the workshop. Empty so far.
class Panel_WorkshopSubmit : public engine::Component {
    FIELDS(Panel_WorkshopSubmit)
    engine::Ref<engine::SceneObject> m_ConfirmBudgetPanel;
};
