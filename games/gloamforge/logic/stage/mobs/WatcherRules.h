#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The watcher is calm until somebody stares at it. Then it hunts them, blinking close. Calm ones stroll, blink now and then,
/// and carry earth about. On the far isles some stand there by day and blink away from whoever comes near.
class WatcherRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Made(Mob& w);
    void Think(Mob& w, float dt);
    void Provoked(Mob& w, CraftPlayer* by);
    void ComeByNight();
    void ComeByDay();

    /// No more come in this night.
    void StayAway();

private:
    bool HeldByElder(Mob& w);
    CraftPlayer* StaredAt(Mob& w, float dt);
    void Anger(Mob& w, CraftPlayer& p, bool blinkClose);
    void Hunt(Mob& w, CraftPlayer& prey, float dt);
    bool BlinkTo(Mob& w, const Vec3& around, float min, float max, bool dark);
    void BlinkOnto(Mob& w, const Vec3& feet);
    bool MoveABlock(Mob& w);
    bool MayPut(const Cell& c);
    bool MayTake(const Cell& c);
    std::optional<Vec3> NightSpot();
    int About(bool byDayToo) const;
    void StandByDay(Mob& w);
    std::optional<Vec3> DaySpot(const Mob* w);
    void JoinTheNight();

    static constexpr int WatcherBody = MobKinds::BodyCells(MobKind::Watcher);
    const VoxelPath::Options _hunt{.Avoid = OffLava(), .MaxNodes = 1500, .Near = 1.5f, .BodyHeight = WatcherBody};
    const VoxelPath::Options _stroll{.Avoid = OffLava(), .MaxNodes = 400, .BodyHeight = WatcherBody};
    int _night = 0, _made = 0;
    int _day = 0, _madeByDay = 0;
    bool _outByDay = false;
};

}
