/*
 * Drives the window of building tips with simulated keys, clicks and a finger, and checks which
 * tip it opens on, how it pages, where its links lead and how much of a level's own tip it gives
 * away. Most tests watch it through Shown(), which yields the title ID of the open tip or an empty
 * string while the window is closed. The input helpers let time run on after each action, so that
 * checks see the settled window. Tests prepare levels, bindings or lists by writing to their
 * static state before the window opens, because the tip is chosen at that moment.
 */
#include "ui/build/help/Tips.h"

#include <algorithm>
#include <iterator>
#include <set>

#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Texts.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/ScrollView.h"
#include "foundation/Localize.h"
#include "input/Bindings.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/help/Panel_Tip.h"
#include "ui/widgets/TextLinks.h"

using namespace engine;

namespace {

// Panel_Tip, the window with building tips that F1 opens.
class TipsDialog : public Game {
  protected:
    static Panel_Tip& Dialog() { return *GameUI::m_Instance->m_Tip; }
    // Holds the general tips alone, in paging order; the tips of levels are kept in m_LevelTips.
    // It returns a reference because tests compare addresses of its elements with the tip on show.
    static const std::vector<Tip>& All() { return Tips::m_Instance->m_TipList->m_Tips; }
    // Whether the window is active is asked first, so m_Tip is never read while it is closed.
    static std::string Shown() {
        return Dialog().IsActiveAndEnabled() ? std::string(Dialog().m_Tip->m_DisplayNameLocID) : "";
    }
    static std::vector<TextLayout::Link> Links() { return Dialog().m_Description->GetLetters().layout.links; }
    static void PressKey(KeyCode key) {
        Driver::PressKey(key);
        Driver::RunSeconds(0.3);
    }
    // Driver::Click answers with a text, and anything but an empty one fails the test.
    static void Click(const std::string& path) {
        EXPECT_EQ(Driver::Click(path), "");
        Driver::RunSeconds(0.3);
    }
};

}  // namespace

TEST_F(TipsDialog, OpensOnWhatSuitsTheLevel) {
    CampaignLevel& level = *CampaignWorlds::m_AllLevels.front();
    OpenLevel("1-01");
    level.m_MandatoryTip = {"TIP_STEEL"};
    level.m_PreferredTip = {"TIP_WOOD"};
    // Two rounds: F1 opens the window both times, then F1 closes it in the first and the button of
    // the top bar in the second. The mandatory tip wins over the preferred one in both.
    for (const bool byKey : {true, false}) {
        PressKey(KeyCode::F1);
        EXPECT_EQ(Shown(), "TIP_STEEL");
        byKey ? PressKey(KeyCode::F1) : GameUI::m_Instance->m_TopBar->OnTips();
        // OnTips() is called directly, without the wait that PressKey() includes, so time has to
        // run here before the window counts as closed.
        Driver::RunSeconds(0.3);
        EXPECT_EQ(Shown(), "");
    }
    level.m_MandatoryTip = {};
    PressKey(KeyCode::F1);
    EXPECT_EQ(Shown(), "TIP_WOOD");
    PressKey(KeyCode::Return);
    EXPECT_EQ(Shown(), "");

    // A level without a tip of its own gets any general tip, but none that a level keeps for itself. A
    // thousand draws show nearly every one.
    level.m_PreferredTip = {};
    // TIP_STRESS is a general tip, but once another level claims it as mandatory, the draw for
    // this level must leave it out.
    CampaignWorlds::m_AllChallengeLevels.back()->m_MandatoryTip = {"TIP_STRESS"};
    std::set<std::string> drawn;
    for (int i = 0; i < 1000; i++)
        drawn.insert(Tips::GetBestTipWhenOpenedManually(level)->m_DisplayNameLocID);
    EXPECT_TRUE(drawn.contains("TIP_MOVING"));
    EXPECT_TRUE(drawn.contains("TIP_COPYING"));
    EXPECT_FALSE(drawn.contains("TIP_STRESS"));
}

TEST_F(TipsDialog, StaysShutWithoutATip) {
    OpenLevel("FirstBridge");
    // An empty list leaves F1 with nothing to show, and the window must then stay closed rather
    // than open on a missing tip.
    Tips::m_Instance->m_TipList = std::make_shared<TipList>();
    PressKey(KeyCode::F1);
    EXPECT_FALSE(Dialog().IsActiveAndEnabled());
}

TEST_F(TipsDialog, PagesInACircleWhileTheRunWaits) {
    OpenLevelWithBridge("1-01");
    StartRun();
    PressKey(KeyCode::F1);
    EXPECT_EQ(Time::Scale(), 0.0f);
    // Starting at index 0 makes the next step back cross the seam of the circle, where the level's
    // own tip sits between the last general tip and the first.
    Dialog().GoToTipIndex(0);
    PressKey(KeyCode::LeftArrow);
    EXPECT_EQ(Dialog().m_Tip, Tips::GetBestTipWhenOpenedManually(*CampaignWorlds::m_AllLevels.front()))
        << "the level's own tip comes after the last general one";
    PressKey(KeyCode::LeftArrow);
    EXPECT_EQ(Dialog().m_Tip, &All().back());
    // From the last general tip this goes to the level's own, then to indices 0, 1 and 2, and back
    // to 1. Keys and buttons are mixed to show that both move through the same circle.
    PressKey(KeyCode::RightArrow);
    Click("Tip/NextTip");
    PressKey(KeyCode::RightArrow);
    PressKey(KeyCode::RightArrow);
    Click("Tip/PreviousTip");
    EXPECT_EQ(Driver::TextOf("Tip/Title"), "Triangles hold");

    // The question about the tutorial takes the place of the tip, and cancelling it must bring
    // back the same tip, not a newly chosen one.
    Click("Tip/Tutorial");
    EXPECT_EQ(Shown(), "");
    Click("ReplayTutorial/CancelButton");
    EXPECT_EQ(Shown(), "TIP_TRIANGLES");
    PressKey(KeyCode::Escape);
    EXPECT_EQ(Shown(), "");
    // Closing the window only lets time flow again; the run itself must not have ended.
    EXPECT_EQ(State(), GameState::SIM);
    EXPECT_GT(Time::Scale(), 0.0f);
}

TEST_F(TipsDialog, LiesOverThePanelsOfTheEditor) {
    OpenLevel("FirstBridge");
    GoTo(GameState::SANDBOX);
    ClickAt(Vehicles::m_Vehicles.at(0)->ComputeBounds().center.XY());
    Click("SandboxSettingsButton");
    PressKey(KeyCode::F1);
    // The settings button could be clicked a moment ago, so the window itself must be what covers
    // it now.
    EXPECT_FALSE(CanClick("SandboxSettingsButton"));
    Click("Tip/OK");
    EXPECT_EQ(Shown(), "");
}

TEST_F(TipsDialog, LinksLeadToOtherTipsAndToTheWebAlone) {
    OpenLevel("FirstBridge");
    PressKey(KeyCode::F1);
    // Numbers in links count from 1, so this is the third general tip, at index 2.
    TextLinks::Follow("tip_3");
    // Links to tips that don't exist are ignored, and so is any address that isn't on the web.
    for (const char* link : {"tip_0", "tip_99", "tip_-1", "tip_", "tip_1x", "tip_99999999999", "file:///etc"})
        TextLinks::Follow(link);
    EXPECT_EQ(Shown(), "TIP_STRESS");
    // Only the last of the seven links is an address and gets logged. The six bad tip links are
    // dropped without this message, including the one whose number is too large for 32 bits.
    EXPECT_EQ(TakeLogged("Only web addresses"), 1);

    Driver::RunFrames(2);
    const Label& label = *Dialog().m_Description;
    const Label::Letters letters = label.GetLetters();
    // The rectangle of a link is measured in pixels of the letters. Dividing by pixelsPerUnit
    // turns it into units of the label: at 2 pixels per unit, a centre at (100, 40) lies (50, 20)
    // from the corner.
    const Vector2 middle = letters.upperLeft + Links().at(0).rect.Center() * (1.0f / letters.pixelsPerUnit);
    Driver::MoveTo(label.GetElement().LocalToPixels(middle));
    Driver::RunFrames();
    EXPECT_EQ(label.Object().Get<TextLinks>()->HoveredLink(), "tip_9");
    // Press and release fall in separate frames, so that the label sees a full click.
    Driver::Press();
    Driver::RunFrames();
    Driver::Release();
    Driver::RunFrames();
    EXPECT_EQ(Shown(), "TIP_STEEL");
}

TEST_F(TipsDialog, NamesThePlayersOwnKeysAndRemembersWhatWasSeen) {
    Bindings::GetBinding(BindingType::UNDO)->m_KeyCode = LetterKey('U');
    // A tag may occur repeatedly, and an unknown one such as $jump stays as it is.
    EXPECT_EQ(Bindings::ReplaceTags("$undo $undo $redo $jump $tips"), "'U' 'U' 'Y' $jump 'F1'");
    // An action without a key is named by the picture of its button, and so is each action for a finger. F1
    // is taken by the grid here.
    const std::string buttons = "<sprite name=\"undo-variant\"> <sprite name=\"lightbulb-outline\">";
    Bindings::GetBinding(BindingType::UNDO)->ClearBindings();
    Bindings::GetBinding(BindingType::GRID)->m_KeyCode = KeyCode::F1;
    EXPECT_EQ(Bindings::ReplaceTags("$undo $tips"), buttons);
    // Restores the default keys, so that the pictures expected next can only come from the use of
    // a finger.
    Bindings::Init();
    Driver::UseFinger();
    Driver::Press();
    EXPECT_EQ(Bindings::ReplaceTags("$undo $tips"), buttons);
    // Marking the same tip twice must leave a single entry in the profile.
    Tips::MarkTipAsViewed(All().front());
    Tips::MarkTipAsViewed(All().front());
    EXPECT_EQ(Profile::m_ViewedTipLocIds, Profile::Ids{"TIP_BUILDING"});
}

TEST_F(TipsDialog, EveryTipFitsAndHasItsLinksInEveryLanguage) {
    OpenLevel("FirstBridge");
    PressKey(KeyCode::F1);
    // A copy, as the tips of levels are appended to it. It must be complete before the loop,
    // because m_RevealedTip is given addresses of its elements and growing the vector could move
    // them.
    std::vector<Tip> tips = All();
    std::ranges::copy(Tips::m_Instance->m_LevelTips->m_Tips, std::back_inserter(tips));
    for (const Tip& tip : tips) {
        // Languages with equal links fall together into one entry. If a single language lacked a
        // link, there would be two entries and the check of the size would fail.
        std::set<std::set<std::string>> linksOfLanguages;
        for (const std::string& language : Texts::Languages()) {
            SCOPED_TRACE(tip.m_DisplayNameLocID + " " + language);
            Texts::SetLanguage(language);
            // A level's own tip first gives a nudge, then reveals a picture, then tells the rest.
            for (const auto& [revealed, tellsRest] :
                 {std::pair<const Tip*, bool>(nullptr, false), {&tip, false}, {&tip, true}}) {
                Dialog().m_RevealedTip = revealed;
                Dialog().m_ShowsFullText = tellsRest;
                Dialog().ApplyTip(tip);
                Driver::RunFrames();
                // Text that fits leaves nothing to scroll, and this must hold at each of the three
                // stages.
                EXPECT_FALSE(Dialog().m_DescriptionScrollRect->CanScroll());
            }
            EXPECT_LE(Dialog().m_Title->TextRect().Size().x, Dialog().m_Title->GetElement().Size().x + 1.0f);
            // A dollar sign left in the text means a tag that ReplaceTags() didn't know.
            EXPECT_EQ(Dialog().m_Description->Text().find('$'), std::string::npos);
            std::set<std::string> links;
            for (const TextLayout::Link& link : Links()) links.insert(link.id);
            linksOfLanguages.insert(links);
        }
        EXPECT_EQ(linksOfLanguages.size(), 1u) << tip.m_DisplayNameLocID;
    }
}

TEST_F(TipsDialog, ALevelsOwnTellsNoMoreThanThePlayerAsksFor) {
    const Tip& tip = *Tips::GetBestTipWhenOpenedManually(*CampaignWorlds::m_AllLevels.front());
    const auto words = [] { return Dialog().m_Description->Text(); };
    OpenLevel("1-01");
    PressKey(KeyCode::F1);
    EXPECT_EQ(words(), Localize::Get(tip.m_NudgeLocID));
    EXPECT_FALSE(CanClick("Tip/ShowFullText"));
    EXPECT_FALSE(Dialog().m_Image->IsActiveAndEnabled())
        << "it would shine through its cover while the window fades in";
    Click("Tip/Reveal");
    EXPECT_TRUE(Dialog().m_Image->IsActiveAndEnabled());
    EXPECT_EQ(words(), Localize::Get(tip.m_NudgeLocID)) << "the first press reveals only the picture";
    Click("Tip/ShowFullText");
    // Kept to compare after reopening: a tip once told in full must show its answer at once,
    // without asking for the presses again.
    const std::string answer = words();
    EXPECT_NE(answer, Localize::Get(tip.m_NudgeLocID));
    EXPECT_FALSE(CanClick("Tip/Reveal") || CanClick("Tip/ShowFullText"));
    Click("Tip/OK");
    PressKey(KeyCode::F1);
    EXPECT_EQ(words(), answer);
    Click("Tip/NextTip");
    EXPECT_FALSE(CanClick("Tip/Reveal") || CanClick("Tip/ShowFullText")) << "a general tip hides nothing";
}

TEST_F(TipsDialog, EachLevelHasItsOwn) {
    for (const auto& [id, level] : CampaignWorlds::m_LevelDictionary) {
        const Tip* tip = Tips::GetBestTipWhenOpenedManually(*level);
        // A level and its own tip are matched by sharing the same title ID.
        EXPECT_TRUE(tip->m_DisplayNameLocID == level->m_DisplayNameLocID)
            << level->m_Filename << " has no tip of its own in content/campaign/level_tips.json";
        EXPECT_FALSE(tip->m_NudgeLocID.empty()) << level->m_Filename;
        EXPECT_EQ(Tips::GetNextTip(tip), &All().front())
            << "after a level's own tip come the general ones, not another level's";
    }
}
