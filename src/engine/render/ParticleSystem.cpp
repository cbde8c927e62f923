/*
 * Emits, moves and draws short-lived pictures. Begin starts emission with a burst; LateUpdate then
 * moves the particles, removes expired ones and emits new ones, and Draw turns the rest into
 * squares that face the camera. Positions and velocities are in world space, so particles don't
 * follow the object once they have started. Stop ends only the emission, while Clear only removes
 * particles.
 */
#include "engine/render/ParticleSystem.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/DrawList.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

constexpr size_t MaxParticles = 4096;  // each has four corners, which are numbered with 16 bits

}  // namespace

FIELDS_OF(ParticleSystem, m_Texture, m_PlaysAtOnce, m_IsLooping, m_IsUnscaled, m_Duration, m_Rate, m_Burst,
          m_LifeTime, m_Speed, m_Size, m_Spread, m_Radius, m_Gravity, m_Growth, m_Color, m_EndColor,
          m_SortingOrder)

void ParticleSystem::Play() {
    Object().VisitBelow<ParticleSystem>([](ParticleSystem& system) { system.Begin(); }, InactiveToo);
}

void ParticleSystem::Begin() {
    m_IsEmitting = true;
    m_Elapsed = m_Due = 0.0f;
    for (int i = 0; i < m_Burst; i++) Emit();
}

void ParticleSystem::Stop() {
    Object().VisitBelow<ParticleSystem>([](ParticleSystem& system) { system.m_IsEmitting = false; },
                                        InactiveToo);
}

void ParticleSystem::Clear() {
    Object().VisitBelow<ParticleSystem>([](ParticleSystem& system) { system.m_Particles.clear(); },
                                        InactiveToo);
}

void ParticleSystem::Enabled() {
    Drawable::Enabled();
    // Begin instead of Play, so that this doesn't start the systems below, whatever their own
    // m_PlaysAtOnce says.
    if (m_PlaysAtOnce) Begin();
}

float ParticleSystem::RandomFraction() {
    return 0.5f + 0.5f * m_Random.Next();
}

float ParticleSystem::RandomBetween(Vector2 range) {
    return LerpUnclamped(range.x, range.y, RandomFraction());
}

void ParticleSystem::Emit() {
    // At the limit, a new particle is dropped, not postponed: LateUpdate still subtracts it from
    // m_Due.
    if (m_Particles.size() >= MaxParticles) return;
    const Transform& pose = GetTransform();
    const float turn = m_Random.Next() * m_Spread * DegreesToRadians;
    const float angle = RandomFraction() * 2.0f * Pi;
    const Vector3 start = Vector3(Cos(angle), Sin(angle)) * (m_Radius * RandomFraction());
    const Vector3 direction = pose.DirectionToWorld({Sin(turn), Cos(turn)});
    m_Particles.push_back({pose.PointToWorld(start), direction * RandomBetween(m_Speed),
                           RandomBetween(m_Size), 0.0f, RandomBetween(m_LifeTime)});
}

void ParticleSystem::LateUpdate() {
    const float seconds = m_IsUnscaled ? Time::UnscaledFrameTime() : Time::FrameTime();
    for (Particle& particle : m_Particles) {
        particle.age += seconds;
        particle.velocity.y -= 9.81f * m_Gravity * seconds;
        particle.position += particle.velocity * seconds;
    }
    // Before new particles are emitted, so that these stay at their start with age 0 until the
    // next update.
    std::erase_if(m_Particles, [](const Particle& particle) { return particle.age >= particle.lifeTime; });
    if (!m_IsEmitting) return;
    m_Elapsed += seconds;
    // The fraction is carried over. With a rate of 10 and frames of 0.016 s, each frame adds 0.16,
    // so the seventh reaches 1.12, emits one particle and leaves 0.12.
    for (m_Due += m_Rate * seconds; m_Due >= 1.0f; m_Due -= 1.0f) Emit();
    if (m_Elapsed >= m_Duration && !m_IsLooping) m_IsEmitting = false;
}

Box ParticleSystem::WorldBounds() const {
    Box box{GetTransform().Position(), {}};
    for (const Particle& particle : m_Particles) box.Include(particle.position);
    // The box holds only the centers so far, so this adds room for the squares. A growth below 1
    // doesn't count, because particles start at their full size.
    box.Expand(2.0f * m_Size.y * std::max(m_Growth, 1.0f));
    return box;
}

void ParticleSystem::Draw(DrawList& list) const {
    if (m_Particles.empty()) return;
    const Transform& view = list.GetCamera().GetTransform();
    const Vector3 right = view.Right(), up = view.Up();
    std::vector<WorldVertex> vertices;
    std::vector<uint16_t> indices;
    for (const Particle& particle : m_Particles) {
        const float fraction = particle.age / particle.lifeTime;
        const float half = particle.size * LerpUnclamped(1.0f, m_Growth, fraction) / 2.0f;
        const Color color = Lerp(m_Color, m_EndColor, fraction);
        const auto first = static_cast<uint16_t>(vertices.size());
        for (const Vector2 corner :
             {Vector2(0.0f, 0.0f), Vector2(1.0f, 0.0f), Vector2(1.0f, 1.0f), Vector2(0.0f, 1.0f)}) {
            // Moves the corner from 0..1 to -half..half: with a half of 0.1, (1, 0) becomes (0.1,
            // -0.1).
            const Vector2 side = (corner * 2.0f - Vector2(1.0f, 1.0f)) * half;
            vertices.push_back({particle.position + right * side.x + up * side.y, corner, color});
        }
        // Two triangles share the diagonal from corner 0 to 2. The second particle's indices are
        // 4, 5, 6, 4, 6, 7.
        for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(static_cast<uint16_t>(first + corner));
    }
    list.AddTriangles(m_Texture.get(), {m_SortingOrder, GetTransform().Position()}, vertices.data(),
                      vertices.size(), indices.data(), indices.size());
}

}  // namespace engine
