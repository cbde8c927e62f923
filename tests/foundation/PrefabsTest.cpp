/*
 * Checks that the registry of templates finds them by name, that its vehicle lists cover the
 * vehicles in the content folder, and that the shipped registry belongs to the persistent scene.
 * The first test fills a registry of its own with empty objects through the list of fields, and
 * the others use what Prefabs::Instance() returns.
 */
#include "foundation/Prefabs.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"

using engine::SceneObject;

namespace {

// Gives each template of the registry an empty object, named after the template's field.
void FillWithBareObjects(Prefabs& prefabs) {
    for (const engine::Field& field : Prefabs::StaticType().fields) {
        // Skips the first two characters, so that m_PhysicsNode becomes PhysicsNode.
        const std::string name = field.name + 2;
        void* value = field.address(&prefabs);
        // The address has no type, so the cast must match the field. These two hold lists and get
        // two objects each, such as Rocks1 and Rocks2. Another list field would have to be named
        // here too.
        if (name == "FlyingObjects" || name == "Rocks")
            *static_cast<Prefabs::Templates*>(value) = {&SceneObject::Make(name + "1"),
                                                        &SceneObject::Make(name + "2")};
        else
            *static_cast<Prefabs::Template*>(value) = &SceneObject::Make(name);
    }
}

}  // namespace

TEST(Prefabs, DictionaryHoldsWhatLevelsCanName) {
    const Prefabs& prefabs = SceneObject::Make("Prefabs").Add<Prefabs>(FillWithBareObjects);
    EXPECT_EQ(&Prefabs::Instance(), &prefabs);
    for (const char* name : {"Vespa", "Submarine", "VictoryFlag", "CheckpointStar", "FlyingObjects2",
                             "Rocks1", "Pillar", "SupportPillar"})
        EXPECT_TRUE(prefabs.Find(name)) << name;
    // A name that the dictionary lacks gives null.
    EXPECT_EQ(prefabs.Find("Joint"), nullptr);
}

TEST(Prefabs, TheEditorOffersEveryVehicleOfTheContent) {
    const Prefabs& prefabs = Prefabs::Instance();
    // Each name has a space on both sides, so a search for " Truck " does not match inside
    // PickupTruck.
    std::string offered = " ";
    for (const auto& vehicles : {prefabs.Vehicles(), prefabs.ZedAxisVehicles()})
        for (const auto& vehicle : vehicles) offered += vehicle->name + " ";
    EXPECT_NE(offered.find(" Rally PickupTruck "), std::string::npos) << offered;
    const std::string folder = engine::ContentPath("vehicles");
    for (const std::string& vehicle : engine::ListFolders(folder)) {
        const auto model = engine::ReadTextFile(folder + "/" + vehicle + "/model.json");
        if (!model) continue;  // a folder with parts that several vehicles share
        std::string error;
        // The name inside the model file counts, not the name of the folder.
        const std::string name = engine::Json::Parse(*model, error)["name"].AsText();
        EXPECT_NE(offered.find(" " + name + " "), std::string::npos)
            << name << " is missing in Prefabs::Created";
    }
}

TEST(Prefabs, TheShippedRegistryOutlivesScenes) {
    engine::Scene::Clear();
    // Emptied after the scene is cleared, so that the next check sees only what Instance() logs.
    engine::TakeLog();
    const Prefabs& prefabs = Prefabs::Instance();
    EXPECT_TRUE(engine::TakeLog().empty());
    EXPECT_TRUE(prefabs.m_PhysicsNode);
    EXPECT_EQ(&prefabs.Object().GetScene(), &engine::Scene::Persistent());
    // A second call has to return the same registry and not make another.
    EXPECT_EQ(&Prefabs::Instance(), &prefabs);
}
