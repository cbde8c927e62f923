#include "engine/render/Material.h"

#include <string>

#include "engine/content/FieldValues.h"
#include "engine/render/Texture.h"

namespace engine {

FIELDS_OF(Material, m_Color, m_EmissionColor, m_Texture, m_TextureScale, m_RenderQueue, m_IsLit)

int MaterialValues::IdOf(std::string_view name) {
    static std::vector<std::string> names;
    for (size_t i = 0; i < names.size(); i++)
        if (names[i] == name) return static_cast<int>(i);
    names.emplace_back(name);
    return static_cast<int>(names.size()) - 1;
}

void MaterialValues::Set(int id, float value) {
    for (auto& [known, current] : m_Values) {
        if (known != id) continue;
        current = value;
        return;
    }
    m_Values.emplace_back(id, value);
}

float MaterialValues::Get(int id, float otherwise) const {
    for (const auto& [known, value] : m_Values)
        if (known == id) return value;
    return otherwise;
}

}  // namespace engine
