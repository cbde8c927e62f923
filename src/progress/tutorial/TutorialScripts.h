#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/math/Vector2.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;
enum class BindingType : int;
enum class TutorialType;

// One step of a tutorial. Its text and its overlay go by its number (Panel_CampaignTutorial).
struct TutorialStage {
    enum class Tool { None, Select, Move, Slider, Split };
    struct Beam {
        engine::Vector2 start, end;
    };

    // All that the player may use. Of the bars' buttons two at most (TutorialButtons.h).
    std::string_view button{}, altButton{};
    std::optional<BindingType> key{};
    std::optional<BridgeMaterialType> material{};
    Tool tool = Tool::None;
    bool hidesMagnifier = false;

    // What is to be built. Drawing the last of it ends the stage.
    std::vector<engine::Vector2> ghostJoints{};
    std::vector<Beam> ghostEdges{};

    void (*enter)() = nullptr;
    bool (*objective)() = nullptr;  // asked in every frame; true ends the stage
};

// The places in these belong to the two layouts, TutorialNew and TutorialHydraulics.
namespace TutorialScripts {

inline constexpr engine::Vector2 JointToDelete{3.75f, 6.5f};
inline constexpr engine::Vector2 JointToSplit{10.0f, 7.0f};
inline constexpr engine::Vector2 EdgesToDelete[] = {{6.0f, 8.75f}, {10.0f, 8.75f}};  // their middles

std::span<const TutorialStage> Stages(TutorialType type);

bool IsSamePlace(engine::Vector2 a, engine::Vector2 b);  // in whole hundredths
bool IsJointToDelete(const BridgeJoint* joint);
const engine::Vector2* AsEdgeToDelete(const BridgeEdge* edge);  // its entry above, or none

}  // namespace TutorialScripts
