#pragma once

#include "games/quillnap/logic/events/RiftFight.h"
#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The rift: a warning, a boss that rises, a fight of three phases, and pay by damage done. The attacks here are the
/// Overlord's; the Mech has its own.
class RiftFeature final : public RoomFeature, public RiftFight
{
public:
    using RoomFeature::RoomFeature;

    void StartClock(double now) { NextAt = now + RiftSchedule::WarningAt(0); }
    void Tick();
    RiftBoss NextBoss() const { return _nextBoss.value_or(BossRules::Of(Number + 1)); }
    /// The open arena in this biome with the room that guardians leave around it.
    std::optional<RiftArena> KeepOut(int biome) const;
    bool InArena(const SimPlayer& p) const;
    bool FightsInArena(const SimPlayer& p) const;
    /// What every strike of a boss does to anyone it hits.
    void StrikeDown(SimPlayer& p, const Telegraph& telegraph, double stunSeconds, float knockMetres);
    /// All parts of the boss are broken.
    void AdvancePhase();

    bool DebugNow(std::optional<RiftBoss> boss = {});

    double NextAt = 0.0;    ///< when the next one is due

private:
    int BiomeForAll() const;
    bool Warn();
    void Rise();
    void BeginFight();
    void Fight();
    SimPlayer* NearestInArena();
    SimPlayer* Quarry();
    void Strike(const Telegraph& telegraph);
    void Fail();
    void Close(RiftStage stage);
    void Win();

    std::optional<RiftBoss> _nextBoss;    ///< chosen by a test
};

}
