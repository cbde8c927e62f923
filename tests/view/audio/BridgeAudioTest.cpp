/*
 * Calls BridgeAudio for selecting, placing and breaking each material and for refused placements,
 * then compares the ids of the sounds that were played. Calls and sounds are matched by their
 * order.
 */
#include "view/audio/BridgeAudio.h"

#include <gtest/gtest.h>

#include "bridge/Budget.h"
#include "engine/core/Log.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundLibrary.h"

TEST(BridgeAudio, EachMaterialHasItsOwnSounds) {
    const struct {
        BridgeMaterialType material;
        std::string built;
        std::string broken;
    } cases[] = {
        {BridgeMaterialType::ROAD, "road", "road"},
        {BridgeMaterialType::REINFORCED_ROAD, "road_reinforced", "road"},
        {BridgeMaterialType::WOOD, "wood", "wood"},
        {BridgeMaterialType::STEEL, "steel", "steel"},
        {BridgeMaterialType::HYDRAULICS, "hydraulic", "hydraulic"},
        {BridgeMaterialType::ROPE, "rope", "rope"},
        {BridgeMaterialType::CABLE, "cable", "cable"},
        {BridgeMaterialType::SPRING, "spring", "spring"},
    };
    // Makes the three calls in the order in which the results are indexed below: select, place,
    // break. Taking the list also empties it for the next material.
    const auto play = [](BridgeMaterialType material) {
        BridgeAudio::PlayMaterialSelect(material);
        BridgeAudio::PlayCreateEdge(material);
        BridgeAudio::PlayBreakEdge(material, {1.0f, 2.0f});
        return engine::Sound::TakePlayed();
    };
    for (const auto& expected : cases) {
        const auto played = play(expected.material);
        ASSERT_EQ(played.size(), 3u);
        EXPECT_EQ(played[0].id, "ui_build_" + expected.built + "_select");
        EXPECT_EQ(played[1].id, "ui_build_" + expected.built + "_place");
        EXPECT_EQ(played[2].id, "sfx_bridgeFail_" + expected.broken);
        EXPECT_EQ(played[2].position->y, 2.0f);
        // A well-formed id isn't enough: the sound library must also contain it.
        for (const auto& sound : played) EXPECT_TRUE(engine::SoundLibrary().Find(sound.id)) << sound.id;
    }
    // Empties the log, so that the three lines counted below come from the three calls for the
    // rope.
    engine::TakeLog();
    // Bungee rope has no sounds, which is logged.
    EXPECT_TRUE(play(BridgeMaterialType::BUNGINE_ROPE).empty());
    EXPECT_EQ(engine::TakeLog().size(), 3u);
}

TEST(BridgeAudio, TellsARefusalForMoneyFromOthers) {
    BridgeAudio::PlayFailPlacement();
    // Only the road budget changes between the two calls, and having none left is enough to turn
    // "notHere" into "overBudget".
    Budget::m_RoadLeft = 0;
    BridgeAudio::PlayFailPlacement();
    const auto played = engine::Sound::TakePlayed();
    EXPECT_EQ(played[0].id, "ui_build_notHere");
    EXPECT_EQ(played[1].id, "ui_overBudget");
}
