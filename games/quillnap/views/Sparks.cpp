/*
 * Throws and draws short sprays of small models. Throw keeps one record for a whole spray, and
 * Draw works out every grain's place anew from the spray's age and seed, so nothing is moved from
 * frame to frame. LookFrom must come first, for its eye and time serve both.
 */
#include "games/quillnap/views/Sparks.h"

#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/EggArtKit.h"
#include "games/quillnap/views/ViewStage.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr int Salt = 17;
constexpr float Ground = 0.03f;    // nothing sinks below

}

void Sparks::LookFrom(const ViewCone& eye, float time)
{
    _eye = eye.At;
    _time = time;
}

void Sparks::Throw(const Vec3& at, std::span<const Spray> sprays, float range)
{
    const Vec3 way = at - _eye;
    // Compares squares, which spares the root.
    if (glm::dot(way, way) > range * range)
        return;
    for (const Spray& spray : sprays)
    {
        if (spray.Count == 0)
            continue;
        if (_live.size() == Most)
            _live.erase(_live.begin());
        // A fresh seed each time, so two equal sprays scatter differently.
        _live.push_back({at, _time, spray, ++_thrown, &SetOf(spray.Of)});
    }
}

void Sparks::Draw()
{
    std::erase_if(_live, [this](const Live& spray) { return _time - spray.Start > spray.What.Life; });
    for (const Live& spray : _live)
    {
        const float age = _time - spray.Start, part = age / spray.What.Life;
        // Shrinks slowly, then quickly: three quarters of the size is left at half the life,
        // nothing at its end.
        const Vec3 size(spray.What.Size * (1 - part * part));
        for (int i = 0; i < spray.What.Count; ++i)
        {
            const uint32_t hash = ArtHash::Of(spray.Seed, i, Salt);
            // The constant 0.5 gives every grain a lift before the way is normalised.
            const Vec3 way = Normalize(Vec3(ArtHash::Sway(hash, 0), ArtHash::Chance(hash, 1) * 0.9f + 0.5f, ArtHash::Sway(hash, 2)));
            Vec3 at = spray.At + way * (age * spray.What.Speed) + Up * (0.5f * spray.What.Gravity * age * age);
            at.y = std::max(at.y, Ground);
            spray.Set->Add(at, Euler(320 * age, 40.0f * i, 0), size);
        }
    }
}

InstanceSet& Sparks::SetOf(Grain grain)
{
    switch (grain.Look)
    {
    case Grain::Dust: return _stage.Set(_stage.Kit.Puff());
    case Grain::Bubble: return _stage.Set(_stage.Kit.BubbleMesh());
    case Grain::Gear: return _stage.Set(_stage.Kit.GearBitMesh());
    case Grain::Smoke: return _stage.Set(_stage.Kit.SmokeMesh());
    case Grain::Shard: return _stage.Set(_stage.Kit.ShardMesh());
    // A plain colour. Shapes start at 1 << 24, above 0xFFFFFF, so the two can't be confused.
    default: return _stage.Gems(grain.Look);
    }
}

}
