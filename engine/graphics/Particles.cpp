#include "engine/graphics/Particles.h"

#include <algorithm>
#include <limits>

#include "engine/graphics/DrawList.h"
#include "engine/world/World.h"

namespace Zuvo
{

namespace
{

constexpr float GravityPull = 9.81f;
constexpr float LongestStep = 0.1f;       // after a pause they go on where they were
constexpr float LookAheadTime = 0.13f;    // for those that fly in curves; longer than any step
constexpr float RestBelow = 0.4f;         // m/s after a bounce: it stays where it lies

}

ParticleSystem::ParticleSystem()
{
    Casting = ShadowCasting::Off;
    ReceivesShadows = false;
}

ParticleSystem::ParticleSystem(ParticleSettings settings) : ParticleSystem()
{
    Settings = std::move(settings);
}

void ParticleSystem::Emit(const Vec3& at, int count)
{
    for (int i = 0; i < count; ++i)
        Add(at);
}

void ParticleSystem::Clear()
{
    _particles.clear();
}

void ParticleSystem::Add(const Vec3& at)
{
    if (Count() >= Settings.Max)
        return;
    Random& random = Random::Shared();
    Particle p;
    Vec3 way = random.InsideUnitBall();
    p.Position = at;
    if (Settings.Shape == ParticleShape::Sphere)
        p.Position += way * Settings.Radius;
    else if (Settings.Shape == ParticleShape::Box)
        p.Position += Owner().Rotation() * VectorRange(Settings.Box * -0.5f, Settings.Box * 0.5f).Pick(random);
    p.Velocity = Normalize(way) * Settings.Speed.Pick(random);
    p.Drift = Settings.Drift.Pick(random);
    p.Lifetime = std::max(Settings.Lifetime.Pick(random), 0.01f);
    p.Size = Settings.Size.Pick(random);
    p.Angles = Settings.Rotation.Pick(random);
    p.Spin = Settings.Spin.Pick(random);
    _particles.push_back(p);
}

void ParticleSystem::Update()
{
    if (!_begun)
    {
        _begun = true;
        _particles.reserve(static_cast<size_t>(std::clamp(Settings.Max, 0, 10000)));
        Emit(Owner().Position(), Settings.Burst);
        if (Settings.Prewarm)
            for (float time = 0.0f; time < Settings.Lifetime.Max; time += LongestStep)
                Step(LongestStep);
    }
    Step(std::min(static_cast<float>(InWorld().FrameSeconds()), LongestStep));
}

void ParticleSystem::Step(float dt)
{
    for (size_t i = 0; i < _particles.size();)
    {
        if (Move(_particles[i], dt))
            ++i;
        else
        {
            _particles[i] = _particles.back();
            _particles.pop_back();
        }
    }
    if (!_over)
        Release(dt);
}

void ParticleSystem::Release(float dt)
{
    _age += dt;
    if (_age >= Settings.Duration)
    {
        _over = !Settings.Loop;
        if (_over)
            return;
        _age -= Settings.Duration;
        Emit(Owner().Position(), Settings.Burst);
    }
    _owed += Settings.Rate * dt;
    const int whole = static_cast<int>(_owed);
    _owed -= static_cast<float>(whole);
    Emit(Owner().Position(), whole);
}

bool ParticleSystem::Move(Particle& p, float dt) const
{
    if (Settings.Collides && Obstacles && p.Age + dt > p.SeenUntil && !p.Rests)
        LookAhead(p);
    p.Age += dt;
    if (p.Age >= p.Lifetime)
        return false;
    if (p.Rests)
        return true;

    const float pull = Settings.Gravity * GravityPull * dt;
    p.Position.y += pull * dt * 0.5f;    // exactly the curve that was looked along
    p.Velocity.y -= pull;
    if (const float speed = glm::length(p.Velocity); Settings.SpeedLimit > 0.0f && speed > Settings.SpeedLimit)
    {
        const float kept = std::pow(1.0f - Clamp01(Settings.Dampen), dt * 60.0f);
        p.Velocity *= (Settings.SpeedLimit + (speed - Settings.SpeedLimit) * kept) / speed;
    }
    p.Position += (p.Velocity + p.Drift) * dt;
    p.Angles += p.Spin * dt;

    if (p.Ahead && p.Age >= p.Contact)
    {
        if (Settings.DiesOnContact)
            return false;
        p.Position = p.Ahead->Point + p.Ahead->Normal * (p.Size * 0.25f);
        p.Velocity -= p.Ahead->Normal * (glm::dot(p.Velocity, p.Ahead->Normal) * (1.0f + Settings.Bounce));
        p.Velocity *= 1.0f - Settings.CollisionDampen;
        p.Rests = glm::length(p.Velocity) < RestBelow;
        p.SeenUntil = p.Age;
        p.Ahead.reset();
    }
    return true;
}

void ParticleSystem::LookAhead(Particle& p) const
{
    // A straight way needs one look for a whole life: that is what makes rain cheap.
    const bool straight = Settings.Gravity == 0.0f && Settings.SpeedLimit == 0.0f;
    const float time = straight ? p.Lifetime - p.Age : LookAheadTime;
    const Vec3 way = (p.Velocity + p.Drift) * time - Up * (0.5f * Settings.Gravity * GravityPull * time * time);
    const float length = glm::length(way);
    p.SeenUntil = straight ? std::numeric_limits<float>::max() : p.Age + time;
    p.Ahead = length > 0.0f ? Obstacles(p.Position, p.Position + way) : std::nullopt;
    if (p.Ahead)
        p.Contact = p.Age + time * std::min(glm::distance(p.Ahead->Point, p.Position) / length, 1.0f);
}

float ParticleSystem::SizeAt(float life) const
{
    const std::vector<CurveKey>& keys = Settings.SizeCurve;
    if (keys.empty())
        return 1.0f;
    const auto next = std::find_if(keys.begin(), keys.end(), [life](const CurveKey& key) { return key.Time > life; });
    if (next == keys.begin())
        return next->Value;
    const CurveKey& last = *(next - 1);
    return next == keys.end() ? last.Value : SmoothStep(last.Value, next->Value, (life - last.Time) / (next->Time - last.Time));
}

void ParticleSystem::Collect(DrawList& list, const View& view)
{
    if (_particles.empty() || Materials.empty())
        return;
    const bool solid = Settings.Look == ParticleLook::Mesh;
    _places.clear();
    for (const Particle& p : _particles)
    {
        const float size = p.Size * SizeAt(p.Age / p.Lifetime);
        if (glm::distance(p.Position, view.Position) < Settings.HiddenWithin)
            continue;
        if (solid)
        {
            _places.push_back(Compose(p.Position, Euler(p.Angles), Vec3(size)));
            continue;
        }
        Vec3 right = view.Right * size, up = view.Up * size, center = p.Position;
        if (Settings.Look == ParticleLook::Stretched)
        {
            const Vec3 motion = p.Velocity + p.Drift, way = Normalize(motion);
            if (const Vec3 side = Normalize(glm::cross(view.Position - p.Position, way)); side != Zero)
            {
                right = side * size;
                up = way * (size * Settings.StretchLength + glm::length(motion) * Settings.StretchBySpeed);
                center -= up * 0.5f;
            }
        }
        _places.push_back(Mat4(Vec4(right, 0.0f), Vec4(up, 0.0f), Vec4(glm::cross(right, up), 0.0f), Vec4(center, 1.0f)));
    }
    const std::shared_ptr<Zuvo::Mesh>& shape = !solid ? UnitMesh::Quad() : Mesh ? Mesh : UnitMesh::Cube();
    list.AddCopies({*shape, Materials, WorldBounds(), this, ReceivesShadows}, _places);
}

Bounds ParticleSystem::FindWorldBounds() const
{
    Bounds bounds;
    float reach = 0.0f;
    for (const Particle& p : _particles)
    {
        bounds.Grow(p.Position);
        reach = std::max(reach, p.Size);
    }
    if (Settings.Look == ParticleLook::Stretched)
        reach = reach * std::max(Settings.StretchLength, 1.0f) + 1.0f;
    bounds.Min -= Vec3(reach);
    bounds.Max += Vec3(reach);
    return bounds;
}

uint64_t ParticleSystem::ShapeVersion() const
{
    static uint64_t asked = 0;
    return ++asked;
}

}
