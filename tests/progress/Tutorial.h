#pragma once

#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "foundation/Localize.h"
#include "input/Bindings.h"
#include "progress/CampaignTutorial.h"
#include "progress/tutorial/TutorialHints.h"
#include "sim/GameStateSim.h"
#include "tests/game/Game.h"
#include "ui/popups/PopUpMessage.h"
#include "view/CameraInterpolate.h"

// Plays the tutorials like a player who does what each stage asks, using only the pointer.
struct Tutorial : Game {
    std::function<void()> beforeEachStep = [] {};
    bool drawsBackwards = false;  // draws an edge from its far end if a joint exists there already

    Vector2 missesBy;  // distance from the wanted place at which the player releases an edge

    static int Stage() { return CampaignTutorial::m_CurrentStage; }
    static bool IsBasic() { return CampaignTutorial::GetTutorialType() == TutorialType::Basic; }
    static void Click(const std::string& path) { EXPECT_EQ(engine::Driver::Click(path), "") << path; }
    static void PressKey(BindingType action) {
        engine::Driver::PressKey(Bindings::GetBinding(action)->m_KeyCode);
    }
    static void Settle() {
        engine::Driver::RunFrames(4, 0.1);
        RunUntil([] { return !CameraInterpolate::IsActive(); });
        engine::Driver::RunFrames(2);
    }
    static void Start(TutorialType type) {
        OpenLevel("1-01");
        CampaignTutorial::Load(type);
        Settle();
    }

    // Draws all edges that the stage shows as ghosts.
    void DrawGhosts() {
        for (const auto& ghost : CampaignTutorial::Hints()->m_Edges)
            EXPECT_TRUE(ghost.line->Object().IsActiveInTree())
                << "the edges to draw are hidden in stage " << Stage();
        for (const int stage = Stage(); Stage() == stage;) {
            const auto& ghosts = CampaignTutorial::Hints()->m_Edges;
            const size_t count = ghosts.size();
            Vector2 from = ghosts.at(0).start, to = ghosts.at(0).end;
            for (const auto& ghost : ghosts)
                if (drawsBackwards && BridgeJoints::GetJointAtPoint(ghost.end))
                    from = ghost.end, to = ghost.start;
            Drag(from, to + missesBy);
            ASSERT_TRUE(Stage() != stage || ghosts.size() == count - 1);
        }
    }
    // Starts the run, and waits until the stage or the tutorial ends.
    static void RunToEndOfStage() {
        const int stage = Stage();
        if (State() == GameState::BUILD) Click("TopBar/SimButton");
        for (int i = 0; i < 400 && Stage() == stage && !PopUpMessage::IsActive(); i++)
            engine::Driver::RunFrames(1, 0.1);
    }
    // What the player does in each stage of the basic tutorial. Points are where the tutorial's hints are.
    void DoBasicStep() {
        switch (Stage()) {
            case 0:
                return Click("Materials/RoadButton");
            case 2:
                return Click("Materials/WoodButton");
            case 4:
            case 7:
            case 17:
                return RunToEndOfStage();
            case 5:
            case 8:
                return Click("LevelFailed/RetryButton");
            case 11:
                return Click("BottomBar/SelectButton");
            case 12:
                return Drag({3.15f, 6.85f}, {4.35f, 6.15f});
            case 13:
                return Click("Selection/Delete");
            case 14:
                return Click("BottomBar/MoveButton");
            case 15:
                return Drag({2.75f, 6.0f}, Vector2(3.25f, 6.25f) - missesBy);
            default:
                return DrawGhosts();
        }
    }
    void DoHydraulicsStep() {
        const TutorialHints& hints = *CampaignTutorial::Hints();
        switch (Stage()) {
            case 0:
            case 6:
                return ClickAt({10.0f, 11.0f});
            case 1:
                return DrawGhosts();
            case 2:
                return PullSliderOut(*hints.m_MoveHydroSliderTween);
            case 3:
                ClickAt({10.0f, 7.0f});
                return ClickAt({10.0f, 7.0f});
            case 4:
                for (const TutorialHint* box :
                     {hints.m_SelectionLeftHydro.Get(), hints.m_SelectionRightHydro.Get()})
                    if (box->IsActiveAndEnabled()) Drag(box->m_StartPos, box->m_MoveToPos);
                Settle();
                return Click("Selection/Delete");
            default:
                return RunToEndOfStage();
        }
    }
    // The last 4% are missing, because the stage accepts that too.
    static void PullSliderOut(const TutorialHint& arrow) {
        const Vector2 position = SliderPosition();
        Drag(position, position + (arrow.m_MoveToPos - arrow.m_StartPos) * 0.96f);
    }
    static Vector2 SliderPosition() {
        for (const Piston* piston : Pistons::m_Pistons)
            if (CampaignTutorial::ForceShowPistonSlider(piston->m_Slider))
                return piston->m_Slider->GetTransform().Position().XY();
        return {};
    }

    // Plays until this stage or the closing message. Returns the stages in which the player had to do
    // something.
    std::vector<int> PlayTo(int last = 99) {
        std::vector<int> asked;
        while (Stage() < last && !PopUpMessage::IsActive() && asked.size() < 30 && !HasFailure()) {
            beforeEachStep();
            Settle();
            if (PopUpMessage::IsActive()) break;
            asked.push_back(Stage());
            IsBasic() ? DoBasicStep() : DoHydraulicsStep();
            Settle();
        }
        return asked;
    }
    static void ExpectPassed() {
        EXPECT_TRUE(GameStateSim::m_LevelPassed) << "in stage " << Stage();
        EXPECT_EQ(GameStateSim::m_NumBridgeBreaks, 0) << "in stage " << Stage();
        EXPECT_EQ(engine::Driver::TextOf("PopUpMessage/Message"),
                  Localize::Get("POPUP_TUTORIAL_COMPLETE_MOBILE"));
    }
};
