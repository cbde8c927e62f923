/*
 * Stores shader values as short lists of pairs, searched from the front by a number that stands
 * for the name. Set and SetVector keep at most one entry per number.
 */
#include "engine/render/Material.h"

#include <string>

#include "engine/content/FieldValues.h"
#include "engine/render/Texture.h"

namespace engine {

FIELDS_OF(Material, m_Color, m_EmissionColor, m_Texture, m_TextureScale, m_RenderQueue, m_IsLit, m_IsWater)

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

void MaterialValues::SetVector(std::string_view name, Vector3 value) {
    const int id = IdOf(name);
    std::erase_if(m_Vectors, [id](const auto& entry) { return entry.first == id; });
    m_Vectors.emplace_back(id, value);
}

// The pointer is valid only until the next SetVector, which moves the entries.
const Vector3* MaterialValues::FindVector(int id) const {
    for (const auto& [known, value] : m_Vectors)
        if (known == id) return &value;
    return nullptr;
}

float MaterialValues::Get(int id, float otherwise) const {
    for (const auto& [known, value] : m_Values)
        if (known == id) return value;
    return otherwise;
}

}  // namespace engine
