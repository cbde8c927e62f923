#pragma once

#include <cstdint>

#include "view/audio/VehicleContactListener.h"

enum class VehicleAudioSize { small, medium, large, huge };
enum class ImpactType { Unknown, WithSoil, WithConcrete, WithMetal };

// Plays sounds when a vehicle hits something. Contacts of a body that only settles on its springs are
// ignored.
class VehicleAudioListener : public VehicleContactListener {
    FIELDS(VehicleAudioListener)
    // In seconds.
    static constexpr float impactCooldown = 0.1f;
    static constexpr float shakeCooldown = 0.2f;

    // Blocks one kind of sound for some time after it was played, in real time.
    class CooldownWatch {
      public:
        bool IsReady() const { return m_Seconds == 0.0f; }
        void Start(float duration);
        void Update();

      private:
        // Seconds since the start, or 0 when nothing is blocked.
        float m_Seconds = 0.0f;
        float m_Duration = 0.0f;
        int64_t m_FirstFrame = 0;
    };

    VehicleAudioSize size = VehicleAudioSize::small;
    // Degrees; if tilted further, hits on the underside are heard, too.
    float maxChassisAbsAngle_ToRejectChassisImpact = 45.0f;

    float minChassisDotUp_ToRejectChassisImpact = 0.0f;  // cosine of the angle above
    int numMetalContactsOnWheels = 0;
    CooldownWatch shakeCooldownWatch, tireCooldownWatch, chassisCooldownWatch;

    void Enabled() override;
    void Update() override;
    void OnImpact(ContactData& data, int pointIdx, ContactPointInfo& point) override;
    void Clear() override;

    static ImpactType CalculateImpactType(const ContactData& data);

  private:
    void CountWheelContact(const ContactData& data, int change) override;
    bool IsSettling(const ContactData& data, const ContactPointInfo& point, ImpactType type) const;
    void PlayImpact(bool isBody, ImpactType type, engine::Vector3 position, float loudness);
    void PlayShake(float loudness);
};
