#include <algorithm>

#include "engine/platform/Input.h"
#include "foundation/utils/Utils.h"
#include "input/Bindings.h"

// The part of Bindings that puts the player's keys into texts.

namespace {

// A placeholder that texts can contain.
struct Tag {
    const char* name;
    BindingType type;
    const char* button;  // symbol or picture on the action's button
};
constexpr Tag BindingTags[] = {
    {"$information", BindingType::LEVEL_INFO, "information-variant"},
    {"$stress", BindingType::STRESS_VIS, "pulse"},
    {"$delete", BindingType::DELETE_SELECTION, "delete"},
    {"$undo", BindingType::UNDO, "undo-variant"},
    {"$redo", BindingType::REDO, "redo-variant"},
    {"$grid", BindingType::GRID, "grid"},
    {"$triangles", BindingType::AUTO_TRIANGULATE, "icons/triangulate"},
    {"$copy", BindingType::COPY_SELECTION, "content-copy"},
    {"$cut", BindingType::CUT_SELECTION, "content-cut"},
    {"$flip_horizontal", BindingType::FLIP_HORIZONTAL, "icons/flip_horizontal"},
    {"$flip_vertical", BindingType::FLIP_VERTICAL, "icons/flip_vertical"},
    {"$rotate_left", BindingType::ROTATE_CLIPBOARD_LEFT, "rotate-left"},
    {"$rotate_right", BindingType::ROTATE_CLIPBOARD_RIGHT, "rotate-right"},
    {"$select_road", BindingType::SELECT_ROAD, "materials/road"},
    {"$select_wood", BindingType::SELECT_WOOD, "materials/wood"},
    {"$select_steel", BindingType::SELECT_STEEL, "materials/steel"},
    {"$select_hydraulics", BindingType::SELECT_HYDRAULICS, "materials/hydraulics"},
    {"$select_rope", BindingType::SELECT_ROPE, "materials/rope"},
    {"$select_cable", BindingType::SELECT_CABLE, "materials/cable"},
    {"$select_springs", BindingType::SELECT_SPRING, "materials/spring"},
    {"$sim_slower", BindingType::DECREASE_SIM_SPEED, "rewind"},
    {"$sim_faster", BindingType::INCREASE_SIM_SPEED, "fast-forward"},
    {"$sim_pause", BindingType::PAUSE_SIM, "pause"},
    {"$tips", BindingType::NONE, "lightbulb-outline"},
};

// The player's key for the action, in quotes. Empty if it has none.
std::string KeyFor(BindingType type) {
    // NONE stands for the tips. Their key is fixed, and works only while no action uses it.
    if (type == BindingType::NONE)
        return Bindings::IsUsed(Bindings::TIPS_KEY)
                   ? ""
                   : "'" + Binding::FormatKeyCodeForDisplay(Bindings::TIPS_KEY) + "'";
    const Binding* binding = Bindings::GetBinding(type);
    return binding && !binding->GetTooltipBindingString().empty() ? binding->GetTipsBindingString() : "";
}

std::string Symbol(const std::string& name) {
    return "<sprite name=\"" + name + "\">";
}

// The action's button, and before it the one that opens its menu.
std::string ButtonFor(BindingType type, const char* button) {
    const bool isInOverflowMenu =
        std::ranges::find(Bindings::m_InOverflowMenu, type) != Bindings::m_InOverflowMenu.end();
    return (isInOverflowMenu ? Symbol("dots-horizontal") + Symbol("chevron-right") : "") + Symbol(button);
}

}  // namespace

std::string Bindings::ReplaceTags(std::string text) {
    for (const auto& [tag, type, button] : BindingTags) {
        if (text.find(tag) == std::string::npos) continue;
        const std::string key = engine::Input::IsFinger() ? "" : KeyFor(type);
        text = Utils::ReplaceAll(std::move(text), tag, key.empty() ? ButtonFor(type, button) : key);
    }
    return text;
}
