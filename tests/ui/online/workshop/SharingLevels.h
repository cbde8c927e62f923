#pragma once

#include <algorithm>

#include "dev/LevelViewer.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "game/WebFeatures.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopSubmit.h"
#include "records/level/SandboxLayoutData.h"
#include "tests/online/service/SubmitRoutes.h"
#include "tests/online/service/WebService.h"
#include "tests/ui/sandbox/InTheEditor.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_TopBar.h"

// For tests of the workshop: Ada is signed in to a service that runs in the test, and stands in the editor.
// The ways into the workshop, which this edition hides, are open.
class SharingLevels : public InTheEditor {
  protected:
    using Lines = std::vector<std::string>;

    WebService service;
    ItemRoutes& items = service.GetRoutes<ItemRoutes>();

    void SetUp() override {
        InTheEditor::SetUp();
        service.GetRoutes<SubmitRoutes>();
        service.SignIn("Ada");
        WebFeatures::Start();
        service.Settle();
        service.TakeLines();
    }

    // Opens a level that ships with the game, with its bridge, as if the player had made it.
    static void Edit(const std::string& level) {
        LevelViewer::Open("", LevelViewer::Find(level), true);
        GoTo(GameState::SANDBOX);
    }
    static engine::Bytes PayloadOf(const std::string& level) {
        return Utils::ZipPayload(LevelViewer::Find(level)->SerializeBinary());
    }
    static void OpenSubmission() {
        SetShown(*Ui().m_TopBar->m_SandboxWorkshopButton, true);
        engine::Driver::RunFrames();
        Click("TopBar/SandboxWorkshopButton");
        Settle();
    }
    static void Write(const std::string& field, const std::string& text) {
        Click(field);
        engine::Driver::PressKey(engine::KeyCode::Delete);
        engine::Driver::Type(text);
    }
    // A level is sent only after its bridge has passed a run.
    // Waits for the end of that run, a minute at most.
    static void WaitForTestRun() {
        for (int frame = 0; frame < 600 && WorkshopSubmit::m_RanSimulation; frame++)
            engine::Driver::RunFrames(1, 0.1);
        EXPECT_EQ(State(), GameState::SANDBOX);
    }

    static void ExpectWarning(const std::string& text) {
        EXPECT_EQ(engine::Driver::TextOf("PopUpWarning/Message"), text);
        engine::Driver::PressKey(engine::KeyCode::Escape);
    }
    static void ExpectStatus(const char* key) {
        EXPECT_EQ(engine::Driver::TextOf("Status/Text"), Localize::Get(key));
        Click("Status/OK");
    }
};
