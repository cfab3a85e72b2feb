#pragma once

#include "games/quillnap/bot/jobs/Dodge.h"
#include "games/quillnap/bot/jobs/JobFamily.h"
#include "games/quillnap/logic/map/Sight.h"

namespace Zuvo::Games::Quillnap
{

/// What is shot from a distance: drones of a raid, pumpkin heads, a pet's crates. The bot finds a stand that sees the target, shoots,
/// moves when it no longer sees it, and lets be what it can't bring down.
///
/// Drones zap and heads jump: it steps out of their way whatever else it is doing.
class Hunting final : public JobFamily
{
public:
    explicit Hunting(EggBotBrain& brain) : JobFamily(brain) {}

    bool DronesNow();
    void DronesAct();
    bool HeadsNow();
    void HeadsAct();
    bool CrateNow();
    bool CrateStill() const;
    void CrateAct();

    /// Before each frame's job. True when it steps aside.
    bool StepAside() { return ZapDodge() || LungeDodge(); }

private:
    /// The one that it shoots at.
    struct Quarry
    {
        int Index = -1;
        double Since = 0.0;
        Vec3 Stand = Zero;
        bool Moving = false;
        std::optional<double> HiddenSince;
        std::array<double, 16> SkipUntil{};
    };
    struct Rules
    {
        Job What;
        std::string_view Name;
        int FirstTarget;                ///< The first of its `SlingTargets`.
        float Near, Far;                ///< Metres, from where it shoots.
        double GiveUpAfter, SkipFor;    ///< Seconds.
    };
    struct Choice
    {
        int Index = -1;
        Vec3 Stand = Zero;
        float Cost = std::numeric_limits<float>::infinity();
    };
    static const Rules Drones, Heads, Crates;

    void Choose(Quarry& quarry, const Rules& rules, const Choice& choice, std::string why);
    /// A frame of it: from here, or on the way to a better stand.
    template <typename FindStand>
    void Shoot(Quarry& quarry, const Rules& rules, const Vec3& aim, const FindStand& findStand);
    void Skip(Quarry& quarry, const Rules& rules, std::string_view why);
    /// The first place around a target, beginning on the bot's side.
    template <typename IsGood>
    std::optional<Vec3> FirstStand(const Vec3& target, float radius, const IsGood& isGood) const;
    /// Free ground that the bot may enter.
    bool IsGround(const Vec3& p) const;
    bool Sees(const Vec3& from, const Vec3& to) const { return _sight.Clear(from, to); }

    std::optional<Vec3> DroneStand(int drone) const;
    bool IsUnderOther(const Vec3& p, int drone, float range) const;
    bool SomeoneOnIt(const Vec3& ground) const;
    std::optional<Vec3> HeadStand(int head) const;
    std::optional<Vec3> CrateStand(int crate) const;

    bool ZapDodge();
    bool LungeDodge();
    /// A place a few steps away, rather ahead than back. Where none is safe, it is `keep` metres from the danger.
    template <typename IsSafe>
    Vec3 NearestSafe(const Vec3& danger, float firstStep, float keep, const IsSafe& isSafe) const;

    const PropSight _sight;
    Quarry _drone, _head, _crate;
    int _raid = -1, _dronesBefore = 0;    ///< The raid, and how many drones the bot had downed before it.
    double _whyNotAt = 0.0;
    Dodge _zap, _lunge;
};

}
