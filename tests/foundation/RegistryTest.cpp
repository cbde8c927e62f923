/*
 * Checks the events that Registry collects when members join and leave, the ids that
 * PersistentIdRegistry hands out, and the lookup of a single component. Member reports itself
 * whenever it is enabled or disabled, so making, switching off and destroying one all leave
 * events. Events and ids are shared by the whole program, so the tests clear them before the part
 * they check.
 */
#include "foundation/Registry.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Files.h"
#include "foundation/scene/OrderedBehaviour.h"
#include "foundation/scene/PersistentIdRegistry.h"
#include "foundation/scene/SingletonBehaviour.h"

using namespace engine;
using Common::Base2::Registry;
using Common::Base2::RegistryOp;

namespace {

class Member : public Common::Determinism::OrderedBehaviour {
    FIELDS(Member)
    void Enabled() override { Registry<Member>::Add(this); }
    void Disabled() override { Registry<Member>::Remove(this); }
    // Negative means that this member comes first. The places in these tests are small, so the
    // difference cannot overflow.
    int CompareTo(const Member& other) const { return m_Place - other.m_Place; }
    int m_Place = 0;
};

class OnlyOne : public Common::Class::SingletonBehaviour<OnlyOne> {
    FIELDS(OnlyOne)
};

Member& MakeMember(int place) {
    return SceneObject::Make("Member").Add<Member>([&](Member& member) { member.m_Place = place; });
}

// Returns which members were added and removed, in the sorted order.
std::vector<std::pair<RegistryOp, const Member*>> SortedEvents() {
    std::vector<std::pair<RegistryOp, const Member*>> events;
    for (const auto& event : Registry<Member>::SortAndGetEvents())
        events.emplace_back(event.type, event.item.Get());
    return events;
}

// Only scenes that are loaded from a file give ids to their objects.
void LoadScene(const std::string& objects) {
    const std::string folder = testing::TempDir() + "/zorvane-registry";
    CreateFolder(JoinPath(folder, "scenes"));
    // The text goes between the brackets as it is, so it needs commas between its objects. An
    // empty text gives a scene without objects.
    WriteTextFile(JoinPath(folder, "scenes/members.json"), R"({"objects": [)" + objects + "]}");
    SetContentFolder(folder);
    ASSERT_TRUE(Scene::Load("members"));
    DeleteFolder(folder);
}

}  // namespace

FIELDS_OF_DERIVED(Member, OrderedBehaviour, m_Place)
FIELDS_OF(OnlyOne)

// Events are sorted by their members, not by time. The events of one member keep their order.
TEST(Registry, MembersOrderTheEventsAndEachKeepsItsOwn) {
    constexpr RegistryOp Add = RegistryOp::Add, Remove = RegistryOp::Remove;
    Member& p = MakeMember(1);
    // Drops the event from making p, so that the first one left is its removal.
    Registry<Member>::Clear();
    p.SetEnabled(false);
    Member& q = MakeMember(2);
    p.SetEnabled(true);
    // In time the order was: p removed, q added, p added. Place 1 comes before place 2, so both
    // events of p move to the front, and its removal stays before its addition.
    EXPECT_EQ(SortedEvents(),
              (std::vector{std::pair<RegistryOp, const Member*>{Remove, &p}, {Add, &p}, {Add, &q}}));
    Registry<Member>::Clear();
    EXPECT_EQ(Registry<Member>::EventCount(), 0);
}

// 7919 and 37 only mix up the order.
TEST(Registry, DestroyedMembersSortByTheirIdsAndNeverJoin) {
    // Even an empty scene from a file is enough for the members made below to get ids.
    LoadScene("");
    std::vector<Member*> members;
    // 7919 and 1000 have no common divisor, so each place from 0 to 999 occurs once, in the order
    // 0, 919, 838 and so on. The same holds for the indices made with 37 below.
    for (int i = 0; i < 1000; ++i) members.push_back(&MakeMember(i * 7919 % 1000));
    Registry<Member>::Clear();
    Member& late = MakeMember(0);
    // Joins and is gone again before the events are sorted.
    MakeMember(1).DestroyNow();
    for (int i = 0; i < 1000; ++i) members[i * 37 % 1000]->DestroyNow();

    const auto& events = Registry<Member>::SortAndGetEvents();
    // These are 1000 removals, the removal of the short-lived member, and the addition of the late
    // one. The addition of the short-lived member is left out, because it no longer exists.
    ASSERT_EQ(events.size(), 1002u);
    // The order is that of creation, not of the places. The members are destroyed by now, so their
    // addresses may be compared but not followed.
    for (int i = 0; i < 1000; ++i) ASSERT_EQ(events[i].item.Get(), members[i]) << i;
    EXPECT_EQ(events[1000].type, RegistryOp::Remove);
    // The living member comes after the destroyed ones, although its place is 0.
    EXPECT_EQ(events[1001].item.Get(), &late);
}

// A stored id is kept if it is valid and no other object has it. All others get new ids.
TEST(PersistentIdRegistry, StoredIdsStayWhereTheyAreFree) {
    // Frees the ids that earlier tests took, which would otherwise change the numbers below.
    Common::Determinism::PersistentIdRegistry::instance().Clear();
    std::string objects;
    for (const char* id : {"5", "-1", "5", "2"})
        objects += std::string(objects.empty() ? "" : ",") +
                   R"({"name": "Node", "components": [{"type": "Member", "m_PersistentId": )" + id + "}]}";
    LoadScene(objects);
    std::string names;
    for (Member* member : Scene::FindAll<Member>()) {
        member->VerifyOrGetNewId();
        names += member->nameWithId() + " ";
    }
    // The first 5 and the 2 are kept. The -1 is not valid and the second 5 is taken, so they get
    // the next ids after the highest one, 6 and 7. That leaves 8 for the next member.
    EXPECT_EQ(names, "Node#5 Node#6 Node#7 Node#2 ");
    EXPECT_EQ(MakeMember(0).persistentId(), 8);
    Scene::Clear();
    // Without a loaded scene a new member stays at -1, which means no id.
    EXPECT_EQ(MakeMember(0).persistentId(), -1);
}

TEST(SingletonBehaviour, FindsTheOneInTheScene) {
    EXPECT_FALSE(OnlyOne::instance());
    // The second round shows that a new object is found after the first was destroyed.
    for (int i = 0; i < 2; ++i) {
        OnlyOne& made = SceneObject::Make("One").Add<OnlyOne>();
        EXPECT_EQ(OnlyOne::instance(), &made);
        made.DestroyNow();
        EXPECT_FALSE(OnlyOne::instance());
    }
}
