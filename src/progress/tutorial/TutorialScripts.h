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

// One stage of a tutorial: what the player may do, and what ends it. Panel_CampaignTutorial has a text and an
// overlay for each stage number.
struct TutorialStage {
    enum class Tool { None, Select, Move, Slider, Split };
    struct Beam {
        engine::Vector2 start, end;
    };

    // What the player may use; all else is blocked. The buttons' names are those of TutorialButtons.h.
    std::string_view button{}, altButton{};
    std::optional<BindingType> key{};
    std::optional<BridgeMaterialType> material{};
    Tool tool = Tool::None;
    bool hidesPip = false;

    // Outlines of the joints and edges to build. The stage ends when the last of them is drawn.
    std::vector<engine::Vector2> ghostJoints{};
    std::vector<Beam> ghostEdges{};

    void (*enter)() = nullptr;
    bool (*objective)() = nullptr;  // called in every frame; the stage ends when it returns true
};

// The stages of the two tutorials. Their positions belong to the layouts TutorialNew and TutorialHydraulics.
namespace TutorialScripts {

inline constexpr engine::Vector2 JointToDelete{3.75f, 6.5f};
inline constexpr engine::Vector2 JointToSplit{10.0f, 7.0f};
inline constexpr engine::Vector2 EdgesToDelete[] = {{6.0f, 8.75f}, {10.0f, 8.75f}};  // by their midpoints

std::span<const TutorialStage> Stages(TutorialType type);

void ShowTryAgainMessage();                              // after a step that missed what the stage asks for
bool IsSamePoint(engine::Vector2 a, engine::Vector2 b);  // rounded to 0.01
bool IsNearGhostJoint(engine::Vector2 position, engine::Vector2 ghostJoint);
bool IsJointToDelete(const BridgeJoint* joint);
const engine::Vector2* FindEdgeToDelete(const BridgeEdge* edge);  // an entry in EdgesToDelete, or null

}  // namespace TutorialScripts
