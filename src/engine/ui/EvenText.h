#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace engine {

// A row of buttons looks like one: where a long word has to shrink, the words beside it shrink with it.
class EvenText : public Component {
    FIELDS(EvenText)
  public:
    std::string m_Labels = "Label";  // the name that these have in common, somewhere below

    void LateUpdate() override;

  private:
    int m_SeenChanges = -1;
};

}  // namespace engine
