// Pushes the level on screen to the stream service, for the viewers.

#include <limits>

#include "bridge/BridgeSave.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Utf8.h"
#include "foundation/ByteSerializer.h"
#include "foundation/GameManager.h"
#include "foundation/utils/Utils.h"
#include "input/Bindings.h"
#include "level/Sandbox.h"
#include "level/ramps/Ramps.h"
#include "online/client/ResponseData.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevel.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "streaming/KeloTwitch.h"
#include "streaming/PolygonData.h"
#include "streaming/StreamService.h"

namespace {

std::string LevelDescription() {
    const GameMode mode = GameManager::GetGameMode();
    if (mode == GameMode::CAMPAIGN && Campaign::m_CurrentLevel)
        return Bindings::ReplaceTags(Campaign::m_CurrentLevel->GetLocalizedDescription());
    if (mode == GameMode::WORKSHOP && Workshop::m_LastPlayedWorkshopItem)
        return Workshop::m_LastPlayedWorkshopItem->description;
    return "";
}

// The texts of a workshop level come from a stranger, and may be longer than a record can hold.
void AppendLevelText(engine::Bytes& bytes, std::string_view text) {
    ByteSerializer::SerializeString(bytes, engine::CutToBytes(text, std::numeric_limits<uint16_t>::max()));
}

engine::Bytes LevelForViewers() {
    SandboxLayoutData layout = *Sandbox::m_CurrentLayoutData;
    layout.m_Bridge = BridgeSave::Serialize();
    engine::Bytes bytes = layout.SerializeBinary();
    const engine::Bytes polygons = Kelo::PortToJS::PolygonData::SerializeAllPolygons();
    bytes.insert(bytes.end(), polygons.begin(), polygons.end());
    AppendLevelText(bytes, GameManager::GetLevelTitle());
    AppendLevelText(bytes, LevelDescription());
    return bytes;
}

}  // namespace

// Viewers' programs read only the latest version of a layout, and can't compute the shapes of ramps. So both
// are brought up to date before hashing.
std::string KeloTwitch::UpdateCurrentLayoutHash() {
    Sandbox::Layout& current = Sandbox::m_CurrentLayoutData;
    if (!current) return "";
    if (current->m_Version < SandboxLayout::CURRENT_VERSION) current = SandboxLayout::SerializeToProxies();
    const auto layout = std::make_shared<SandboxLayoutData>(*current);
    layout->m_Ramps = Ramps::Serialize();
    current = layout;
    return Sandbox::m_CurrentLayoutHash = Utils::MD5HashFor(layout->SerializeWithoutBridgeBinary());
}

void KeloTwitch::MaybePushLayout() {
    if (engine::Time::UnscaledNow() - m_LastPushLayoutTime <= PUSH_LAYOUT_INTERVAL_SECONDS) return;
    PushLayout();
    m_LastPushLayoutTime = engine::Time::UnscaledNow();
}

// Edits aren't tracked. Instead the level is packed each time, and pushed only if its hash has changed.
void KeloTwitch::PushLayout() {
    const std::string levelHash = UpdateCurrentLayoutHash();
    if (levelHash.empty()) return engine::LogWarning("No sandbox layout to push from streamer");
    const engine::Bytes payload = Utils::ZipPayload(LevelForViewers());
    const std::string payloadHash = Utils::MD5HashFor(payload);
    if (payloadHash == m_LastPushMD5 && levelHash == m_LastPushLevelHash) return;
    m_LastPushMD5 = payloadHash;
    m_LastPushLevelHash = levelHash;
    PushLayout(payload, payloadHash, levelHash);
}

void KeloTwitch::PushLayout(std::span<const uint8_t> payload, const std::string& payload_md5,
                            const std::string& layout_md5) {
    engine::HttpForm form;
    form.AddBinaryData("payload", payload, "file.zip", "zip");
    form.AddField("payload_hash", payload_md5);
    form.AddField("level_hash", layout_md5);
    Service().Post("streamer/stream/push", std::move(form), [](const StreamReply& reply) {
        if (!reply.HasFailed()) return;
        engine::LogWarning("streamer/stream/push failed with: " + reply.Error());
        ClearLastPush();
    });
}

void KeloTwitch::ClearLastPush() {
    m_LastPushMD5.clear();
    m_LastPushLevelHash.clear();
}

void KeloTwitch::OnEnterMainMenuState() {
    if (!m_StreamStarted || !m_LastSentOptions) return;
    const engine::Bytes nothing = Utils::ZipPayload({});
    // Tells the viewers that the streamer is in the main menu.
    PushLayout(nothing, Utils::MD5HashFor(nothing), "mainMenu");
    ClearLastPush();
}
