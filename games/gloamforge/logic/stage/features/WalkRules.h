#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// How creatures get about: they stand on whole cells, step up one, drop a little, and follow ways that were searched for them.
class WalkRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Settle(Mob& m, float dt);
    /// The nearest height to stand at in a column, or −1.
    int StandingNear(int x, int aroundY, int z, int height, int range) const;
    bool SolidIn(int x, int z, int lo, int hi) const;
    /// The height at which a body steps from its cell into the next column, or −1.
    int StepInto(const Cell& from, int x, int z, int tall, bool hop) const;
    static void Face(Mob& m, const Vec3& at);
    bool Follow(Mob& m, float dt, const CellRule& avoid, float speedScale);
    bool FindWay(Mob& m, const Cell& goal, const VoxelPath::Options& route);
    /// Whether it moved along a way that was found. Else it goes straight on as far as it can.
    bool ChaseAfter(Mob& m, const Vec3& goalFeet, float dt, const VoxelPath::Options& route);
    void WanderAbout(Mob& m, float dt, const VoxelPath::Options& route, float speedScale, SimRandom& rng);
    /// A random point beside another: draws an angle, then a distance.
    static Vec3 Around(const Vec3& center, SimRandom& rng, float min, float max);
    bool Climb(Mob& m, const Vec3& target, float dt, const CellRule& avoid, float speed, int maxUp);
    bool Flee(Mob& m, const Vec3& from, float dt, const CellRule& avoid, float speed, std::span<const float> veers);
    bool KeepsOutOfLava(const Cell& feet) const;
    static Vec3 Toward(const Vec3& center, float angle, float distance)
    {
        return {center.x + std::cos(angle) * distance, center.y, center.z + std::sin(angle) * distance};
    }

    // What they won't enter, and the ways of those who hunt on foot
    const CellRule KeepsToTheDark = InTheDark(), KeepsOffLava = OffLava();
    const VoxelPath::Options HuntPath{.Avoid = KeepsToTheDark, .MaxNodes = 1500, .Near = 1.0f};
    const VoxelPath::Options StrollPath{.Avoid = KeepsToTheDark, .MaxNodes = 400};

private:
    bool Cornered(int fromX, int fromZ, int x, int z, int lo, int hi) const;
    bool Steer(Mob& m, const Vec3& target, float dt, const CellRule& avoid, float speed);
    static float LandOn(const Mob& m, int y);
    float GroundSpeed(const Vec3& feet) const { return Bodies::GroundSpeedAt(Gen.World, feet, false); }
};

}
