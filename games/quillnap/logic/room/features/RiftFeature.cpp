/*
 * Runs the rift as a chain of stages: warning, rising, fight, then won or failed, and a reset
 * after a short wait. Tick moves the chain by the times that Warn and BeginFight set, but the
 * phases of the fight move only when AdvancePhase is called for broken parts. In the fight the
 * boss turns to its quarry and announces strikes as telegraphs, which land later on whoever is
 * still within them. Damage is kept per user id until the end, because both the pay and the
 * closing events are worked out from it.
 */
#include "games/quillnap/logic/room/features/RiftFeature.h"

#include "games/quillnap/logic/events/MechRules.h"
#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

void RiftFeature::Tick()
{
    // The due time moves on whether or not a rift could open, so one that falls into an open rift
    // or an empty room is skipped.
    for (; Room.Now >= NextAt; NextAt += RiftSchedule::Rounds::EverySeconds)
        if (!Open())
            Warn();

    switch (Stage)
    {
    case RiftStage::None: break;
    case RiftStage::Warning:
        if (Room.Now >= RisesAt)
            Rise();
        break;
    case RiftStage::Rising:
        if (Room.Now >= FightFrom)
            BeginFight();
        break;
    // The time limit comes first, so on the tick that reaches EndsBy no further strike lands.
    case RiftStage::Fight: Room.Now >= EndsBy ? Fail() : Fight(); break;
    case RiftStage::Won:
    case RiftStage::Failed:
        if (Room.Now >= ClosedAt + RiftSchedule::CloseSeconds)
            Reset();
        break;
    }
}

/// The deepest one that every person can reach; without people, every bot. -1 when nobody is here.
int RiftFeature::BiomeForAll() const
{
    // Both lowest values start at -1 for nobody. People open to 3 and 5 with a bot at 1 give 3;
    // without the people it is 1. With nobody the -1 passes through the cap below and Warn gives
    // up.
    int ofPeople = -1, ofAll = -1;
    const auto lower = [](int& lowest, int open) { lowest = lowest < 0 ? open : std::min(lowest, open); };
    for (const SimPlayer& p : Room.Players)
    {
        if (p.Away || p.Loading)
            continue;
        lower(ofAll, p.OpenTo());
        if (p.IsPerson)
            lower(ofPeople, p.OpenTo());
    }
    return std::min(ofPeople >= 0 ? ofPeople : ofAll, ValleyLayout::BiomeCount - 1);
}

bool RiftFeature::Warn()
{
    const int biome = BiomeForAll();
    if (biome < 0)
        return false;
    Reset();
    // NextBoss looks at Number + 1, so it is asked before Number goes up. The chosen boss is
    // cleared afterwards and so serves one rift.
    Boss = NextBoss();
    ++Number;
    _nextBoss.reset();
    Biome = biome;
    Arena = Layout.ArenaOf(biome);
    Position = Arena.Centre;
    Yaw = 180.0f;
    Stage = RiftStage::Warning;
    WarnedAt = Room.Now;
    RisesAt = Room.Now + RiftSchedule::WarningSeconds;
    FightFrom = RisesAt + RiftSchedule::RiseSeconds;
    // The limit runs from the rise, so the seconds spent rising are part of FightSeconds.
    EndsBy = RisesAt + RiftSchedule::FightSeconds;
    ++Room.Totals.Rifts;
    Room.Emit<SimEventKind::RiftWarned>({.At = Biome, .Rift = Number, .UntilRise = RisesAt - Room.Now, .Who = Boss});
    return true;
}

void RiftFeature::Rise()
{
    int fighters = 0;
    for (const SimPlayer& p : Room.Players)
        if (FightsInArena(p))
        {
            Join(p.UserId);
            ++fighters;
        }
    // An empty arena counts as one fighter, so the health is scaled for at least one.
    Fighters = std::max(1, fighters);
    HpScale = RiftRules::HpScale(Fighters);
    for (int part = 0; part < RiftRules::PartCount; ++part)
        Hp[part] = MaxHp[part] = BossRules::BaseHp(Boss, part) * HpScale;
    Stage = RiftStage::Rising;
    // With nobody in the arena the boss keeps the direction that Warn gave it.
    if (const SimPlayer* nearest = NearestInArena())
        Yaw = RiftRules::YawTo(Position, nearest->Position);
    Room.Emit<SimEventKind::RiftOpened>({.At = Biome, .Fighters = Fighters, .Left = EndsBy - Room.Now, .Who = Boss});
}

void RiftFeature::BeginFight()
{
    Stage = RiftStage::Fight;
    Phase = 1;
    NextSlamAt = Room.Now + (Mech() ? MechRules::FirstRocket : RiftRules::FirstSlam);
    NextSweepAt = std::numeric_limits<double>::infinity();    // from the second phase on
    Room.Emit<SimEventKind::RiftPhase>({.At = Biome, .Now = Phase, .Who = Boss});
}

bool RiftFeature::FightsInArena(const SimPlayer& p) const { return !p.Away && Arena.Contains(p.Position, 0.0f); }

SimPlayer* RiftFeature::NearestInArena()
{
    SimPlayer* nearest = nullptr;
    const auto distance = [&](const SimPlayer& p) { return Flat::DistanceXZ(p.Position, Position); };
    // On equal distance the one earlier in Players stays.
    for (SimPlayer& p : Room.Players)
        if (FightsInArena(p) && (!nearest || distance(p) < distance(*nearest)))
            nearest = &p;
    return nearest;
}

/// The boss turns on whoever hurt it most of late, else on the nearest.
SimPlayer* RiftFeature::Quarry()
{
    // The filter passes only those who are in the room and inside the arena, so an attacker who
    // ran off or went away is passed over. An empty id means that no one qualified.
    const std::string worst = TopRecent(Room.Now, [this](const std::string& userId) {
        const SimPlayer* p = Room.Find(userId);
        return p && FightsInArena(*p);
    });
    return worst.empty() ? NearestInArena() : Room.Find(worst);
}

void RiftFeature::Fight()
{
    SimPlayer* quarry = Quarry();
    if (quarry)
    {
        QuarryUserId = quarry->UserId;
        Yaw = RiftRules::YawTo(Position, quarry->Position);
    }
    else
        QuarryUserId.clear();
    if (Mech())
        return Room.Mech.Fight(quarry);

    // Walks backwards so that erasing shifts only entries already looked at. The telegraph is
    // moved out first, since Strike needs it after its place in the list is gone.
    for (size_t i = Telegraphs.size(); i-- > 0;)
        if (Room.Now >= Telegraphs[i].HitAt)
        {
            const Telegraph landed = std::move(Telegraphs[i]);
            Telegraphs.erase(Telegraphs.begin() + i);
            Strike(landed);
        }
    // The slam's clock runs on without a quarry, so no slams pile up for the next one to enter.
    // HitAt counts from now, which leaves the full warning even when the slam itself is late.
    for (; Room.Now >= NextSlamAt; NextSlamAt += RiftRules::SlamEvery)
        if (quarry)
            Telegraphs.push_back({.Kind = TelegraphKind::Slam,
                                  .Middle = Flat::OnGround(quarry->Position),
                                  .Radius = RiftRules::SlamRadius,
                                  .HitAt = Room.Now + RiftRules::SlamWarning,
                                  .Target = quarry->UserId});
    for (; Phase >= 2 && Room.Now >= NextSweepAt; NextSweepAt += RiftRules::SweepEvery)
        Telegraphs.push_back({.Kind = TelegraphKind::Sweep,
                              .Middle = Position,
                              .Radius = RiftRules::SweepRadius,
                              .HitAt = Room.Now + RiftRules::SweepWarning});
}

void RiftFeature::Strike(const Telegraph& telegraph)
{
    ++(telegraph.Kind == TelegraphKind::Slam ? Room.Totals.Slams : Room.Totals.Sweeps);
    // Goes by distance to the telegraph's middle alone, edge included. Someone who has left the
    // arena but stands within the radius is hit as well.
    for (SimPlayer& p : Room.Players)
        if (!p.Away && Flat::DistanceXZ(p.Position, telegraph.Middle) <= telegraph.Radius)
            StrikeDown(p, telegraph, RiftRules::StunSeconds, RiftRules::KnockMetres);
}

/// What every strike of a boss does to anyone it hits.
void RiftFeature::StrikeDown(SimPlayer& p, const Telegraph& telegraph, double stunSeconds, float knockMetres)
{
    p.Stun(Room.Now + stunSeconds);
    // Zero metres means a strike that stuns without pushing.
    if (knockMetres > 0.0f)
        p.SetKnock(RiftRules::KnockAway(p.Position, telegraph.Middle, Position, knockMetres));
    ++Room.Totals.Stuns;
    Room.Emit<SimEventKind::Slammed>(p.UserId, {.At = Biome, .By = telegraph.Kind, .Spot = telegraph.Middle});
    Room.Riding.Unseat(p, UnseatCause::Strike, true);
}

void RiftFeature::Fail()
{
    Close(RiftStage::Failed);
    ++(Mech() ? Room.Totals.MechsFailed : Room.Totals.RiftsFailed);
    if (Mech())
        Room.Emit<SimEventKind::MechFailed>({.At = Biome, .Total = TotalDamage()});
    else
        Room.Emit<SimEventKind::RiftFailed>({.At = Biome, .Total = TotalDamage()});
}

void RiftFeature::Close(RiftStage stage)
{
    // Pending telegraphs are dropped so that none outlives the fight. Damage and Biome stay,
    // because Win and Fail read them after this call.
    Stage = stage;
    ClosedAt = Room.Now;
    Telegraphs.clear();
}

/// Everybody who did damage and is still here is paid by their share.
void RiftFeature::Win()
{
    Close(RiftStage::Won);
    ++(Mech() ? Room.Totals.MechsWon : Room.Totals.RiftsWon);
    const double total = TotalDamage();
    int paid = 0;
    for (const auto& [userId, damage] : Damage)
    {
        // Those who did no damage or left the room get nothing, but what a leaver did stays in the
        // total. With damage of 60, 30 and 10 and the last one gone, the shares paid are 0.6 and
        // 0.3.
        SimPlayer* p = damage > 0.0 ? Room.Find(userId) : nullptr;
        if (!p)
            continue;
        ++paid;
        BossPayFeature::Winnings pay{.Share = damage / total, .Biome = Biome, .Mech = Mech()};
        if (pay.Mech)
        {
            pay.Samples = MechRules::Samples(pay.Share);
            pay.Divine = Room.Mech.DropsDivine() && p->IsPerson;
        }
        else
            pay.Tokens = RiftRules::Tokens(pay.Share);
        Room.BossPay.Pay(*p, pay);
    }
    if (Mech())
        Room.Emit<SimEventKind::MechWon>({.At = Biome, .Paid = paid, .Total = total});
    else
        Room.Emit<SimEventKind::RiftWon>({.At = Biome, .Paid = paid, .Total = total});
}

std::optional<RiftArena> RiftFeature::KeepOut(int biome) const
{
    if (!Open() || Biome != biome)
        return std::nullopt;
    // Widens a copy, so the circle that decides who fights is unchanged.
    RiftArena around = Arena;
    around.Radius += RiftRules::GuardianMargin;
    return around;
}

// Wider than FightsInArena by ReachSlack and true only while the rift is open. It judges requests
// such as mounting and firing, and does not look at Away.
bool RiftFeature::InArena(const SimPlayer& p) const { return Open() && Arena.Contains(p.Position, ReachSlack); }

bool RiftFeature::DebugNow(std::optional<RiftBoss> boss)
{
    if (Open() || !Room.Started)
        return false;
    // If nobody is here Warn fails and the choice stays, so it decides the next rift that does
    // open.
    if (boss)
        _nextBoss = boss;
    return Warn();
}

void RiftFeature::AdvancePhase()
{
    // Breaking the parts in phase 3 wins. Going from 1 to 2 sets the sweep's clock, which was at
    // infinity until then; going from 2 to 3 leaves it running.
    if (Phase >= 3)
        return Win();
    if (++Phase == 2)
        NextSweepAt = Room.Now + RiftRules::FirstSweep;    // the Mech's first beam as well
    Room.Emit<SimEventKind::RiftPhase>({.At = Biome, .Now = Phase, .Who = Boss});
}

}
