#pragma once

#include "engine/scene/Scene.h"

namespace Common::Class {

// Base for a component that exists only once in a scene.
template <class TClass>
class SingletonBehaviour : public engine::Component {
  public:
    SingletonBehaviour() { s_Count++; }
    ~SingletonBehaviour() override { s_Count--; }

    // Returns the first active component of this type, or null.
    static TClass* instance() {
        static engine::Ref<TClass> found;
        if (!found && s_Count > 0) found = engine::Scene::Find<TClass>();
        return found;
    }

  private:
    static inline int s_Count = 0;  // with those that aren't active; searching the scene takes long
};

}  // namespace Common::Class
