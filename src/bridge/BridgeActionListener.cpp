/*
 * Passes ropes that join or leave the physics world on to BridgeRopes, and logs all actions if
 * enableLogging is set.
 */
#include "bridge/BridgeActionListener.h"

#include "bridge/edges/BridgeRopes.h"
#include "engine/content/FieldValues.h"
#include "physics/bodies/Rope.h"
#include "physics/glue/listeners/DefaultActionListener.h"

FIELDS_OF_DERIVED(BridgeActionListener, KeloPhysics::ActionListener, enableLogging)

using Kelo::Physics::Scene::DefaultActionListener;
using KeloPhysics::Rope;

void BridgeActionListener::OnActionAdded(KeloPhysics::Action& action) {
    // The cast gives null for other kinds of action, which are then at most logged.
    if (auto* rope = dynamic_cast<Rope*>(&action)) BridgeRopes::Add(*rope);
    if (enableLogging) DefaultActionListener::LogAdded(action);
}

void BridgeActionListener::OnActionRemoved(KeloPhysics::Action& action) {
    if (auto* rope = dynamic_cast<Rope*>(&action)) BridgeRopes::Remove(*rope);
    if (enableLogging) DefaultActionListener::LogRemoved(action);
}
