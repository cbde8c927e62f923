/*
 * Boots the game with a web service inside the test process, puts three levels into it and gives
 * tests short ways to reach and work the workshop's campaign windows. Clicks and keys go through
 * the engine's driver and are followed by a settling of the service, so a check right after a
 * helper sees the answered state. The window accessors start from Ui() on each call and keep no
 * pointers between steps.
 */
#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "game/WebFeatures.h"
#include "online/workshop/Workshop.h"
#include "progress/Profile.h"
#include "tests/game/Game.h"
#include "tests/online/service/CampaignRoutes.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/menus/campaign/FileSlotCampaign.h"
#include "ui/online/campaigns/Panel_WorkshopCampaign.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignCreate.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignItem.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignPickLevel.h"
#include "ui/online/campaigns/Panel_WorkshopMyCampaigns.h"
#include "ui/online/campaigns/WorkshopCampaignSlotGrid.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/popups/Panel_Status.h"
#include "ui/popups/PopUpWarning.h"

// The workshop's windows for campaigns, with a service that runs in the test. Ada is signed in, and has
// published the levels "i1" to "i3".
class CampaignWindows : public Game {
  protected:
    using Texts = std::vector<std::string>;

    void SetUp() override {
        Boot();
        Profile::m_PlayedTutorial = true;
        WebFeatures::Start();
        // Has to come before the loop below, because Publish dereferences ada.
        ada = &service.SignIn("Ada");
        // The titles are neither in alphabetical order nor in its reverse, so a list sorted by
        // title differs from one sorted by time. One title has a colon and spaces in it.
        for (const char* title : {"Creek", "Arch: Twin Towers", "Bay"}) Publish(title);
    }

    ItemRoutes::Item& Publish(const std::string& title) {
        return levels.Add(*ada, title,
                          Utils::ZipPayload(*engine::ReadFile(engine::ContentPath("Levels/1-01.layout"))));
    }

    static Panel_Workshop& Window() { return *Ui().m_Workshop; }
    static WorkshopCampaignSlotGrid& Grid() {
        return *Window().m_WorkshopCampaignPanel->m_WorkshopCampaignSlotGrid;
    }
    static Panel_WorkshopCampaignItem& View() { return *Window().m_WorkshopCampaignItemPanel; }
    static Panel_WorkshopMyCampaigns& Mine() { return *Window().m_WorkshopMyCampaignsPanel; }
    static Panel_WorkshopCampaignCreate& Editor() { return *Mine().m_WorkshopCampaignCreatePanel; }

    void Click(const std::string& path) {
        EXPECT_EQ(engine::Driver::Click(path), "");
        service.Settle();
    }
    void OpenTab(const std::string& name) {
        if (!IsShown(Window())) {
            Window().Open();
            engine::Driver::RunFrames(4, 0.1);
        }
        Click("Workshop/" + name + "TabButton");
    }
    // All rows and tiles have the same name, so the one to click gets another name for a moment.
    void ClickOn(const engine::Component& row, const std::string& part = "") {
        // The click may destroy the row, for instance when it rebuilds the list. The Ref turns
        // empty then, and the name is given back only to an object that still exists. A part
        // starts with a slash: "/Button" makes the path "Meant/Button".
        const engine::Ref<engine::SceneObject> object = &row.Object();
        const std::string name = object->name;
        object->name = "Meant";
        EXPECT_EQ(engine::Driver::Click("Meant" + part), "");
        if (object) object->name = name;
        service.Settle();
    }
    void Write(const std::string& field, const std::string& text) {
        Click(field);
        engine::Driver::Type(text);
    }
    void PressKey(engine::KeyCode key) {
        engine::Driver::PressKey(key);
        service.Settle();
    }

    template <class Rows>
    static Texts NamesOf(const Rows& rows) {
        Texts names;
        for (const auto& row : rows) names.push_back(row->m_DisplayName->Text());
        return names;
    }
    static Texts Tiles() {
        Texts titles;
        for (const auto& tile : Grid().m_Slots) titles.push_back(tile->m_NameText->Text());
        return titles;
    }

    // Expects this text in the status window, and closes the window.
    void ExpectStatus(const char* key) {
        EXPECT_EQ(Ui().m_Status->m_Text->Text(), Localize::Get(key));
        Click("Status/OK");
    }
    // Takes the finished text, while ExpectStatus takes a key to look up.
    void ExpectWarning(const std::string& text) {
        EXPECT_TRUE(Shows(text)) << text;
        PressKey(engine::KeyCode::Escape);
        EXPECT_FALSE(PopUpWarning::IsActive());
    }

    // Has to stay above the two references, which are initialised from it in the order of
    // declaration.
    WebService service;
    ItemRoutes& levels = service.GetRoutes<ItemRoutes>();
    CampaignRoutes& campaigns = service.GetRoutes<CampaignRoutes>();
    const WebService::Account* ada = nullptr;
};
