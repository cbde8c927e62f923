#pragma once

#include <optional>

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

// How many pieces of a material are left.
class MaterialLimit : public engine::Component {
    FIELDS(MaterialLimit)
    engine::Ref<engine::Label> m_Text;

    void Set(int limit);

  private:
    std::optional<int> m_LastSetLimit;
};
