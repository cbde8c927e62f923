/*
 * Checks the order of the calls that components get while their scene changes, how poses follow
 * parents, and how templates are loaded and their mistakes reported. Witness writes its calls into
 * one shared list, so the order between components shows as well. Tests take that list after each
 * step, which leaves only new calls for the next expectation. Meddler instead keeps one history
 * for each component and changes the tree at random inside its callbacks, and IsInOrder judges
 * each history afterwards.
 */
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <map>
#include <random>

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

using namespace engine;

namespace {

// Shared by all witnesses, so a test has to empty it with TakeCalls before it expects only the
// calls of its next step.
std::vector<std::string> calls;

std::vector<std::string> TakeCalls() {
    return std::exchange(calls, {});
}

using Names = std::vector<std::string>;

// Notes each of its callbacks, and can run a function of the test inside any of them.
class Witness : public Component {
    FIELDS(Witness)
    std::string m_Id;
    Ref<Witness> m_Friend;
    // Isn't among the fields listed in FIELDS_OF, so templates can't set it.
    std::function<void(const std::string&)> m_OnCall;

    void Created() override { Note("created"); }
    void Enabled() override { Note("enabled"); }
    void Started() override { Note("started"); }
    void FixedUpdate() override { Note("fixed"); }
    void Update() override { Note("update"); }
    void LateUpdate() override { Note("late"); }
    void Disabled() override { Note("disabled"); }
    void Destroyed() override { Note("destroyed"); }

  private:
    // The call is noted before the test's function runs, so whatever that function causes stands
    // after it in the list.
    void Note(const std::string& call) {
        calls.push_back(m_Id + " " + call);
        if (m_OnCall) m_OnCall(call);
    }
};

// The id is set in the function given to Add, which runs before Created. That is why even the
// first note carries it.
Witness& MakeWitness(const std::string& id, SceneObject* parent = nullptr) {
    return SceneObject::Make(id, parent).Add<Witness>([&](Witness& witness) { witness.m_Id = id; });
}

}  // namespace

// Templates in the tests below set these two fields by name.
FIELDS_OF(Witness, m_Id, m_Friend)

TEST(Scene, LifeCallsComeInTheirFixedOrder) {
    Witness& parent = MakeWitness("p");
    Witness& child = MakeWitness("c", &parent.Object());
    child.Object().Add<Witness>([](Witness& second) { second.m_Id = "c2"; });
    parent.m_Friend = &child;
    EXPECT_EQ(TakeCalls(),
              (Names{"p created", "p enabled", "c created", "c enabled", "c2 created", "c2 enabled"}));

    // The first round of updates brings Started to all components before any of them gets
    // FixedUpdate. Each later phase also reaches all components before the next phase begins.
    RunFixedUpdates();
    RunUpdates();
    RunLateUpdates();
    EXPECT_EQ(TakeCalls(), (Names{"p started", "c started", "c2 started", "p fixed", "c fixed", "c2 fixed",
                                  "p update", "c update", "c2 update", "p late", "c late", "c2 late"}));

    parent.Object().SetActive(false);
    EXPECT_EQ(TakeCalls(), (Names{"p disabled", "c disabled", "c2 disabled"}));
    // A copy of an inactive object is silent. Even Created waits until it is first switched on.
    SceneObject& copy = SceneObject::Copy(parent.Object());
    EXPECT_EQ(TakeCalls(), Names{});
    copy.SetActive(true);
    EXPECT_EQ(TakeCalls(),
              (Names{"p created", "p enabled", "c created", "c enabled", "c2 created", "c2 enabled"}));
    // A reference to an object within the copied tree points to that object's copy, not to the
    // original.
    EXPECT_EQ(copy.Get<Witness>()->m_Friend, copy.Children()[0]->Get<Witness>());

    // Under an inactive parent the object is switched off, but stays active itself.
    copy.SetParent(&parent.Object());
    EXPECT_EQ(TakeCalls(), (Names{"p disabled", "c disabled", "c2 disabled"}));
    EXPECT_TRUE(copy.IsActive());
    EXPECT_FALSE(copy.IsActiveInTree());
    parent.Object().SetActive(true);
    // The calls from switching on again were checked before, so they are dropped here.
    TakeCalls();

    Ref<Witness> ref = &child;
    parent.Object().Destroy();
    // Asking twice mustn't destroy twice.
    parent.Object().Destroy();
    // Destroy only puts the object in a queue. Until DestroyQueued runs, references hold and no
    // callback comes.
    EXPECT_TRUE(ref);
    EXPECT_TRUE(TakeCalls().empty());
    DestroyQueued();
    EXPECT_FALSE(ref);
    // The copy is a child of the parent by now, so each name occurs twice. The whole tree is
    // disabled before the first component in it is destroyed.
    EXPECT_EQ(TakeCalls(), (Names{"p disabled", "c disabled", "c2 disabled", "p disabled", "c disabled",
                                  "c2 disabled", "p destroyed", "c destroyed", "c2 destroyed", "p destroyed",
                                  "c destroyed", "c2 destroyed"}));
}

TEST(Scene, CallbacksMayChangeTheTreeTheyAreCalledFrom) {
    Witness& parent = MakeWitness("p");
    Witness& first = MakeWitness("a", &parent.Object());
    Witness& second = MakeWitness("b", &parent.Object());
    // Everything is switched off first, so that the calls of switching on can be met with changes.
    parent.Object().SetActive(false);
    TakeCalls();

    // One child hides its sibling, which hasn't been enabled yet and is then skipped.
    first.m_OnCall = [&](const std::string& call) {
        if (call == "enabled") second.Object().SetActive(false);
    };
    parent.Object().SetActive(true);
    // The sibling gets neither an enabled nor a disabled call, as it never was on in this round.
    EXPECT_EQ(TakeCalls(), (Names{"p enabled", "a enabled"}));

    // An object enabled during an update gets its first update in the next frame. A destroyed one gets no
    // more.
    second.m_OnCall = nullptr;
    first.m_OnCall = [&](const std::string& call) {
        if (call != "update") return;
        // Enables the sibling in the middle of the round of updates, then destroys the very object
        // whose Update is running.
        second.Object().SetActive(true);
        first.Object().DestroyNow();
    };
    RunUpdates();
    EXPECT_EQ(TakeCalls(), (Names{"p started", "a started", "p update", "a update", "b enabled", "a disabled",
                                  "a destroyed"}));
    RunUpdates();
    // The sibling's Started was held back to this round together with its first Update. Nothing
    // more comes for the destroyed one.
    EXPECT_EQ(TakeCalls(), (Names{"b started", "p update", "b update"}));

    // A child that is hidden while its parent is being switched off is off at once.
    parent.m_OnCall = [&](const std::string& call) {
        if (call != "disabled") return;
        // The parent's callback runs before the child has been reached.
        second.Object().SetActive(false);
        EXPECT_FALSE(second.IsActiveAndEnabled());
    };
    parent.Object().SetActive(false);
    // The child is disabled once, although both the callback and its parent switch it off.
    EXPECT_EQ(TakeCalls(), (Names{"p disabled", "b disabled"}));
    // Undoes what the callback did. The child gets its calls only when the parent is on again.
    second.Object().SetActive(true);
    parent.m_OnCall = nullptr;
    parent.Object().SetActive(true);
    TakeCalls();

    // An object that is destroyed again in its own last callbacks is still destroyed only once.
    parent.m_OnCall = [&](const std::string&) {
        parent.Object().DestroyNow();
        parent.Object().Destroy();
    };
    // Holds the component beyond its end, so that it can still be read below.
    StrongRef<Witness> kept = &second;
    parent.Object().DestroyNow();
    // Works off what the callbacks may have queued with Destroy, which must not bring a second
    // round of calls.
    DestroyQueued();
    EXPECT_EQ(TakeCalls(), (Names{"p disabled", "b disabled", "p destroyed", "b destroyed"}));
    EXPECT_FALSE(kept.IsAlive());
    // The component no longer counts as alive, but its id and its object's name can still be read,
    // which gives "b" twice.
    EXPECT_EQ(kept->m_Id + kept->Object().name, "bb");
}

namespace {

// Changes the tree of such objects at random in each of its callbacks, and notes each callback as a letter.
class Meddler : public Component {
    FIELDS(Meddler)
    static inline std::vector<std::string> histories;
    // Gets an entry for each component that is made and keeps it after the component is gone. Such
    // an entry then reads as null, which Meddle takes as a sign to make something new.
    static inline std::vector<Ref<Meddler>> all;
    static inline std::minstd_rand random;

    // The number of the component is set before this body runs, so it is the index of the history
    // that is added here.
    Meddler() {
        histories.emplace_back();
        all.emplace_back(this);
    }
    void Created() override { Note('c'); }
    void Enabled() override { Note('e'); }
    void Started() override { Note('s'); }
    void Update() override { Note('u'); }
    void Disabled() override { Note('d'); }
    void Destroyed() override { Note('x'); }

    static void Meddle() {
        // Each change causes callbacks, and these meddle again. Depths 0 to 3 may act, so at most
        // four changes are nested in each other.
        if (depth > 3) return;
        depth++;
        // Needs at least one entry in the list, as the remainder of a division by 0 is undefined.
        Meddler* one = all[random() % all.size()];
        Meddler* other = all[random() % all.size()];
        SceneObject* parent = other ? &other->Object() : nullptr;
        if (!one) {
            // Copies take whole trees with them and could multiply without end, so from 400
            // components on neither copies nor new objects are made.
            if (all.size() < 400) SceneObject::Make("new", parent).Add<Meddler>();
        } else {
            SceneObject& object = one->Object();
            switch (random() % 12) {
                case 0:
                    object.Add<Meddler>();
                    break;
                case 1:
                    // The new parent may be the object itself or lie below it, so copying into the
                    // tree that is being copied is tried too.
                    if (all.size() < 400) SceneObject::Copy(object, parent);
                    break;
                case 2:
                    one->DestroyNow();
                    break;
                case 3:
                    object.DestroyNow();
                    break;
                case 4:
                    object.Destroy();
                    break;
                case 5:
                    one->Destroy();
                    break;
                case 6:
                    one->SetEnabled(!one->IsEnabled());
                    break;
                case 7:
                case 8:
                    object.SetParent(parent);
                    // Here too the parent may be the object itself or one of its descendants, and
                    // SetParent has to cope with the request for such a circle. Two of the 12
                    // numbers lead here.
                    break;
                default:
                    // Three of the 12 numbers, 9 to 11, end here, so switching on and off is the
                    // most frequent change.
                    object.SetActive(!object.IsActive());
            }
        }
        depth--;
    }

  private:
    static inline int depth = 0;
    // An index rather than a pointer, since the list grows while callbacks run and may move its
    // texts.
    size_t m_Number = histories.size();

    void Note(char call) {
        // The letter has to be written before meddling, because that can cause further calls to
        // this same component. It can also destroy the component, so nothing of it is used
        // afterwards.
        histories[m_Number] += call;
        Meddle();
    }
};

// Returns whether the callbacks of one component came in a valid order. `allowedBefore` lists for each letter
// what may come before it; '^' is the beginning.
bool IsInOrder(const std::string& history) {
    // For example, "cesudeudx" is valid: after being disabled the component is enabled again and
    // goes on with updates, without a second start. "cdx" isn't, because something that was never
    // enabled can't be disabled.
    const std::map<char, std::string> allowedBefore = {{'c', "^"},   {'e', "cd"},  {'s', "e"},
                                                       {'u', "esu"}, {'d', "esu"}, {'x', "cd"}};
    char before = '^';
    for (const char call : history) {
        if (allowedBefore.at(call).find(before) == std::string::npos) return false;
        before = call;
    }
    // The pairs above can't see everything. "ceudx" passes them, as an update may follow an
    // enabling, but it lacks the start before the first update. An empty history is valid, and any
    // other has to end with the destruction.
    return std::count(history.begin(), history.end(), 's') <= 1 &&
           (history.find('u') == std::string::npos || history.find('s') < history.find('u')) &&
           (history.empty() || before == 'x');
}

}  // namespace

FIELDS_OF(Meddler)

TEST(Scene, EachComponentSeesItsCallsInOrderWhateverTheyDoToTheTree) {
    // The seed makes each run repeatable, and a failure names it together with the history.
    for (unsigned seed = 1; seed <= 300; seed++) {
        Meddler::random.seed(seed);
        // Numbers begin at 0 again for each seed. That works only because the scene was cleared,
        // as a component left over from before would write into another's history.
        Meddler::histories.clear();
        // One empty entry gives Meddle something to pick. As it is null, the first step makes an
        // object.
        Meddler::all.assign(1, nullptr);
        for (int i = 0; i < 12; i++) {
            Meddler::Meddle();
            RunUpdates();
            DestroyQueued();
        }
        // Whatever is left has to be destroyed before the histories are judged, since each one
        // that isn't empty must end with 'x'. The callbacks go on meddling even during this.
        Scene::Clear();
        for (const std::string& history : Meddler::histories)
            ASSERT_TRUE(IsInOrder(history)) << seed << ": " << history;
    }
}

TEST(Scene, PosesFollowTheirParentsThroughTurnsAndMirrors) {
    SceneObject& parent = SceneObject::Make("parent");
    SceneObject& child = SceneObject::Make("child", &parent);
    child.transform.SetLocalPosition({1.0f, 2.0f});
    child.transform.SetLocalRotation(Quaternion::AboutZ(30.0f));
    parent.transform.SetPositionAndRotation({10.0f, 0.0f}, Quaternion::AboutZ(90.0f));
    parent.transform.SetLocalScale({-2.0f, 1.0f, 1.0f});
    // The scale turns (1, 2) into (-2, 2), the rotation by 90 degrees turns that into (-2, -2),
    // and the parent's position adds 10 to x.
    EXPECT_EQ(child.transform.Position(), Vector3(8.0f, -2.0f));
    // The mirrored x axis reverses the child's own turn, which leaves 90 - 30 degrees.
    EXPECT_NEAR(child.transform.Angle(), 60.0f, 1e-3f);
    EXPECT_EQ(child.transform.PointToLocal(child.transform.PointToWorld({3.0f, 4.0f})), Vector3(3.0f, 4.0f));

    child.transform.ClearChanged();
    parent.transform.SetPosition({0.0f, 0.0f});
    // Only the parent was moved, but the child's place in the world has changed with it.
    EXPECT_TRUE(child.transform.HasChanged());
    const Vector3 before = child.transform.Position();
    child.SetParent(nullptr);
    // Leaving the parent keeps the pose in the world, so the local one has to take over the
    // parent's rotation and mirroring.
    EXPECT_EQ(child.transform.Position(), before);
    EXPECT_NEAR(child.transform.Angle(), 60.0f, 1e-3f);
}

// A house contains two lamps from a template of their own, and changes the bulb of the first one.
TEST(Content, TemplatesStandInEachOtherAndErrorsNameTheirPlace) {
    const std::string folder = testing::TempDir() + "/zorvane-content";
    CreateFolder(folder + "/templates");
    CreateFolder(folder + "/panels");
    CreateFolder(folder + "/texts");
    WriteTextFile(folder + "/texts/a.csv", "key,en\nUI_OK,OK\n");
    SetContentFolder(folder);
    WriteTextFile(folder + "/templates/lamp.json",
                  R"({"name": "Lamp", "components": [{"type": "Witness", "m_Id": "lamp"}],
        "children": [{"name": "Bulb", "position": [0, 1], "components": [{"type": "Witness", "m_Id": "bulb"}]}]})");
    WriteTextFile(folder + "/templates/house.json", R"({"name": "House",
        "components": [{"type": "Witness", "m_Friend": "Left/Bulb"}],
        "children": [{"template": "templates/lamp", "name": "Left", "changes": {"Bulb:Witness": {"m_Id": "red"},
                                                                                 "Bulb": {"position": [5, 0]}}},
                     {"template": "templates/lamp"}]})");
    // In the template, the key "Bulb" changes the object itself and "Bulb:Witness" a component on
    // it. Both paths begin at the lamp, not at the house.
    SceneObject* house = MakeFromTemplate("templates/house");
    ASSERT_TRUE(house);
    Witness* bulb = house->FindChild("Left/Bulb")->Get<Witness>();
    // The text "Left/Bulb" was resolved to the component of the wanted type on that object.
    EXPECT_EQ(house->Get<Witness>()->m_Friend, bulb);
    EXPECT_EQ(bulb->m_Id, "red");
    // The changed position replaces the lamp's own (0, 1) instead of being added to it.
    EXPECT_EQ(bulb->GetTransform().Position(), Vector3(5.0f, 0.0f));
    // The house has no id, so its notes begin with a space. The second lamp still has its "bulb",
    // so the change stayed with the first.
    EXPECT_EQ(TakeCalls(),
              (Names{" created", " enabled", "lamp created", "lamp enabled", "red created", "red enabled",
                     "lamp created", "lamp enabled", "bulb created", "bulb enabled"}));
    EXPECT_TRUE(TakeLog().empty());

    // Each file has one mistake, and the log has to name the file, the place in it and the mistake.
    const struct {
        const char* file;
        const char* text;
        const char* error;
    } cases[] = {
        {"templates/a", R"({"components": [{"type": "Witness", "m_Size": 1}]})",
         "templates/a.json: components.0.m_Size: no such field"},
        {"templates/b", R"({"components": [{"type": "Witness", "m_Id": 1}]})",
         "templates/b.json: components.0.m_Id: wants a text"},
        {"templates/c", R"({"children": [{"components": [{"type": "Ghost"}]}]})",
         "templates/c.json: children.0.components.0: knows no component 'Ghost'"},
        {"templates/abstract", R"({"components": [{"type": "Collider"}, {"type": "Witness"}]})",
         "templates/abstract.json: components.0: knows no component 'Collider'"},
        {"templates/d", R"({"components": [{"type": "Witness", "m_Friend": "Nobody"}]})",
         "templates/d.json: components.0.m_Friend: finds no object 'Nobody'"},
        {"panels/e", R"({"components": [{"type": "Witness"}]})",
         "panels/e.json: components.0.m_Friend: finds no 'Friend' of the wanted type below the panel"},
        {"panels/twins", R"({"components": [{"type": "Witness"}], "children": [
            {"name": "A", "children": [{"name": "Friend", "components": [{"type": "Witness"}]}]},
            {"name": "B", "children": [{"name": "Friend", "components": [{"type": "Witness"}]}]},
            {"name": "Friend"}]})",
         "panels/twins.json: components.0.m_Friend: is answered by both '/A/Friend' and '/B/Friend'"},
        {"templates/twice", R"({"children": [{"name": "A", "name": "B"}]})",
         "templates/twice.json: children.0.name: stands twice"},
        {"templates/heir",
         R"({"template": "templates/typo", "changes": {"A": {}}, "children": [{"under": "A"}]})",
         "templates/heir.json: finds no template 'templates/typo'"},
        {"templates/no_list", R"({"children": {"name": "A"}})",
         "templates/no_list.json: children: wants a list"},
        {"templates/text", R"({"components": [{"type": "Label", "m_Key": "UI_TYPO"}]})",
         "templates/text.json: components.0.m_Key: knows no text 'UI_TYPO'"},
        {"templates/symbol", R"({"components": [{"type": "Image", "m_Picture": "symbols/typo"}]})",
         "templates/symbol.json: components.0.m_Picture: finds no content 'symbols/typo'"},
        {"templates/mesh", R"({"components": [{"type": "MeshRenderer", "m_Mesh": "meshes/typo"}]})",
         "templates/mesh.json: components.0.m_Mesh: finds no content 'meshes/typo'"},
    };
    // The errors are expected and needn't be printed, while TakeLog still returns them.
    SetLogPrinted(false);
    for (const auto& [file, text, error] : cases) {
        WriteTextFile(folder + "/" + file + ".json", text);
        // A mistake doesn't stop the rest of the template from being loaded.
        EXPECT_TRUE(LoadTemplate(file)) << file;
        const auto log = TakeLog();
        // One mistake must give exactly one message. The heir, for example, mustn't also complain
        // about children and changes that refer to the template it didn't find.
        ASSERT_EQ(log.size(), 1u) << file;
        EXPECT_EQ(log[0].text, error);
    }
    // FIELDS_OF has registered the type already, so a second registration has to be refused.
    EXPECT_FALSE(RegisterComponentType(Witness::StaticType()));
    EXPECT_EQ(TakeLog().at(0).text, "Two component types are called 'Witness'");
    SceneObject* incomplete = MakeFromTemplate("panels/e");
    // A panel that lacks a reference stays switched off.
    EXPECT_FALSE(incomplete->IsActiveInTree());
    // The death test runs this statement in a process of its own, so the end of that process
    // doesn't end the test.
    EXPECT_DEATH(incomplete->Get<Witness>()->m_Friend->m_Id.clear(), "never set.*Witness");
    EXPECT_FALSE(LoadTemplate("templates/missing"));
    TakeLog();
    CreateFolder(folder + "/scenes");
    WriteTextFile(folder + "/scenes/f.json", R"({"objects": [{}, {"components": [{"type": "Ghost"}]}]})");
    // The name "f" stands for scenes/f.json. Like templates, a scene with an unknown component is
    // loaded, and both its objects are there.
    EXPECT_TRUE(Scene::Load("f"));
    EXPECT_EQ(Scene::Current().Roots().size(), 2u);
    EXPECT_EQ(TakeLog().back().text, "scenes/f.json: objects.1.components.0: knows no component 'Ghost'");
    // Removes the objects made from these files before the folder itself goes.
    Scene::Clear();
    DeleteFolder(folder);
}
