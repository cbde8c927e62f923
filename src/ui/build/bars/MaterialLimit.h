#pragma once

#include <optional>

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

// The number on a material's button that says how many pieces are left.
class MaterialLimit : public engine::Component {
    FIELDS(MaterialLimit)
    engine::Ref<engine::Label> m_Text;

    void Set(int limit);

  private:
    std::optional<int> m_LastSetLimit;
};
