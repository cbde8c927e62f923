/*
 * Connects a panel of toggles and sliders to the physics world, the hydraulic controller and the
 * listeners for contact events. Enabled and Disabled attach and detach the handlers, while Init
 * looks up the world and fills in the controls. The handlers for the solver and the mass use the
 * world that Init stored, so they do nothing before it has run; the merge handlers look up the
 * controller each time.
 */
#include "dev/controls/SimulationOptionsUI.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/NumberFormat.h"
#include "physics/glue/listeners/TemplateForAudioListener.h"
#include "physics/joints/HydraulicController.h"
#include "physics/world/World.h"

namespace Kelo::UI {

using Physics::HydraulicController;

FIELDS_OF(SimulationOptionsUI, visualizeContactEventsToggle, useEarlyMergeToggle, minProgressForEarlyMerge,
          minProgressValueLabel, maxDistanceForEarlyMerge, maxDistanceValueLabel, superRigidSolverToggle,
          usePerLengthMassToggle, opensAtStart)

namespace {

// The factor serves both labels, as it turns a fraction into percent and metres into centimetres:
// 0.125 becomes "12.5".
std::string FormatHundredths(float value) {
    return FormatDecimals(value * 100.0f, 1);
}

std::string FormatHundredthsShort(float value) {
    const std::string text = FormatHundredths(value);
    // Drops only a zero decimal: "25.0" becomes "25", but "12.5" stays.
    return text.ends_with(".0") ? text.substr(0, text.size() - 2) : text;
}

}  // namespace

void SimulationOptionsUI::Started() {
    // Switches the children and not the panel's own object, so this component can stay enabled and
    // connected while they are hidden.
    for (engine::SceneObject* child : Object().Children()) child->SetActive(opensAtStart);
    if (opensAtStart) Init();
}

void SimulationOptionsUI::Enabled() {
    // One generic lambda does for both kinds of control, since toggles pass a bool and sliders a
    // float. The handler is captured by value because it is called long after connect has
    // returned.
    const auto connect = [this](const auto& control, auto handler) {
        control->m_OnChange.Add(this, [this, handler](auto value) { (this->*handler)(value); });
    };
    connect(visualizeContactEventsToggle, &SimulationOptionsUI::OnVisualizeContactEventsChanged);
    connect(useEarlyMergeToggle, &SimulationOptionsUI::OnUseEarlyMergeChanged);
    connect(minProgressForEarlyMerge, &SimulationOptionsUI::OnMinProgressChanged);
    connect(maxDistanceForEarlyMerge, &SimulationOptionsUI::OnMaxDistanceChanged);
    connect(superRigidSolverToggle, &SimulationOptionsUI::OnSuperRigidSolverChanged);
    connect(usePerLengthMassToggle, &SimulationOptionsUI::OnUsePerLengthMassChanged);
}

// The callbacks hold `this`, so they have to go when the component is disabled. It also keeps them
// from being added twice when it is enabled again.
void SimulationOptionsUI::Disabled() {
    for (engine::Toggle* toggle :
         {visualizeContactEventsToggle, useEarlyMergeToggle, superRigidSolverToggle, usePerLengthMassToggle})
        toggle->m_OnChange.RemoveOf(this);
    for (engine::Slider* slider : {minProgressForEarlyMerge, maxDistanceForEarlyMerge})
        slider->m_OnChange.RemoveOf(this);
}

void SimulationOptionsUI::Init() {
    world = KeloPhysics::World::instance();
    // Without a world the controls stay as they are, and isInitialized() stays false.
    if (!world) return;
    visualizeContactEventsToggle->SetOn(false);
    useEarlyMergeToggle->SetOn(true);
    superRigidSolverToggle->SetOn(false);
    usePerLengthMassToggle->SetOn(world->useAlternativeStrengthSettings);
    if (const HydraulicController* controller = HydraulicController::instance()) {
        minProgressForEarlyMerge->SetValue(controller->mergeConfig.progressFractionToStartMerging);
        maxDistanceForEarlyMerge->SetValue(controller->mergeConfig.maxMergeDistance);
    }
    // The labels are set last, so the short form remains even if setting a slider has run a
    // handler, which writes "25.0%" instead of "25%".
    minProgressValueLabel->SetText(FormatHundredthsShort(minProgressForEarlyMerge->Value()) + "%");
    maxDistanceValueLabel->SetText(FormatHundredthsShort(maxDistanceForEarlyMerge->Value()) + "cm");
}

// Changes all listeners of this kind, because each vehicle has one, and the one that makes markers is rarely
// the first in the scene.
void SimulationOptionsUI::OnVisualizeContactEventsChanged(bool isOn) {
    // Reaches just the listeners found at this moment; one that is created later keeps its own
    // setting until the toggle changes again.
    for (auto* listener : engine::Scene::FindAll<KeloPhysics::TemplateForAudioListener>())
        listener->createDebugObjects = isOn;
}

void SimulationOptionsUI::OnUseEarlyMergeChanged(bool isOn) {
    if (auto* controller = HydraulicController::instance())
        controller->mergeConfig.enableJustInTimeMerging = isOn;
}

void SimulationOptionsUI::OnMinProgressChanged(float value) {
    if (auto* controller = HydraulicController::instance())
        controller->mergeConfig.progressFractionToStartMerging = value;
    minProgressValueLabel->SetText(FormatHundredths(value) + "%");
}

void SimulationOptionsUI::OnMaxDistanceChanged(float value) {
    // Sets both distances to the same value, so a change to one of them has to keep the other in
    // step.
    if (auto* controller = HydraulicController::instance())
        controller->mergeConfig.maxMergeDistance = controller->nodeMergeTolerance = value;
    maxDistanceValueLabel->SetText(FormatHundredths(value) + "cm");
}

void SimulationOptionsUI::OnSuperRigidSolverChanged(bool isOn) {
    if (world) world->settings.numIterations = isOn ? 16 : 4;
}

void SimulationOptionsUI::OnUsePerLengthMassChanged(bool isOn) {
    if (world) world->useAlternativeStrengthSettings = isOn;
}

}  // namespace Kelo::UI
