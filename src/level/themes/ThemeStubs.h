#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

struct ThemeStub;

// All themes of the game, in the order in which the editor lists them.
class ThemeStubs : public engine::Component {
    FIELDS(ThemeStubs)
    using Stub = std::shared_ptr<const ThemeStub>;

    static inline engine::Ref<ThemeStubs> m_Instance;
    static inline std::vector<Stub> m_ThemeStubsDict;  // m_ThemeStubs without duplicate names
    std::vector<Stub> m_ThemeStubs;

    void Created() override;

    static Stub GetStub(std::string_view name);  // logs a warning and returns null for an unknown name
    static Stub GetRandomStub();                 // null if there are no themes

  private:
    void BuildDictionary() const;
};
