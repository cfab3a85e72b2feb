#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "base/Random.h"
#include "engine/graphics/Renderer.h"

namespace Zuvo
{

/// Each particle draws its own value between the two.
struct FloatRange
{
    float Min = 0.0f, Max = 0.0f;

    constexpr FloatRange(float value = 0.0f) : Min(value), Max(value) {}
    constexpr FloatRange(float min, float max) : Min(min), Max(max) {}
    float Pick(Random& random) const { return random.Range(Min, Max); }
};

struct VectorRange
{
    Vec3 Min{0.0f}, Max{0.0f};

    VectorRange(const Vec3& value = Zero) : Min(value), Max(value) {}
    VectorRange(const Vec3& min, const Vec3& max) : Min(min), Max(max) {}
    Vec3 Pick(Random& random) const
    {
        return {random.Range(Min.x, Max.x), random.Range(Min.y, Max.y), random.Range(Min.z, Max.z)};
    }
};

struct CurveKey
{
    float Time = 0.0f;     ///< 0 at birth, 1 at the end of life.
    float Value = 0.0f;
};

enum class ParticleShape : uint8_t
{
    Point,
    Sphere,    ///< Anywhere inside it; they start outward.
    Box        ///< Anywhere inside it; they start in any direction.
};

enum class ParticleLook : uint8_t
{
    Billboard,    ///< A quad that faces the camera.
    Stretched,    ///< A quad drawn out along its motion: rain.
    Mesh
};

/// How a system's particles come, move and go. Metres and seconds; a range is drawn anew for each particle.
struct ParticleSettings
{
    int Max = 1000;                   ///< Beyond it new ones are silently dropped.
    float Rate = 0.0f;                ///< New ones a second. Change it any time; 0 stops the flow.
    int Burst = 0;                    ///< How many come at once when the system begins, and again each `Duration` while it loops.
    float Duration = 5.0f;
    bool Loop = true;                 ///< Otherwise nothing new comes after `Duration`.
    bool Prewarm = false;             ///< Begins as if it had been running for a whole life.

    ParticleShape Shape = ParticleShape::Sphere;
    float Radius = 1.0f;              ///< Sphere.
    Vec3 Box{1.0f};                   ///< Side lengths.

    FloatRange Lifetime = 5.0f;
    FloatRange Speed = 0.0f;          ///< At the start, along the shape's direction.
    FloatRange Size = 1.0f;
    VectorRange Rotation;             ///< At the start, degrees about each axis. Meshes only.
    VectorRange Spin;                 ///< Degrees a second about each axis. Meshes only.

    float Gravity = 0.0f;               ///< Times 9.81 m/s² downward; negative rises.
    VectorRange Drift;                  ///< Velocity in the world that is added to its own, all its life.
    std::vector<CurveKey> SizeCurve;    ///< Times `Size`, over its life, smooth between keys. None: always 1.
    float SpeedLimit = 0.0f;            ///< Faster ones are slowed toward it; 0 is no limit.
    float Dampen = 0.0f;                ///< Share of the excess that goes in 1/60 s.

    bool Collides = false;            ///< With what `ParticleSystem::Obstacles` finds.
    float Bounce = 0.0f;              ///< Share of the speed into a surface that comes back.
    float CollisionDampen = 0.0f;     ///< Share of all speed lost at each contact.
    bool DiesOnContact = false;

    ParticleLook Look = ParticleLook::Billboard;
    float StretchBySpeed = 0.0f;      ///< Stretched: length for each m/s, in metres.
    float StretchLength = 1.0f;       ///< Stretched: length in sizes.
    float HiddenWithin = 0.0f;        ///< Metres from the camera: right in front of it, a spark looks like a plank.
};

/// Many small things that live for a moment. They move in the world: an emitter that wanders off leaves them where they are.
/// `Materials[0]` draws them. They throw and take no shadows.
class ParticleSystem final : public Renderer
{
public:
    ParticleSystem();
    explicit ParticleSystem(ParticleSettings settings);

    ParticleSettings Settings;
    std::shared_ptr<Zuvo::Mesh> Mesh;    ///< For ParticleLook::Mesh; none: the unit cube.

    /// Emits `count` particles now, around a point in the world, each offset by the shape.
    void Emit(const Vec3& at, int count);
    void Clear();
    int Count() const { return static_cast<int>(_particles.size()); }

    struct Obstacle
    {
        Vec3 Point{0.0f};
        Vec3 Normal{0.0f, 1.0f, 0.0f};
    };
    /// The first solid thing on a way, for `Collides`. Set once, by whoever knows the colliders; without it nothing collides.
    static inline std::function<std::optional<Obstacle>(const Vec3& from, const Vec3& to)> Obstacles;

    void Update() override;
    void Collect(DrawList& list, const View& view) override;

protected:
    Bounds FindWorldBounds() const override;
    uint64_t ShapeVersion() const override;

private:
    struct Particle
    {
        Vec3 Position{0.0f};
        Vec3 Velocity{0.0f};
        Vec3 Drift{0.0f};
        Vec3 Angles{0.0f};
        Vec3 Spin{0.0f};
        float Age = 0.0f;
        float Lifetime = 0.0f;
        float Size = 0.0f;
        bool Rests = false;

        // Ways are searched for obstacles some time ahead, not anew in each frame.
        float SeenUntil = 0.0f;    // this age
        float Contact = 0.0f;      // at this age, when there is an obstacle
        std::optional<Obstacle> Ahead;
    };

    void Add(const Vec3& at);
    void Release(float dt);
    void Step(float dt);
    bool Move(Particle& particle, float dt) const;
    void LookAhead(Particle& particle) const;
    float SizeAt(float life) const;

    std::vector<Particle> _particles;
    std::vector<Mat4> _places;
    float _age = 0.0f;     // of the system, since its last burst
    float _owed = 0.0f;    // particles, of which the whole ones come next
    bool _begun = false;
    bool _over = false;
};

}
