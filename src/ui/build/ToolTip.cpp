#include "ui/build/ToolTip.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Utf8.h"
#include "engine/ui/Label.h"
#include "foundation/Prefabs.h"
#include "ui/build/GameUI.h"

FIELDS_OF(ToolTip, m_Text)

namespace {

// Without the first parenthesis, what follows it and the character before it, which is a space as a rule.
std::string WithoutParenthesis(const std::string& text) {
    size_t end = text.find('(');
    if (end == std::string::npos) end = text.find("\uFF08");  // the wide one of eastern languages
    if (end == 0 || end == std::string::npos) return text;
    do end--;
    while (end > 0 && !engine::BeginsCharacter(text[end]));
    return text.substr(0, end);
}

}  // namespace

ToolTip* ToolTip::Create(std::string_view name) {
    const engine::SceneObject* prefab = Prefabs::Instance().m_ToolTip;
    if (!prefab || !GameUI::m_Instance) return nullptr;
    engine::SceneObject& object = engine::SceneObject::Copy(*prefab, &GameUI::m_Instance->Object());
    object.name = name;
    object.SetActive(false);
    return object.Get<ToolTip>();
}

void ToolTip::Set(const std::string& text) {
    if (m_Text) m_Text->SetText(WithoutParenthesis(text));
    Object().SetActive(true);
}

void ToolTip::Hide() {
    Object().SetActive(false);
}
