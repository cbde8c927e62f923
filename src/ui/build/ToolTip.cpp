#include "ui/build/ToolTip.h"

#include "engine/FieldValues.h"
#include "engine/ui/Label.h"
#include "foundation/Prefabs.h"
#include "ui/build/GameUI.h"

FIELDS_OF(ToolTip, m_Text)

ToolTip* ToolTip::Create(std::string_view name) {
    const engine::SceneObject* prefab = Prefabs::Instance().m_ToolTip;
    if (!prefab || !GameUI::m_Instance) return nullptr;
    engine::SceneObject& object = engine::SceneObject::Copy(*prefab, &GameUI::m_Instance->Object());
    object.name = name;
    object.SetActive(false);
    return object.Get<ToolTip>();
}

void ToolTip::Set(const std::string& text) {
    const size_t parenthesis = text.find('(', 1);
    if (m_Text) m_Text->SetText(text.substr(0, parenthesis));
    Object().SetActive(true);
}

void ToolTip::Hide() {
    Object().SetActive(false);
}
