/*
 * Sets up the online services and then keeps them running through one scene object, whose
 * component passes its own update on to them. Start makes that object after the services are set
 * up, and it survives scene changes. Stop finds it through the scene, ends the stream and destroys
 * it; if there is none, Stop does nothing.
 */
#include "game/WebFeatures.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/Scene.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardBuckets.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "progress/Profile.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchAutoPlay.h"

FIELDS_OF(WebFeatures)

void WebFeatures::Start() {
    // Without this, a second Start would leave two components that both update the services.
    Stop();
    Workshop::Init();
    WeeklyChallenges::Init();
    LeaderboardBuckets::DownloadAsync();
    KeloTwitch::Init(Profile::m_TwitchAuthorPanelPos, Profile::m_TwitchStreamerWindowPos,
                     Profile::m_TwitchStreamerWindowHeight, Profile::m_TwitchStreamerWindowCollapsed);
    engine::SceneObject& object = engine::SceneObject::Make("WebFeatures");
    object.KeepAcrossScenes();
    object.Add<WebFeatures>();
}

void WebFeatures::Stop() {
    auto* features = engine::Scene::Find<WebFeatures>();
    if (!features) return;
    if (KeloTwitch::m_StreamStarted) KeloTwitch::StopStream();
    KeloTwitch::DeAuthorize();  // also ends a stream that is just starting
    // Called by hand, because after the next line this component gets no further update.
    features->Update();         // removes what belonged to the stream
    features->Object().DestroyNow();
}

void WebFeatures::Update() {
    Workshop::UpdateManual();
    PersistentWorkshopItems::UpdateManual();
    PersistentWorkshopCampaigns::UpdateManual();
    LeaderBoards::UpdateManual();
    WeeklyChallenges::UpdateManual();
    KeloTwitch::UpdateManual();
    KeloTwitchAutoPlay::UpdateManual();
}
