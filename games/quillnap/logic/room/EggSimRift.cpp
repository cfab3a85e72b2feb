// The rift: a warning, a boss that rises, a fight of three phases, and pay by damage done. The attacks here are the
// Overlord's; the Mech fights in EggSimMech.cpp. What shots do to either stands in EggSimSling.cpp.

#include "games/quillnap/logic/events/MechRules.h"
#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

void EggSim::StepRift()
{
    // A time that comes due while a rift is open, or while RiftBiome finds nobody, is spent and
    // not put off.
    for (; Now >= NextRiftAt; NextRiftAt += RiftSchedule::Rounds::EverySeconds)
        if (!Rift.Open())
            StartRift();

    switch (Rift.Stage)
    {
    case RiftStage::None: break;
    case RiftStage::Warning:
        if (Now >= Rift.RisesAt)
            Rise();
        break;
    case RiftStage::Rising:
        if (Now >= Rift.FightFrom)
            BeginFight();
        break;
    // The deadline is tested first, so a fight that has run out lands no further strike.
    case RiftStage::Fight: Now >= Rift.EndsBy ? FailRift() : StepFight(); break;
    case RiftStage::Won:
    case RiftStage::Failed:
        if (Now >= Rift.ClosedAt + RiftSchedule::CloseSeconds)
            Rift.Reset();
        break;
    }
}

/// The deepest one that every person can reach; without people, every bot. -1 when nobody is here.
int EggSim::RiftBiome() const
{
    int ofPeople = -1, ofAll = -1;
    // A negative value means nothing seen yet. With people open to 4 and 2 and a bot open to 0,
    // ofPeople goes from -1 to 4 to 2, and the bot's 0 counts only in ofAll.
    const auto lower = [](int& lowest, int open) { lowest = lowest < 0 ? open : std::min(lowest, open); };
    for (const SimPlayer& p : Players)
    {
        if (p.Away || p.Loading)
            continue;
        lower(ofAll, p.OpenTo());
        if (p.IsPerson)
            lower(ofPeople, p.OpenTo());
    }
    return std::min(ofPeople >= 0 ? ofPeople : ofAll, ValleyLayout::BiomeCount - 1);
}

bool EggSim::StartRift()
{
    // Settled before anything is changed, so a failed start leaves the old rift state and a boss
    // waiting in _nextBoss as they were.
    const int biome = RiftBiome();
    if (biome < 0)
        return false;
    Rift.Reset();
    Rift.Boss = NextBoss();
    ++Rift.Number;
    // Cleared once the boss is chosen, so a boss asked for by DebugRiftNow serves one rift only.
    _nextBoss.reset();
    Rift.Biome = biome;
    Rift.Arena = Layout.ArenaOf(biome);
    Rift.Position = Rift.Arena.Centre;
    Rift.Yaw = 180.0f;
    Rift.Stage = RiftStage::Warning;
    Rift.WarnedAt = Now;
    Rift.RisesAt = Now + RiftSchedule::WarningSeconds;
    Rift.FightFrom = Rift.RisesAt + RiftSchedule::RiseSeconds;
    // Counted from the rise, not from FightFrom, so rising eats into the time. With 5 seconds of
    // rising and 100 of fight, 95 would be left to shoot.
    Rift.EndsBy = Rift.RisesAt + RiftSchedule::FightSeconds;
    ++Totals.Rifts;
    EmitRift(SimEventKind::RiftWarned, Rift.Number, Rift.RisesAt);
    return true;
}

/// What the whole room hears of the boss.
void EggSim::EmitRift(SimEventKind kind, int level, double amount)
{
    Emit(kind,
         {.Biome = Rift.Biome, .Level = level, .Item = static_cast<int>(Rift.Boss), .Amount = amount, .Point = Rift.Position});
}

void EggSim::Rise()
{
    int fighters = 0;
    for (const SimPlayer& p : Players)
        if (FightsInArena(p))
        {
            Rift.Join(p.UserId);
            ++fighters;
        }
    // At least one, so that a boss that rises in an empty arena still gets its health from a head
    // count above zero.
    Rift.Fighters = std::max(1, fighters);
    Rift.HpScale = RiftRules::HpScale(Rift.Fighters);
    for (int part = 0; part < RiftRules::PartCount; ++part)
        Rift.Hp[part] = Rift.MaxHp[part] = BossRules::BaseHp(Rift.Boss, part) * Rift.HpScale;
    Rift.Stage = RiftStage::Rising;
    if (const SimPlayer* nearest = NearestInArena())
        Rift.Yaw = RiftRules::YawTo(Rift.Position, nearest->Position);
    EmitRift(SimEventKind::RiftOpened, Rift.Fighters, Rift.EndsBy);
}

void EggSim::BeginFight()
{
    Rift.Stage = RiftStage::Fight;
    Rift.Phase = 1;
    Rift.NextSlamAt = Now + (Rift.Mech() ? MechRules::FirstRocket : RiftRules::FirstSlam);
    // Raising Phase alone starts no sweep: until a finite time stands here, the test against Now
    // in StepFight stays false.
    Rift.NextSweepAt = std::numeric_limits<double>::infinity();  // from the second phase on
    EmitRift(SimEventKind::RiftPhase, Rift.Phase);
}

bool EggSim::FightsInArena(const SimPlayer& p) const { return !p.Away && Rift.Arena.Contains(p.Position, 0.0f); }

SimPlayer* EggSim::NearestInArena()
{
    SimPlayer* nearest = nullptr;
    const auto distance = [&](const SimPlayer& p) { return Flat::DistanceXZ(p.Position, Rift.Position); };
    // The comparison is strict, so of two at the same distance the one earlier in Players is kept.
    for (SimPlayer& p : Players)
        if (FightsInArena(p) && (!nearest || distance(p) < distance(*nearest)))
            nearest = &p;
    return nearest;
}

/// The boss turns on whoever hurt it most of late, else on the nearest.
SimPlayer* EggSim::Quarry()
{
    // The filter leaves out those who have gone from the room or stepped out of the arena. An
    // empty name means nobody qualifies; the result can then be null, and callers must allow for
    // it.
    const std::string worst = Rift.TopRecent(Now, [this](const std::string& userId) {
        const SimPlayer* p = Find(userId);
        return p && FightsInArena(*p);
    });
    return worst.empty() ? NearestInArena() : Find(worst);
}

void EggSim::StepFight()
{
    // Chosen anew each step. With no quarry the boss keeps its last yaw.
    SimPlayer* quarry = Quarry();
    if (quarry)
    {
        Rift.QuarryUserId = quarry->UserId;
        Rift.Yaw = RiftRules::YawTo(Rift.Position, quarry->Position);
    }
    else
        Rift.QuarryUserId.clear();
    if (Rift.Mech())
        return StepMech(quarry);

    // Walks backwards because it erases on the way: removing index 2 of 4 moves 3 down to 2, which
    // has been visited already, and leaves 0 and 1 in place.
    for (size_t i = Rift.Telegraphs.size(); i-- > 0;)
        if (Now >= Rift.Telegraphs[i].HitAt)
        {
            // Moved out before the erase, since Strike takes a reference and the element in the
            // list is about to go.
            const Telegraph landed = std::move(Rift.Telegraphs[i]);
            Rift.Telegraphs.erase(Rift.Telegraphs.begin() + i);
            Strike(landed);
        }
    // The time moves on even without a quarry, so no pile of slams waits for the next one to walk
    // in. The middle is fixed when the warning is given, which lets the target run out of it. As
    // this comes after the strikes above, a new telegraph waits at least until the next step.
    for (; Now >= Rift.NextSlamAt; Rift.NextSlamAt += RiftRules::SlamEvery)
        if (quarry)
            Rift.Telegraphs.push_back({.Kind = TelegraphKind::Slam,
                                       .Middle = Flat::OnGround(quarry->Position),
                                       .Radius = RiftRules::SlamRadius,
                                       .HitAt = Now + RiftRules::SlamWarning,
                                       .Target = quarry->UserId});
    for (; Rift.Phase >= 2 && Now >= Rift.NextSweepAt; Rift.NextSweepAt += RiftRules::SweepEvery)
        Rift.Telegraphs.push_back({.Kind = TelegraphKind::Sweep,
                                   .Middle = Rift.Position,
                                   .Radius = RiftRules::SweepRadius,
                                   .HitAt = Now + RiftRules::SweepWarning});
}

void EggSim::Strike(const Telegraph& telegraph)
{
    ++(telegraph.Kind == TelegraphKind::Slam ? Totals.Slams : Totals.Sweeps);
    // Goes by distance on the ground, with the rim included and height ignored. Whoever stands in
    // the circle is hit, not just the target.
    for (SimPlayer& p : Players)
        if (!p.Away && Flat::DistanceXZ(p.Position, telegraph.Middle) <= telegraph.Radius)
            StrikeDown(p, telegraph, RiftRules::StunSeconds, RiftRules::KnockMetres);
}

/// What every strike of a boss does to whom it hits.
void EggSim::StrikeDown(SimPlayer& p, const Telegraph& telegraph, double stunSeconds, float knockMetres)
{
    p.Stun(Now + stunSeconds);
    // A strike with zero metres stuns and unseats but leaves the player's knock as it was.
    if (knockMetres > 0.0f)
        p.SetKnock(RiftRules::KnockAway(p.Position, telegraph.Middle, Rift.Position, knockMetres));
    ++Totals.Stuns;
    Emit(SimEventKind::Slammed, {.UserId = p.UserId,
                                 .Biome = Rift.Biome,
                                 .Level = static_cast<int>(telegraph.Kind),
                                 .Amount = stunSeconds,
                                 .Point = telegraph.Middle});
    Unseat(p, UnseatCause::Strike, true);
}

void EggSim::FailRift()
{
    CloseRift(RiftStage::Failed);
    ++(Rift.Mech() ? Totals.MechsFailed : Totals.RiftsFailed);
    TellRiftOver(Rift.Mech() ? SimEventKind::MechFailed : SimEventKind::RiftFailed, 0);
}

void EggSim::CloseRift(RiftStage stage)
{
    Rift.Stage = stage;
    // Starts the pause after which StepRift resets the rift. Damage is left alone here, because
    // WinRift and TellRiftOver read it after closing.
    Rift.ClosedAt = Now;
    Rift.Telegraphs.clear();
}

void EggSim::TellRiftOver(SimEventKind kind, int paid)
{
    Emit(kind, {.Biome = Rift.Biome, .Level = paid, .Amount = Rift.TotalDamage(), .Point = Rift.Position});
}

/// Everybody who did damage and is still here is paid by their share.
void EggSim::WinRift()
{
    CloseRift(RiftStage::Won);
    ++(Rift.Mech() ? Totals.MechsWon : Totals.RiftsWon);
    const double total = Rift.TotalDamage();
    int paid = 0;
    for (const auto& [userId, damage] : Rift.Damage)
    {
        // Those who left, or did no damage, are passed over. A positive damage is also what keeps
        // the division below from zero by zero.
        SimPlayer* p = damage > 0.0 ? Find(userId) : nullptr;
        if (!p)
            continue;
        ++paid;
        // The share is of the whole damage, not of what the paid ones did. With a total of 100, a
        // fighter who did 60 gets 0.6 even if the others have left.
        HeldPay pay{.Share = damage / total, .Biome = Rift.Biome, .Mech = Rift.Mech()};
        if (pay.Mech)
        {
            pay.Samples = MechRules::Samples(pay.Share);
            // The draw stands before the test for a person, so bots use up a random number too and
            // the sequence doesn't depend on who is one.
            pay.Divine = _mechRng.NextFloat() < MechRules::DivineChance && p->IsPerson;
        }
        else
            pay.Tokens = RiftRules::Tokens(pay.Share);
        PayOrHold(*p, pay);
    }
    TellRiftOver(Rift.Mech() ? SimEventKind::MechWon : SimEventKind::RiftWon, paid);
}

/// While a farm loads, its pay waits.
void EggSim::PayOrHold(SimPlayer& p, const HeldPay& pay)
{
    if (!p.Loading)
        return pay.Mech ? PayMech(p, pay) : PayRift(p, pay);
    // Keyed by user id and not dropped when the player leaves, so PayHeld can still find it after
    // they come back.
    _heldPay[p.UserId].push_back(pay);
    ++(pay.Mech ? Totals.MechPaysHeld : Totals.RiftPaysHeld);
}

void EggSim::PayRift(SimPlayer& p, const HeldPay& pay)
{
    FarmState& farm = p.Farm;
    FarmRules::Add(farm.Items.Tokens, pay.Tokens);
    Totals.TokensGiven += pay.Tokens;
    // The biome comes from the pay and not from Rift, which may hold another rift by the time held
    // pay is given out.
    Emit(SimEventKind::TokensWon, {.UserId = p.UserId,
                                   .Biome = pay.Biome,
                                   .Level = farm.Items.Tokens,
                                   .Amount = static_cast<double>(pay.Tokens),
                                   .Seconds = pay.Share});
    // Kept from before the addition, since both the level and the milestones are found by
    // comparing old and new mastery.
    const int before = farm.Mastery;
    FarmRules::Add(farm.Mastery, 1);
    if (farm.MasteryLevel() > RiftRules::MasteryLevel(before))
        Emit(SimEventKind::MasteryUp,
             {.UserId = p.UserId, .Level = farm.MasteryLevel(), .Amount = static_cast<double>(farm.Mastery)});
    for (int gifts = RiftRules::MilestonesPassed(before, farm.Mastery); gifts > 0; --gifts)
        GiveRiftEgg(p);
    p.Dirty = true;
}

void EggSim::GiveRiftEgg(SimPlayer& p)
{
    // An egg goes into an incubator when a slot is free, else it is added to the farm's store of
    // rift eggs.
    if (const int slot = FreeSlot(p); slot >= 0)
        return PlaceRiftEgg(p, slot);
    FarmRules::Add(p.Farm.Items.RiftEggs, 1);
    Emit(SimEventKind::RiftEggGiven, {.UserId = p.UserId, .Plot = p.Plot, .Level = p.Farm.Items.RiftEggs});
}

void EggSim::PlaceRiftEgg(SimPlayer& p, int slot)
{
    const Species& species = MakeRiftEgg(p, slot, FarthestBiome(p.Farm));
    ++Totals.MasteryGifts;
    Emit(SimEventKind::RiftEggGiven, {.UserId = p.UserId,
                                      .Species = species.Index,
                                      .Rarity = species.Rarity,
                                      .Plot = p.Plot,
                                      .Slot = slot,
                                      .Level = p.Farm.Items.RiftEggs});
}

EggSim::HeldSum EggSim::HeldRiftPay(std::string_view userId) const { return HeldPayOf(userId, false); }
EggSim::HeldSum EggSim::HeldMechPay(std::string_view userId) const { return HeldPayOf(userId, true); }

EggSim::HeldSum EggSim::HeldPayOf(std::string_view userId, bool mech) const
{
    HeldSum sum;
    // Looks up with find, so asking about a user without held pay adds no entry and gives an empty
    // sum.
    if (const auto held = _heldPay.find(userId); held != _heldPay.end())
        for (const HeldPay& pay : held->second)
            if (pay.Mech == mech)
            {
                sum.Amount += mech ? pay.Samples : pay.Tokens;
                ++sum.Count;
            }
    return sum;
}

std::optional<RiftArena> EggSim::ArenaKeepOut(int biome) const
{
    if (!Rift.Open() || Rift.Biome != biome)
        return std::nullopt;
    // A copy is widened, so the arena that decides who fights keeps its own radius.
    RiftArena around = Rift.Arena;
    around.Radius += RiftRules::GuardianMargin;
    return around;
}

// Allows ReachSlack beyond the rim, whereas FightsInArena allows none, so a player just outside
// can pass here and still not count as a fighter.
bool EggSim::InRiftArena(const SimPlayer& p) const { return Rift.Open() && Rift.Arena.Contains(p.Position, ReachSlack); }

bool EggSim::DebugRiftNow(std::optional<RiftBoss> boss)
{
    if (Rift.Open() || !Started)
        return false;
    if (boss)
        _nextBoss = boss;
    return StartRift();
}

}
