#pragma once

#include <cstdint>

#include "view/audio/VehicleContactListener.h"

enum class VehicleAudioSize { small, medium, large, huge };
enum class ImpactType { Unknown, WithSoil, WithConcrete, WithMetal };

// Thumps, crashes and rattles. A body that only settles on its springs keeps quiet.
class VehicleAudioListener : public VehicleContactListener {
    FIELDS(VehicleAudioListener)
    static constexpr float impactCooldown = 0.1f;
    static constexpr float shakeCooldown = 0.2f;

    // Holds one kind of sound back for a while of real time.
    class CooldownWatch {
      public:
        bool IsFree() const { return m_Seconds == 0.0f; }
        void Start(float duration);
        void Update();

      private:
        float m_Seconds = 0.0f;
        float m_Duration = 0.0f;
        int64_t m_FirstFrame = 0;
    };

    VehicleAudioSize size = VehicleAudioSize::small;
    float maxChassisAbsAngle_ToRejectChassisImpact = 45.0f;  // tilted further, its underside is heard, too

    float minChassisDotUp_ToRejectChassisImpact = 0.0f;  // the cosine of that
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
