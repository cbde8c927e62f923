#pragma once

#include <memory>
#include <vector>

#include "engine/core/Random.h"
#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/render/Drawable.h"

namespace engine {

class Texture;

// Dust, splashes and sparks: small pictures that start at the object, fly along its up axis and fade.
class ParticleSystem : public Drawable {
  public:
    FIELDS(ParticleSystem)
    std::shared_ptr<const Texture> m_Texture;
    bool m_PlaysAtOnce = true;  // when the component becomes active
    bool m_IsLooping = false;
    bool m_IsUnscaled = false;       // goes on while the game is paused
    float m_Duration = 1.0f;         // how long new particles appear, in seconds
    float m_Rate = 10.0f;            // new particles in each second
    int m_Burst = 0;                 // additional particles at the start
    Vector2 m_LifeTime{0.6f, 1.0f};  // m_LifeTime, m_Speed and m_Size hold the lowest and the highest value
    Vector2 m_Speed{1.0f, 2.0f};
    Vector2 m_Size{0.1f, 0.2f};
    float m_Spread = 30.0f;  // largest angle between the up axis and a particle's direction, in degrees
    float m_Radius = 0.0f;   // of the area in which particles start
    float m_Gravity = 0.0f;  // factor for the normal gravity
    float m_Growth = 1.0f;   // factor for a particle's size at the end of its life
    Color m_Color = Color::White();
    Color m_EndColor = Color::White().WithAlpha(0.0f);
    int m_SortingOrder = 0;

    // Play, Stop and Clear also affect all systems below this object.
    void Play();
    void Stop();  // no new particles appear; existing ones continue
    void Clear();
    bool IsPlaying() const { return m_IsEmitting || !m_Particles.empty(); }
    size_t Count() const { return m_Particles.size(); }

    void Enabled() override;
    void LateUpdate() override;
    Box WorldBounds() const override;
    void Draw(DrawList& list) const override;

  private:
    struct Particle {
        Vector3 position;
        Vector3 velocity;
        float size;
        float age;
        float lifeTime;
    };
    void Begin();
    void Emit();
    float RandomFraction();
    float RandomBetween(Vector2 range);

    std::vector<Particle> m_Particles;
    bool m_IsEmitting = false;
    float m_Elapsed = 0.0f;
    float m_Due = 0.0f;  // number of new particles that are due, including fractions
    Random m_Random;
};

}  // namespace engine
