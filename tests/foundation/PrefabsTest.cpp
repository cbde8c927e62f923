#include "foundation/Prefabs.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/scene/Scene.h"

using engine::SceneObject;

namespace {

// An object for each template that has a field of its own.
void FillWithBareObjects(Prefabs& prefabs) {
    for (const engine::Field& field : Prefabs::StaticType().fields) {
        const std::string name = field.name + 2;
        void* value = field.address(&prefabs);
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
    EXPECT_EQ(prefabs.Vehicles().size(), 24u);
    EXPECT_EQ(prefabs.ZedAxisVehicles().size(), 11u);
    ASSERT_EQ(prefabs.Dictionary().size(), 43u);
    EXPECT_EQ(prefabs.Dictionary()[11]->name, "Rally");
    EXPECT_EQ(prefabs.Dictionary()[12]->name, "PickupTruck");
    EXPECT_EQ(prefabs.Dictionary()[35]->name, "VictoryFlag");
    EXPECT_EQ(prefabs.Find("SupportPillar"), prefabs.m_SupportPillar);
    EXPECT_EQ(prefabs.Find("Joint"), nullptr);
}

TEST(Prefabs, TheShippedRegistryOutlivesScenes) {
    engine::Scene::Clear();
    engine::TakeLog();
    const Prefabs& prefabs = Prefabs::Instance();
    EXPECT_TRUE(engine::TakeLog().empty());
    EXPECT_TRUE(prefabs.m_PhysicsNode);
    EXPECT_EQ(&prefabs.Object().GetScene(), &engine::Scene::Lasting());
    EXPECT_EQ(&Prefabs::Instance(), &prefabs);
}
