#include "engine/ui/controls/Button.h"
#include "tests/ui/UiScene.h"
#include "ui/menus/Panel_FileLoader.h"

using namespace engine;
using Names = std::vector<std::string>;

// Panel_FileLoader, the list in which players choose a level or a saved bridge. `heard` notes the callbacks
// that its rows have called.
class FileLoader : public UiScene {
  protected:
    FileSlot& Add(const char* file, int64_t time, const char* name) {
        return *loader.AddSlot(
            file, time, name, [this](FileSlot& slot) { heard.push_back("click " + slot.m_FileName); },
            [this](FileSlot& slot, bool on) { heard.push_back((on ? "over " : "left ") + slot.m_FileName); });
    }
    // The file names of the rows, from top to bottom.
    Names Order() {
        Names names;
        for (const SceneObject* row : loader.m_Content->Children())
            if (!row->IsDestroyed()) names.push_back(row->Get<FileSlot>()->m_FileName);
        return names;
    }

    Panel_FileLoader& loader = *Show("panels/file_loader").Get<Panel_FileLoader>();
    Names heard;
};

TEST_F(FileLoader, RowsAreFoundSortedAndDeleted) {
    EXPECT_FALSE(loader.GetFirstSlot());
    EXPECT_FALSE(loader.GetNewestSlot());
    Add("3.slot", 20, "charlie");
    FileSlot& newest = Add("1.slot", 30, "Bravo");
    FileSlot& alpha = Add("2.slot", 30, "alpha");
    EXPECT_EQ(loader.GetNewestSlot(), &newest);
    loader.SortAlphabetically();
    EXPECT_EQ(Order(), (Names{"2.slot", "1.slot", "3.slot"}));
    // "Bravo" and "alpha" have the same date, and so keep their order.
    loader.SortByDate();
    EXPECT_EQ(Order(), (Names{"2.slot", "1.slot", "3.slot"}));
    EXPECT_EQ(loader.FindSlotByDisplayName("Bravo"), &newest);
    EXPECT_EQ(loader.FindSlotByFilename("2.SLOT"), nullptr);
    EXPECT_EQ(loader.FindSlotByIndex(3), nullptr);
    EXPECT_EQ(loader.GetSlotIndex(&alpha), 0);

    loader.SelectSlotIndex(1);
    // There is no row -1 and no slot "null", so the selection stays.
    loader.SelectSlotIndex(-1);
    loader.SelectSlot(nullptr);
    EXPECT_TRUE(newest.m_SelectedHighlight->IsActive());
    loader.SelectSlot(&alpha);
    EXPECT_FALSE(newest.m_SelectedHighlight->IsActive());

    FileSlot& foreign = *Show("panels/file_slot").Get<FileSlot>();
    loader.DeleteSlot(&foreign);  // a row of no list is ignored
    loader.DeleteSlot(&newest);
    EXPECT_EQ(Order(), (Names{"2.slot", "3.slot"}));
    loader.DestroySlots();
    Driver::RunFrames();
    EXPECT_EQ(loader.NumSlots(), 0);
    EXPECT_EQ(Order(), Names{});
}

TEST_F(FileLoader, RowsTellTheirOwnerWhatThePlayerDoes) {
    FileSlot& slot = Add("a", 0, "alpha");
    // Removes all rows from within the callback of one of them.
    slot.SetOnDeleteCallback([this](FileSlot& deleted) {
        heard.emplace_back("delete");
        loader.DeleteSlot(&deleted);
        loader.DestroySlots();
    });
    slot.SetStatusIcon(CampaignLevelStatus::UNDER_BUDGET);
    Driver::RunFrames();
    EXPECT_TRUE(slot.m_UnderBudgetIcon->IsActive());
    EXPECT_FALSE(slot.m_UnderBudgetNoBreaksIcon->IsActive());
    EXPECT_FALSE(slot.m_InfoButton->Object().IsActive());
    EXPECT_FALSE(slot.m_RenameButton->Object().IsActive());
    EXPECT_EQ(Driver::Click("FileSlot"), "");
    EXPECT_EQ(heard, (Names{"over a", "click a"}));
    EXPECT_TRUE(slot.m_HoverHighlight->IsActive());

    slot.m_InfoButton->Object().SetActive(true);
    Driver::RunFrames();
    EXPECT_EQ(loader.GetSlotWhenPointerOverInfo(), nullptr);
    EXPECT_EQ(Driver::Click("FileSlot/InfoButton"), "");
    // The row counts as pointed at for two seconds after a click on its info button.
    Driver::RunSeconds(1.5);
    EXPECT_EQ(loader.GetSlotWhenPointerOverInfo(), &slot);
    Driver::RunSeconds(1.0);
    EXPECT_EQ(loader.GetSlotWhenPointerOverInfo(), nullptr);

    heard.clear();
    EXPECT_EQ(Driver::Click("FileSlot/DeleteButton"), "");
    EXPECT_EQ(heard, Names{"delete"});
    EXPECT_EQ(loader.NumSlots(), 0);
}

TEST_F(FileLoader, RowsFilledWhileHiddenKeepWhatTheyGot) {
    loader.Object().SetActive(false);
    FileSlot& slot = Add("a", 0, "alpha");
    slot.SetOnRenameCallback([](FileSlot&) {});
    slot.SetStatusIcon(CampaignLevelStatus::PASS);
    loader.SelectSlot(&slot);
    loader.Object().SetActive(true);
    EXPECT_TRUE(slot.m_RenameButton->Object().IsActive());
    EXPECT_TRUE(slot.m_PassIcon->IsActive());
    EXPECT_TRUE(slot.m_SelectedHighlight->IsActive());
}
