/*
 * Turns building actions and breaking pieces into sound ids and plays them. Ids are put together
 * from a prefix, the material's name and, for building, an action, as in "ui_build_wood_place".
 * Building sounds go through InterfaceAudio without a position, breaking sounds through SimAudio
 * at the place of the break.
 */
#include "view/audio/BridgeAudio.h"

#include <string>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "view/audio/InterfaceAudio.h"
#include "view/audio/SimAudio.h"

namespace {

// These names are parts of sound ids, so changing one changes which sounds are looked up. A null
// result means that the material has no sound; callers must check for it before joining strings.
const char* SoundNameOf(BridgeMaterialType material) {
    switch (material) {
        case BridgeMaterialType::ROAD:
            return "road";
        case BridgeMaterialType::REINFORCED_ROAD:
            return "road_reinforced";
        case BridgeMaterialType::WOOD:
            return "wood";
        case BridgeMaterialType::STEEL:
            return "steel";
        case BridgeMaterialType::HYDRAULICS:
            return "hydraulic";
        case BridgeMaterialType::ROPE:
            return "rope";
        case BridgeMaterialType::CABLE:
            return "cable";
        case BridgeMaterialType::SPRING:
            return "spring";
        default:
            return nullptr;
    }
}

void WarnAboutMissingSound(BridgeMaterialType material) {
    engine::LogWarning("No audio for when placing material " + engine::NameOf(material));
}

void PlaySoundOf(BridgeMaterialType material, const char* action) {
    if (const char* name = SoundNameOf(material))
        InterfaceAudio::Play(std::string("ui_build_") + name + action);
    else
        WarnAboutMissingSound(material);
}

}  // namespace

void BridgeAudio::PlayCreateEdge(BridgeMaterialType material) {
    PlaySoundOf(material, "_place");
}

void BridgeAudio::PlayMaterialSelect(BridgeMaterialType material) {
    PlaySoundOf(material, "_select");
}

void BridgeAudio::PlayBreakEdge(BridgeMaterialType material, engine::Vector3 position) {
    const bool isReinforced = material == BridgeMaterialType::REINFORCED_ROAD;
    // Reinforced road shares the breaking sound of plain road, "sfx_bridgeFail_road", although it
    // has its own sounds for placing and selecting.
    if (const char* name = SoundNameOf(isReinforced ? BridgeMaterialType::ROAD : material))
        SimAudio::Play(std::string("sfx_bridgeFail_") + name, position, true);
    else
        WarnAboutMissingSound(material);
}

void BridgeAudio::PlayFailPlacement() {
    // If either the money or the chosen material has run out, the sound is "ui_overBudget";
    // "ui_build_notHere" remains for placements that fail for another reason.
    const bool isPossible =
        Budget::CanAffordToBuild() && Budget::HasMaterialLeft(Bridge::m_BuildMaterialType);
    InterfaceAudio::Play(isPossible ? "ui_build_notHere" : "ui_overBudget");
}
