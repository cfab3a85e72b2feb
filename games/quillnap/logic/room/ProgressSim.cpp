/*
 * Plays the game with a scripted player in a simulated room and reports when the speed gates open
 * and what was done on the way. Play is the loop: Decide chooses a mode when the player is idle,
 * Act carries it out by moving the player or calling the room's rules, then the room steps and its
 * events and gates go into the report. A usual round leads from a nest to the gate and home, where
 * Tend hatches, sells and buys before the next choice. The mode, its deadline and the clock _t are
 * shared by these methods, and events must be read after each step because reading clears them.
 */
#include "games/quillnap/logic/room/ProgressSim.h"

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/economy/SpeedCurve.h"
#include "games/quillnap/logic/events/HungryFrog.h"
#include "games/quillnap/logic/map/Gates.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/logic/room/Chase.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace
{

constexpr double Utc0 = 1.8e9;    // the room's clock at its start
constexpr float MoveStep = 0.1f, StillStep = 0.5f;

constexpr double RushSeconds = 120.0;    // with a gate this near, only training counts
constexpr int LateGate = 6;
// Lower caps on upgrades. Top applies them while TiersByGate is set and the next gate comes before
// the hill biome; after that the full limits count.
constexpr int WaveTwoTreadmill = 10, WaveTwoTrails = 10, WaveTwoPen = 12;
constexpr double ValueHorizon = 600.0;    // seconds that a pet's income is counted for
constexpr float SafetyMargin = 1.5f;
constexpr float TrapDistance = 9.0f;
constexpr float CrystalRange = 120.0f;
constexpr double NestWaitSeconds = 15.0, AvoidSeconds = 60.0;
constexpr double TrainChunkSeconds = 60.0;
constexpr double LogFirstRuns = 1200.0;    // later there are too many to read

}

// One line of text for a whole run. A gate or purchase whose time is still NaN prints as "never",
// and 90 seconds print as 1.5min. The portal figures appear only if a portal was used.
std::string ProgressSim::Report::ToString() const
{
    std::string text;
    for (int biome = 1; biome <= Gates::LastSpeedGate(); ++biome)
    {
        const std::string when = std::isnan(GateSeconds[biome]) ? "never" : fmt::format("{:.1f}min", GateSeconds[biome] / 60.0);
        text += fmt::format("{}{}={}", biome > 1 ? " " : "", ValleyLayout::Biomes[biome].Id, when);
    }
    text += fmt::format(" runs={} caught={} hatched={} sold={} bought={} traps={} trained={:.0f}min", Runs, Caught, Hatched,
                        Sold, Bought, Traps, TrainedSeconds / 60.0);
    const std::string sakura = std::isnan(SakuraAt) ? "never" : fmt::format("{:.0f}min", SakuraAt / 60.0);
    text += fmt::format(" crystals={} sakura={} frog={} chests={}", Crystals, sakura, FrogFeeds, ChestsOpened);
    if (PortalTrips > 0)
        text += fmt::format(" graveyard={} candy={} portal={}", GraveyardEggs, Candy, PortalTrips);
    return text;
}

// The members build on each other: the player comes from the room, the plot from the player, the
// gate front from the plot. _me is a reference to the player that the room returned, so it depends
// on the room keeping that player in place.
ProgressSim::ProgressSim(const Settings& settings)
    : _settings(settings),
      _room(settings.Seed),
      _me(*_room.AddPlayer("progress", settings.Plot, FarmState::Fresh(), false, true, Utc0)),
      _home(ValleyLayout::Plot(_me.Plot)),
      _gateFront(_home.Local(-2.0f, 0.0f)),
      _avoidUntil(_room.Nests.size())
{
    // NaN marks a gate as not yet open, and both NoteGates and the loop in Play test for it. Index
    // 0 has no gate to wait for.
    _report.GateSeconds.fill(Report::Never);
    _report.GateSeconds[0] = 0.0;
    // An infinite time keeps the portal from becoming ready in a run without the graveyard.
    if (!_settings.Graveyard)
        _me.PortalReadyAt = std::numeric_limits<double>::infinity();
}

// Runs until the last speed gate is open or the time is up. The report is moved out at the end, so
// an object is good for one call.
ProgressSim::Report ProgressSim::Play()
{
    _room.Step(0.0, 0.0f, Utc0);
    while (_t < _settings.MaxSeconds && std::isnan(_report.GateSeconds[Gates::LastSpeedGate()]))
    {
        if (_mode == Mode::Idle)
            Decide();
        // Standing modes take steps of half a second to save work. A chase forces the fine step of
        // 0.1 s even then, as positions matter again.
        const bool still = (_mode == Mode::Idle || _mode == Mode::Train || _mode == Mode::Wait) && !Chased();
        const float dt = still ? StillStep : MoveStep;
        Act(dt);
        // The clock moves on between Act and the room's step: the player acts at the old time and
        // the room judges at the new one, with UTC offset by the same _t.
        _t += dt;
        _room.Step(_t, dt, Utc0 + _t);
        if (const auto knock = _me.TakeKnock())
            _me.Position = Clamp(_me.Position + *knock);
        _me.TakeMove();    // the room has put the player there already
        ReadEvents();
        NoteGates();
    }
    _report.Seconds = _t;
    _report.TrainedSeconds = _me.TrainedSeconds;
    _report.Farm = Farm();
    return std::move(_report);
}

// The format text is checked at run time, not by the compiler, so a mismatch with the arguments
// throws. Arguments are worked out by the caller even when logging is off.
template <typename... Args>
void ProgressSim::Note(const char* text, const Args&... args)
{
    if (_settings.Log)
        _report.Log.push_back(fmt::format("{:6.1f}m ", _t / 60.0) + fmt::vformat(text, fmt::make_format_args(args...)));
}

void ProgressSim::ReadEvents()
{
    for (const SimEvent& event : _room.Events)
    {
        if (event.UserId != _me.UserId)
            continue;
        if (event.Kind == SimEventKind::Caught)
        {
            // A catch ends whatever was planned. Idle makes Decide look at the new situation, a
            // stun included, in the next round.
            ++_report.Caught;
            _mode = Mode::Idle;
            Note("caught in {}", Spaces::Spec(event.Biome())->Id);
        }
        else if (event.Kind == SimEventKind::CrystalTaken)
            ++_report.Crystals;
        else if (event.Kind == SimEventKind::PortalIn)
            ++_report.PortalTrips;
        else if (event.Kind == SimEventKind::CandyEarned && event.CandyFrom() == CandySource::Egg)
        {
            ++_report.GraveyardEggs;
            _report.Candy += event.Earned();
        }
    }
    // Without this the same events would be counted again after the next step.
    _room.Events.clear();
}

void ProgressSim::NoteGates()
{
    // Each time is written once, since it is no longer NaN afterwards, and is as exact as the step
    // in use.
    for (int biome = 1; biome < ValleyLayout::BiomeCount; ++biome)
        if (std::isnan(_report.GateSeconds[biome]) && Gates::IsOpen(biome, Farm().Speed))
        {
            _report.GateSeconds[biome] = _t;
            Note("gate {} open (speed {:.0f}, money {:.0f}, income {:.1f}/s)", ValleyLayout::Biomes[biome].Id, Farm().Speed,
                 Farm().Money, _me.IncomePerSec);
        }
}

// What the player knows

bool ProgressSim::Chased() const
{
    // A guardian that is merely alert does not count, nor one that chases another player.
    return std::any_of(_room.Guardians.begin(), _room.Guardians.end(), [&](const GuardianBrain& guardian) {
        return guardian.State == GuardianState::Chase && guardian.TargetUserId == _me.UserId;
    });
}

float ProgressSim::RunningSpeed() const { return SpeedCurve::MetresPerSecond(Farm().Speed); }

/// On foot, through a portal where the two lie in different spaces.
float ProgressSim::Metres(const Vec3& from, const Vec3& to) const
{
    const EggSpace space = Spaces::Of(from);
    if (space == Spaces::Of(to))
        return Flat::DistanceXZ(from, to);
    // Two walks: to the portal of the space where the way begins, and from that portal's exit to
    // the goal. With 40 m and 25 m the way is 65 m.
    return Flat::DistanceXZ(from, PortalRules::PortalOf(space)) + Flat::DistanceXZ(PortalRules::ExitOf(space), to);
}

// Zero or negative when an egg is ready already, infinite when there is none. Callers that wait
// for it clamp it.
double ProgressSim::SecondsToReady() const
{
    double seconds = std::numeric_limits<double>::infinity();
    for (const EggRecord& egg : Farm().Eggs)
        seconds = std::min(seconds, static_cast<double>(egg.Ready) - _room.UtcNow);
    return seconds;
}

// Assumes training without a break at the present gain. With 60 speed missing and a gain of 0.5 it
// is 120 s, which just counts as rushing. It is infinite after the last gate or without a gain.
double ProgressSim::SecondsToNextGate() const
{
    const int next = Gates::OpenTo(Farm().Speed) + 1;
    const double gain = Economy::SpeedGain(Farm().Treadmill, Farm().Trails, Farm().Rebirths);
    return next < ValleyLayout::BiomeCount && gain > 0.0 ? (ValleyLayout::GateOf(next) - Farm().Speed) / gain
                                                         : std::numeric_limits<double>::infinity();
}

int ProgressSim::Top(int early, int late) const
{
    return _settings.TiersByGate && Gates::OpenTo(Farm().Speed) + 1 < ValleyLayout::HillBiome ? early : late;
}

/// Nothing left to buy for speed, and a far gate ahead: only the treadmill helps.
bool ProgressSim::LateTrain() const
{
    const int next = Gates::OpenTo(Farm().Speed) + 1;
    // Uses the caps that IsUseful uses, so this turns true only when neither treadmill nor trails
    // would be bought any more.
    return next >= LateGate && next < ValleyLayout::BiomeCount &&
           Farm().Treadmill >= Top(WaveTwoTreadmill, Economy::MaxTreadmill) &&
           Economy::NextTrail(Farm().Trails) >= Top(WaveTwoTrails, Economy::TrailCount);
}

bool ProgressSim::Rushing() const { return SecondsToNextGate() <= RushSeconds || LateTrain(); }

// What to do next

void ProgressSim::Decide()
{
    // The cases go by urgency: sit out a stun, then take an egg home or go and hatch a ready one,
    // then go on in the other space, and last plan at home or on the valley's ground.
    const bool home = AtHome();
    if (_me.Stunned(_t))
    {
        _mode = Mode::Wait;
        _until = _me.StunnedUntil;
    }
    else if (!home && (_me.Carrying() || SecondsToReady() <= 0.0))
        _mode = Mode::ToGate;
    else if (_settings.Graveyard && _me.Space() != EggSpace::Main)
    {
        if (!RunToNest())
            _mode = Mode::ToGate;
    }
    else
    {
        if (home)
            Tend();
        // Whoever still carries an egg here is at home, as the second case has sent the others to
        // the gate.
        if (_me.Carrying())
            StartTraining();
        else if (Farm().Items.Parasites >= Economy::FrogFeed)
            _mode = Mode::ToFrog;
        else if (!RunToCrystal() && !RunToNest())
            StartTraining();
    }
}

bool ProgressSim::RunToNest()
{
    // While rushing, or without a free slot for the egg, no nest is even looked for.
    const int best = HasFreeSlot() && !Rushing() ? BestNest() : -1;
    if (best < 0)
        return false;
    _mode = Mode::ToNest;
    _nest = best;
    ++_report.Runs;
    const NestState& nest = _room.Nests[best];
    if (_t < LogFirstRuns)
        Note("run to nest {} ({}, {:.0f} m) money {:.0f}", best, SpeciesCatalog::At(nest.Species)->Id,
             Flat::DistanceXZ(_me.Position, nest.Nest.Position), Farm().Money);
    return true;
}

/// The nest that pays most for each second of the way.
int ProgressSim::BestNest() const
{
    const float running = RunningSpeed(), carrying = running * Economy::CarryFactor;
    const int open = Gates::OpenTo(Farm().Speed);
    // Starting at a score of 0 means that a nest without any worth is not chosen, and -1 tells the
    // caller that none was found.
    int best = -1;
    double bestScore = 0.0;
    for (const NestState& nest : _room.Nests)
    {
        const bool reachable = _settings.Graveyard ? nest.Biome() == DimensionLayout::FirstBiome : nest.Biome() <= open;
        if (!nest.HasEgg() || !reachable || _t < _avoidUntil[nest.Index()])
            continue;
        const Vec3& at = nest.Nest.Position;
        // The way out at running speed and the way back at the slower carrying speed. The
        // graveyard flag is a bool and adds one second when set.
        const double seconds = Metres(_me.Position, at) / running + Metres(at, _gateFront) / carrying + _settings.Graveyard;
        // The extra second keeps the score finite for a nest right here. A worth of 600 with 5 s
        // out and 9 s back scores 600 / 15 = 40.
        const double score = WorthOf(nest) / (seconds + 1.0);
        if (score > bestScore && Outruns(nest))
        {
            best = nest.Index();
            bestScore = score;
        }
    }
    return best;
}

/// What its pet will earn in ten minutes, or in place of the poorest in a full pen, and what the album pays for a new one.
double ProgressSim::WorthOf(const NestState& nest) const
{
    const FarmState& farm = Farm();
    const Species& species = *SpeciesCatalog::At(nest.Species);
    const double income = Economy::PetIncome(&species, nest.Biome(), Mutation::None, 1.0, 0);
    const double album = farm.Discovered(species.Id) ? 0.0 : income * Economy::IndexRewardSeconds;
    if (farm.EquippedCount() < farm.Capacity())
        return income * ValueHorizon + album;
    double worst = std::numeric_limits<double>::infinity();
    for (const PetRecord& pet : farm.Pets)
        if (pet.Eq)
            worst = std::min(worst, Economy::PetIncome(pet));
    // With a full pen the new pet is either sold at once or takes the place of the poorest, which
    // is sold instead. At incomes of 5 and 2 the swap gains 3 * 600 = 1800 on top of that sale; if
    // the new one earns less than the poorest, this part is negative.
    return std::max(income * Economy::SellSeconds, worst * Economy::SellSeconds + (income - worst) * ValueHorizon) + album;
}

// Reckons with the guardian's present position, so the answer changes as it walks its circle. That
// is why GrabWhenSafe asks again in each step.
bool ProgressSim::Outruns(const NestState& nest) const
{
    const GuardianBrain& guardian = _room.Guardians[nest.Biome()];
    return Chase::Escapes({.From = nest.Nest.Position,
                           .Toward = guardian.Space == EggSpace::Main ? _gateFront : PortalRules::HomePortal(),
                           .CarrierSpeed = RunningSpeed() * Economy::CarryFactor,
                           .Guardian = guardian.Position,
                           .GuardianSpeed = guardian.Speed(),
                           .SafeZ = Chase::SafeZ(nest.Biome()),
                           .Margin = SafetyMargin});
}

bool ProgressSim::RunToCrystal()
{
    if (!_room.Bloom.On() || _me.Carrying())
        return false;
    // Starting from the range limit makes the search for the nearest one also drop those beyond
    // 120 m.
    float nearest = CrystalRange;
    _crystal = nullptr;
    for (const Crystal& crystal : _room.Bloom.Crystals)
    {
        const float distance = Flat::DistanceXZ(_me.Position, crystal.Position);
        if (crystal.Taken || !Gates::IsOpen(crystal.Biome, Farm().Speed) || distance > nearest)
            continue;
        nearest = distance;
        // Points into the room's own list, which is why Act asks whether the bloom is still on
        // before it reads the crystal.
        _crystal = &crystal;
    }
    if (_crystal)
        _mode = Mode::ToCrystal;
    return _crystal != nullptr;
}

void ProgressSim::StartTraining()
{
    const double ready = SecondsToReady();
    // Without a treadmill there is nothing to train on, so the player waits 1 to 10 s and then
    // decides anew. An infinite time to the next egg becomes 10.
    if (Farm().Treadmill < 1)
    {
        _mode = Mode::Wait;
        _until = _t + std::clamp(ready, 1.0, 10.0);
        return;
    }
    _mode = Mode::Train;
    _trainFrom = _t;
    double seconds = std::clamp(ready, 1.0, TrainChunkSeconds);
    // Stops half a second after the gate should open instead of finishing the chunk: a gate 12.2 s
    // away ends it at 12.7 s.
    if (Rushing() && seconds > SecondsToNextGate())
        seconds = std::max(1.0, SecondsToNextGate() + 0.5);
    _until = _t + seconds;
}

void ProgressSim::Tend()
{
    FarmState& farm = Farm();
    // Hatching comes first because it can free slots, which the chests below then need for their
    // eggs.
    for (int slot = 0; slot < farm.Incubators; ++slot)
        if (_room.Hatching.Hatch(_me, slot) == ActionResult::Ok)
        {
            ++_report.Hatched;
            if (_t < LogFirstRuns)
                Note("hatched {} money {:.0f} income {:.1f}/s", farm.Pets.back().S, farm.Money, _me.IncomePerSec);
        }
    while (farm.Items.Chests > 0 && HasFreeSlot() && _room.Frog.OpenChest(_me) == ActionResult::Ok)
    {
        ++_report.ChestsOpened;
        const EggRecord& egg = farm.Eggs.back();
        Note("opened a Monster Chest: {} (counts as {}) in slot {}", egg.S, Spaces::Spec(egg.B)->Id, egg.Slot);
    }
    // Must come before the sale, which goes for the pets that are not equipped.
    _room.Farming.EquipBest(_me);
    // Goes backwards so that a removed pet does not shift those still to be looked at. The size is
    // tested again each time, which leaves at least one pet.
    for (int i = static_cast<int>(farm.Pets.size()) - 1; i >= 0 && farm.Pets.size() >= 2; --i)
        if (!farm.Pets[i].Eq && _room.Farming.Sell(_me, farm.Pets[i].Id) == ActionResult::Ok)
            ++_report.Sold;
    BuyCheapest();
}

void ProgressSim::BuyCheapest()
{
    FarmState& farm = Farm();
    if (farm.Items.Crystals >= Economy::CrystalPrice(farm, BuyItem::Sakura) && _room.Farming.Buy(_me, BuyItem::Sakura) == ActionResult::Ok)
    {
        ++_report.Bought;
        _report.SakuraAt = _t;
        Note("bought the Sakura Incubator ({} crystals)", int{Economy::SakuraCrystals});
    }
    // Buys the cheapest useful item again and again, with prices and usefulness worked out anew
    // each round. The count is a bound on the purchases of one visit.
    for (int count = 0; count < 64; ++count)
    {
        BuyItem cheapest{};
        double price = std::numeric_limits<double>::infinity();
        for (const BuyItem item : {BuyItem::Treadmill, BuyItem::Trail, BuyItem::Pen, BuyItem::Incubator, BuyItem::Trap})
            if (IsUseful(item) && Economy::Price(farm, item) < price)
            {
                cheapest = item;
                price = Economy::Price(farm, item);
            }
        // If nothing is useful the price is still infinite and ends the loop here, before the
        // default item could be bought.
        if (price > farm.Money || _room.Farming.Buy(_me, cheapest) != ActionResult::Ok)
            return;
        ++_report.Bought;
        Note("bought {} -> {} for {:.0f} (money {:.0f}, income {:.1f}/s, speed {:.0f})", boost::describe::enum_to_string(cheapest, "?"),
             Economy::NextLevel(farm, cheapest) - 1, price, farm.Money, _me.IncomePerSec, farm.Speed);
    }
}

bool ProgressSim::IsUseful(BuyItem item) const
{
    const FarmState& farm = Farm();
    switch (item)
    {
    case BuyItem::Treadmill: return farm.Treadmill < Top(WaveTwoTreadmill, Economy::MaxTreadmill);
    case BuyItem::Trail: return farm.Treadmill > 0 && Economy::NextTrail(farm.Trails) < Top(WaveTwoTrails, Economy::TrailCount);
    // A bigger pen pays only once the present one is full.
    case BuyItem::Pen: return farm.Pen < Top(WaveTwoPen, Economy::MaxPen) && farm.EquippedCount() >= farm.Capacity();
    case BuyItem::Incubator: return farm.Incubators < Economy::MaxIncubators;
    case BuyItem::Trap: return farm.Traps < 2;
    default: return false;
    }
}

// Doing it

void ProgressSim::Act(float dt)
{
    // Cleared in each step, so a mode that does not move leaves no input from the step before.
    _me.MoveInput = {0.0f, 0.0f};
    switch (_mode)
    {
    case Mode::Idle: break;
    case Mode::ToNest:
        // The egg may be gone before the player arrives; then a new decision is due.
        if (!_room.Nests[_nest].HasEgg())
            _mode = Mode::Idle;
        else if (Go(_room.Nests[_nest].Nest.Position, dt, 0.5f))
        {
            _mode = Mode::AtNest;
            _until = _t + NestWaitSeconds;
        }
        break;
    case Mode::AtNest: GrabWhenSafe(); break;
    case Mode::ToGate:
        DropTrapIfChased();
        if (Go(_gateFront, dt, 0.3f))
            _mode = Mode::ToHome;
        break;
    case Mode::ToHome:
        DropTrapIfChased();
        if (MoveTo(_home.Local(1.5f, 0.0f), dt, 0.2f))
            _mode = Mode::Idle;
        break;
    case Mode::Train:
    {
        // Put back on the pad in each step, with the input pointing inward, so that the player
        // runs on the spot.
        _me.Position = _home.PadCentre;
        _me.MoveInput = {_home.Inward.x, _home.Inward.z};
        // After five seconds of training a nest run is considered again. This ends the mode even
        // if no nest proves worthwhile, and Decide may then resume training.
        const bool betterRun = !_me.Carrying() && !Rushing() && HasFreeSlot() && _t - _trainFrom >= 5.0;
        if (_t >= _until || SecondsToReady() <= 0.0 || betterRun)
            _mode = Mode::Idle;
        break;
    }
    case Mode::Wait:
        if (_t >= _until)
            _mode = Mode::Idle;
        break;
    case Mode::ToCrystal:
        if (!_room.Bloom.On() || _me.Carrying() || _crystal->Taken || MoveTo(_crystal->Position, dt, 0.5f))
            _mode = Mode::Idle;
        break;
    case Mode::ToFrog:
        if (!MoveTo(HungryFrog::Position(), dt, 2.5f))
            break;
        while (_room.Frog.Feed(_me) == ActionResult::Ok)
        {
            ++_report.FrogFeeds;
            Note("fed the frog: {} chest(s), {} parasite(s) left", Farm().Items.Chests, Farm().Items.Parasites);
        }
        _mode = Mode::Idle;
        break;
    }
}

void ProgressSim::GrabWhenSafe()
{
    const NestState& nest = _room.Nests[_nest];
    // Grabs at the first moment when the escape works out. If that does not come within 15 s the
    // nest is left out of BestNest for 60 s, or the player would return to it at once.
    if (!nest.HasEgg())
        _mode = Mode::Idle;
    else if (Outruns(nest))
        _mode = _room.Hands.Grab(_me, _nest) == ActionResult::Ok ? Mode::ToGate : Mode::Idle;
    else if (_t >= _until)
    {
        _avoidUntil[_nest] = _t + AvoidSeconds;
        _mode = Mode::Idle;
    }
}

void ProgressSim::DropTrapIfChased()
{
    if (!_me.Carrying() || Farm().Traps < 1)
        return;
    // The guardian of the egg's biome is the one to stop. Carry can be read here because the test
    // above has returned without an egg.
    const GuardianBrain& guardian = _room.Guardians[_me.Carry->Biome];
    const bool near = guardian.State == GuardianState::Chase && guardian.TargetUserId == _me.UserId &&
                      Flat::DistanceXZ(guardian.Position, _me.Position) <= TrapDistance;
    if (near && _room.Guards.PlaceTrap(_me) == ActionResult::Ok)
        ++_report.Traps;
}

/// The portal's own step carries the player across.
bool ProgressSim::Go(const Vec3& to, float dt, float arrive)
{
    if (_me.Space() == Spaces::Of(to))
        return MoveTo(to, dt, arrive);
    // Heads for the portal with no tolerance, since stopping short might not trigger the crossing.
    // It reports false until both ends lie in one space.
    MoveTo(PortalRules::PortalOf(_me.Space()), dt, 0.0f);
    return false;
}

bool ProgressSim::MoveTo(const Vec3& to, float dt, float arrive)
{
    const float distance = Flat::DistanceXZ(_me.Position, to);
    if (distance <= arrive)
        return true;
    const float stride = _me.RunSpeed(_t) * dt;
    if (stride <= 0.0f || _me.Held(_t))
        return false;
    const Vec3 way = Flat::DirectionXZ(_me.Position, to);
    _me.MoveInput = {way.x, way.z};
    // Lands on the goal when the stride would pass it: with 1.2 m of stride and 0.8 m to go it
    // takes 0.8. Clamp may hold the player back, so the distance is measured again below.
    _me.Position = Clamp(stride >= distance ? Flat::OnGround(to) : _me.Position + way * stride);
    return Flat::DistanceXZ(_me.Position, to) <= arrive;
}

Vec3 ProgressSim::Clamp(const Vec3& p) const { return Spaces::Clamp(p, Farm().Speed, Farm().Forest); }

}
