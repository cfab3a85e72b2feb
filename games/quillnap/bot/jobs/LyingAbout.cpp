/*
 * Walks the bot to things that lie about and has it stand on them until they are picked up. Each
 * `Now` method gathers the spots worth going to, and `Fetch` picks the nearest, remembers its
 * index in that kind's `Fetching` and takes the job. The `Act` methods use that index, so they
 * need a `Fetch` that succeeded before them. Each frame they check that the thing is still to be
 * had, then go on through `StandOn`, or through `GoTo` for butterflies, which are asked for with a
 * request that `OnCatch` answers. What can't be had is skipped for a while.
 */
#include "games/quillnap/bot/jobs/LyingAbout.h"

#include "games/quillnap/bot/EggBotBrain.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

// As a time limit it is never exceeded, which switches that limit off.
constexpr double Ever = std::numeric_limits<double>::infinity();

// How much nearer the thing seems that it already walks to, and how much farther it may be
constexpr float Keeps = 0.8f, KeepsFarther = 1.5f;

// Taken in one event while people are in the room
constexpr int CrystalsAtMost = 3, StarsAtMost = 1, ButterfliesAtMost = 2, PumpkinsAtMost = 2;

// Cuts the crystals' 120 m to 25 m, or 37.5 m for the crystal that it already walks to.
constexpr float WithSakura = 25.0f / 120.0f;    ///< A bot with the sakura incubator takes crystals only on the way.
constexpr double StarMargin = 2.0;              ///< Seconds before it fades.
constexpr double StarEarly = 4.0;               ///< Seconds that it may come too early to a star that is still people's.
constexpr float BesideStar = 3.0f;
// Seconds beside a butterfly before it asks for the catch, and again after each answer.
constexpr double CatchHold = 0.45;

}

const LyingAbout::Rules LyingAbout::Crystal{Job::Crystal, "the crystal", 120.0f, 0.6f, 30.0, 2.0, 120.0};
// No limit on the way: a star ends by its own state, which `StarAct` checks each frame.
const LyingAbout::Rules LyingAbout::Star{Job::Star, "the star", 400.0f, 0.4f, Ever, 2.5, 120.0};
// `ButterflyAct` calls `GoTo` and not `StandOn`, so the time to stand there plays no part.
const LyingAbout::Rules LyingAbout::Butterfly{Job::Butterfly, "the butterfly", 160.0f, 0.5f, 25.0, Ever, 120.0};
const LyingAbout::Rules LyingAbout::Pumpkin{Job::Pumpkin, "the pumpkin", 220.0f, 0.5f, 45.0, 2.0, 120.0};
// Not shared: what counts is whether the bot's own farm has the part, so someone nearer is no
// reason to stay away.
const LyingAbout::Rules LyingAbout::LostPart{Job::LostPart, "the Lost Part", 60.0f, 0.4f, 60.0, 2.5, 300.0, false};
const LyingAbout::Rules LyingAbout::Memory{Job::Memory, "Echo's memory", 160.0f, 0.4f, 90.0, 2.5, 300.0, false};

// What they have in common

int LyingAbout::Share::Taken(double event, int soFar)
{
    // A new event makes the present tally the baseline. With 7 taken before it the answer is 0,
    // and once the tally is 9 it is 2. What is taken before the first call for an event is not
    // counted to it, so callers ask before their other checks can return.
    if (std::exchange(Event, event) != event)
        Before = soFar;
    return soFar - Before;
}

// The present target's trip counts for 0.8 of its length, so the bot doesn't waver between two: at
// 20 m it counts as 16, and another must be nearer than 16 m to win. It also stays in range half
// as far again. `NoWay` is tested apart from the range, which `rangeFactor` can stretch a
// hundredfold. Indices must stay below the 32 places of `SkipUntil`, or `at` throws. When nothing
// fits, neither the target nor the job changes.
template <typename Spots>
bool LyingAbout::Fetch(Fetching& fetching, const Rules& rules, const Spots& spots, std::string why, float rangeFactor)
{
    const bool isAtIt = _self.Is(rules.What);
    std::optional<Spot> best;
    float score = std::numeric_limits<float>::infinity();
    for (const Spot& spot : spots)
    {
        const bool isMine = isAtIt && spot.Index == fetching.Index;
        const float trip = _self.TripTo(spot.At), counts = isMine ? Keeps * trip : trip;
        if (_self.Clock < fetching.SkipUntil.at(spot.Index) || trip > rules.Range * rangeFactor * (isMine ? KeepsFarther : 1.0f) ||
            trip >= BotGround::NoWay || counts >= score || (rules.IsShared && _view.SomeoneNearer(spot.At, trip)))
            continue;
        best = spot;
        score = counts;
    }
    if (!best)
        return false;
    // The clocks start afresh for a new target or a newly taken job. Choosing the same one again
    // while at it leaves `Since` alone, or `GiveUpAfter` would never run out.
    if (!isAtIt || best->Index != fetching.Index)
    {
        fetching.Index = best->Index;
        fetching.Since = _self.Clock;
        fetching.ThereSince.reset();
        _self.Say("{} {}: {:.0f} m off", rules.Name, best->Index, _self.TripTo(best->At));
    }
    _self.Set(rules.What, std::move(why));
    return true;
}

void LyingAbout::Skip(Fetching& fetching, const Rules& rules, std::string_view why)
{
    // Belongs to the index and not to the thing, so whatever turns up in the same place of the
    // list is skipped as well. A crystal given up at 100 s is left alone until 220 s.
    fetching.SkipUntil.at(fetching.Index) = _self.Clock + rules.SkipFor;
    _self.Finish(rules.What, fmt::format("{} {}", why, rules.Name));
}

bool LyingAbout::GoTo(Fetching& fetching, const Rules& rules, const Vec3& at)
{
    // Tested before the walk, and `Since` runs on after arrival, so time spent standing there
    // counts towards this limit too.
    if (_self.Clock - fetching.Since > rules.GiveUpAfter)
        Skip(fetching, rules, "never got");
    else if (_self.Walk(at, rules.Arrive))
    {
        // Set on the first frame there and cleared below once the bot is off the spot, so it
        // measures one unbroken stay.
        if (!fetching.ThereSince)
            fetching.ThereSince = _self.Clock;
        return true;
    }
    else if (_self.Nav.Blocked())
        Skip(fetching, rules, "no way to");
    fetching.ThereSince.reset();
    return false;
}

bool LyingAbout::StandOn(Fetching& fetching, const Rules& rules, const Vec3& at)
{
    if (!GoTo(fetching, rules, at))
        return false;
    _self.Glance();
    // `ThereSince` has a value here, because `GoTo` sets it whenever it returns true.
    if (_self.Clock - *fetching.ThereSince <= rules.StandAtMost)
        return false;
    // The target is already skipped and the job finished when this returns true; the caller has
    // nothing left to end.
    Skip(fetching, rules, "standing there did not pick up");
    return true;
}

// Crystals of the great bloom

bool LyingAbout::CrystalNow()
{
    // Asked ahead of the checks below, so that the baseline is set even while the bot is carrying
    // or engaged.
    const int taken = _crystalShare.Taken(_view.Room.BloomUntil, _self.Tally.CrystalsTaken);
    if (!_view.Room.BloomOn() || _view.Carrying() || _self.Engaged() || (LeavesToPeople() && taken >= CrystalsAtMost))
        return false;
    std::vector<Spot> spots;
    for (int i = 0; i < _view.Room.Crystals.Count(); ++i)
        if (const CrystalNet& crystal = _view.Room.Crystals[i]; crystal.Here() && ValleyLayout::BiomeAt(crystal.Position()) <= _view.OpenBiome())
            spots.push_back({i, crystal.Position()});
    return Fetch(_crystal, Crystal, spots, "a Sakura crystal near", _view.Farm.Sakura ? WithSakura : 1.0f);
}

void LyingAbout::CrystalAct()
{
    const auto& crystals = _view.Room.Crystals;
    // The room's list may have changed since `CrystalNow`, so the index and the crystal are
    // checked again each frame. A crystal that was picked up ends the job here.
    if (!_view.Room.BloomOn() || _crystal.Index >= crystals.Count() || !crystals[_crystal.Index].Here())
        return _self.Finish(Job::Crystal, "the crystal is gone");
    StandOn(_crystal, Crystal, crystals[_crystal.Index].Position());
}

// Shooting stars

const PetNet* LyingAbout::StarTarget() const
{
    // Prefers the rarest pet that is neither equipped nor kept, and of equally rare ones the one
    // with the least income. If there is none and the bot has no mount yet, an equipped pet may
    // serve: the one that earns least, whatever its rarity, given more than two pets or the `Race`
    // option.
    const auto& pets = _view.Me->Pets;
    const auto& mounts = _view.Me->Mounts;
    const auto rarity = [](const PetNet& pet)
    { return SpeciesCatalog::At(pet.Species) ? static_cast<int>(SpeciesCatalog::At(pet.Species)->Rarity) : -1; };
    const auto isKept = [&](const PetNet& pet)
    {
        // A species that the catalog doesn't know has rarity -1 and is kept, so the code below
        // compares known rarities.
        return rarity(pet) < 0 || _brain.Shopping.Reserved(pet) || pet.Species == SpeciesCatalog::Archon.Index ||
               pet.Species == SpeciesCatalog::Burner.Index;
    };
    // With fewer than two pets, giving one up would leave none.
    if (pets.Count() < 2 || mounts.Count() >= MountRules::MaxMounts)
        return nullptr;
    const PetNet* best = nullptr;
    for (const PetNet& pet : pets)
        if (!pet.Equipped && !isKept(pet) &&
            (!best || rarity(pet) > rarity(*best) || (rarity(pet) == rarity(*best) && pet.Income < best->Income)))
            best = &pet;
    if (mounts.Count() > 0)
    {
        // It must be rarer than every mount; with mounts of rarity 2 and 3, another 3 is not
        // enough.
        const bool isBetter =
            best && std::ranges::all_of(mounts.begin(), mounts.end(), [&](const PetNet& mount) { return rarity(*best) > rarity(mount); });
        return isBetter ? best : nullptr;
    }
    // The first mount is worth a pet that earns.
    if (!best && (pets.Count() > 2 || (_self.Options.Qa & EggBotQa::Race)))
        for (const PetNet& pet : pets)
            if (!isKept(pet) && (!best || pet.Income < best->Income))
                best = &pet;
    return best;
}

bool LyingAbout::WantsStar() const
{
    if (_self.Options.Qa & EggBotQa::Stars)
        return true;
    // One star in stock is enough. Without a mount it wants a star even if no pet is fit for it
    // yet.
    return _view.Farm.Stars == 0 && (_view.Farm.MountCount == 0 || StarTarget());
}

bool LyingAbout::StarNow()
{
    const auto& stars = _view.Room.Stars;
    if (stars.Count() == 0)
        return false;
    // The first star's landing time tells one fall from the next, which is why an empty list has
    // to return before this.
    const int taken = _starShare.Taken(stars[0].LandsAt, _self.Tally.StarsTaken);
    if (_view.Carrying() || _self.Engaged() || (LeavesToPeople() && taken >= StarsAtMost) || !WantsStar())
        return false;
    std::vector<Spot> spots;
    for (int i = 0; i < stars.Count(); ++i)
    {
        const StarNet& star = stars[i];
        const StarState state = star.StateAt(_view.Now);
        const double arrives = _view.Now + _self.TripTo(star.Position()) / _self.TripSpeed();
        // A pool bot may set out if it would arrive no sooner than `StarEarly` before the people's
        // wait ends. The star that it is already after is exempt, so a shorter estimate on the way
        // doesn't make it drop the job.
        const bool isPeoples =
            LeavesToPeople() && arrives < star.LandsAt + ShootingStars::PoolBotWait - StarEarly && !(_self.Is(Job::Star) && _star.Index == i);
        // Falling stars count too, so the bot can be on its way before they land. One that is gone
        // at 100 s must be reached by 98 s.
        if ((state == StarState::Falling || state == StarState::Lying) && star.Biome <= _view.OpenBiome() && arrives <= star.GoneAt() - StarMargin &&
            !isPeoples)
            spots.push_back({i, star.Position()});
    }
    // The factor of 100 turns the 400 m into 40 km, in effect no limit.
    const bool isAnywhere = _view.Farm.MountCount == 0 || (_self.Options.Qa & EggBotQa::Stars);
    return Fetch(_star, Star, spots, "a Shooting Star fell", isAnywhere ? 100.0f : 1.0f);
}

void LyingAbout::StarAct()
{
    const auto& stars = _view.Room.Stars;
    if (_star.Index >= stars.Count())
        return _self.Finish(Job::Star, "the star is gone");
    const StarNet& star = stars[_star.Index];
    const StarState state = star.StateAt(_view.Now);
    if (state != StarState::Falling && state != StarState::Lying)
        return _self.Finish(Job::Star, state == StarState::Taken ? "the star is taken" : "the star faded");
    // Until people have had their time, a pool bot waits beside the star instead of stepping on
    // it.
    const bool mayTake = state == StarState::Lying && !(LeavesToPeople() && _view.Now < star.LandsAt + ShootingStars::PoolBotWait);
    if (mayTake)
    {
        StandOn(_star, Star, star.Position());
        return;
    }
    if (_self.DistanceTo(star.Position()) > BesideStar)
        GoTo(_star, Star, star.Position());
    else
        _self.Stand();
    _self.LookAt(star.Position());
    // Waiting must not count as standing on it, or `StandAtMost` could run out as soon as the star
    // may be taken.
    _star.ThereSince.reset();
}

// Butterflies, for players with a net

bool LyingAbout::ButterflyNow()
{
    const EggRunner& room = _view.Room;
    // The start of the bloom marks the event for the share, while its end marks what was left to
    // people. A later bloom with another end lifts that by itself.
    const int taken = _butterflyShare.Taken(room.ButterfliesFrom, _self.Tally.ButterfliesCaught);
    if (!room.ButterfliesOn() || !_view.Farm.Net || _view.Carrying() || _self.Engaged() ||
        (_view.PeopleHere() && ((_self.Options.PoolBot && taken >= ButterfliesAtMost) || _butterfliesLeftUntil == room.ButterfliesUntil)))
        return false;
    std::vector<Spot> spots;
    for (int i = 0; i < room.Butterflies.Count(); ++i)
        if (const ButterflyNet& butterfly = room.Butterflies[i]; butterfly.Here() && butterfly.Biome <= _view.OpenBiome())
            spots.push_back({i, butterfly.Spot()});
    return Fetch(_butterfly, Butterfly, spots, "a butterfly near (the net)");
}

void LyingAbout::ButterflyAct()
{
    const EggRunner& room = _view.Room;
    if (!room.ButterfliesOn() || _butterfly.Index >= room.Butterflies.Count() || !room.Butterflies[_butterfly.Index].Here())
        return _self.Finish(Job::Butterfly, "the butterfly is gone");
    const ButterflyNet& butterfly = room.Butterflies[_butterfly.Index];
    if (!GoTo(_butterfly, Butterfly, butterfly.Spot()))
        return;
    // The bot walks to the butterfly's fixed `Spot` but looks where it flies now, reckoned in
    // seconds since the bloom began.
    _self.LookAt(butterfly.PositionAt(_view.Now - room.ButterfliesFrom));
    if (_self.Clock - *_butterfly.ThereSince >= CatchHold && _self.AskErrand(EggRequest::Catch, _butterfly.Index))
        _self.Say("catch butterfly {} with the net", _butterfly.Index);
}

void LyingAbout::OnCatch(ActionResult result)
{
    // Whatever the answer, another request has to wait out `CatchHold` again.
    _butterfly.ThereSince.reset();
    switch (result)
    {
    case ActionResult::Ok:
        ++_self.Tally.ButterfliesCaught;
        return _self.PlanNow();
    case ActionResult::LeftForPeople:
        _butterfliesLeftUntil = _view.Room.ButterfliesUntil;
        return _self.Finish(Job::Butterfly, "the bloom's other butterflies are left to people");
    case ActionResult::TooFar:
        // While tries are left the job stays as it is, and `ButterflyAct` asks again. After that
        // it is treated like any other refusal.
        if (_self.TryAgain(3))
            return;
        [[fallthrough]];
    default:
        // The answer may come when the bot is already at another job, which `Skip` must not
        // finish. The log then reads like "catch: TooFar: the butterfly".
        if (_self.Is(Job::Butterfly))
            Skip(_butterfly, Butterfly, Refusal("catch", result) + ":");
    }
}

// Pumpkins in the dimension

bool LyingAbout::PumpkinNow()
{
    const EggRunner& room = _view.Room;
    const int taken = _pumpkinShare.Taken(room.PumpkinsUntil, _self.Tally.PumpkinsTaken);
    if (!room.PumpkinsOn() || _view.Carrying() || _view.Held() || _self.Engaged() ||
        (LeavesToPeople() && (taken >= PumpkinsAtMost || _pumpkinsLeftUntil == room.PumpkinsUntil)) ||
        (_self.Options.AimRebirth && _brain.Shopping.RebirthStill()))
        return false;
    std::vector<Spot> spots;
    // Two seconds must be left over on arrival: 30 m at 6 m/s take 5 s, so the collection must
    // last more than 7 s.
    for (int i = 0; i < room.Pumpkins.Count(); ++i)
        if (const PumpkinNet& pumpkin = room.Pumpkins[i]; pumpkin.Here() && _view.InReach(pumpkin.Position()) &&
                                                          room.PumpkinsSecondsLeft() - 2.0 > _self.TripTo(pumpkin.Position()) / _self.TripSpeed())
            spots.push_back({i, pumpkin.Position()});
    return Fetch(_pumpkin, Pumpkin, spots, "the Pumpkin Collection", _self.Options.Qa & EggBotQa::Pumpkins ? 100.0f : 1.0f);
}

void LyingAbout::PumpkinAct()
{
    const auto& pumpkins = _view.Room.Pumpkins;
    if (!_view.Room.PumpkinsOn() || _pumpkin.Index >= pumpkins.Count() || !pumpkins[_pumpkin.Index].Here())
        return _self.Finish(Job::Pumpkin, "the pumpkin is gone");
    // Standing there in vain is taken to mean that the rest is for people. `PumpkinNow` heeds this
    // while the bot leaves things to them, until a collection with another end. A walk that fails
    // doesn't count.
    if (StandOn(_pumpkin, Pumpkin, pumpkins[_pumpkin.Index].Position()))
        _pumpkinsLeftUntil = _view.Room.PumpkinsUntil;
}

// The vault's two lost parts

bool LyingAbout::LostPartNow()
{
    if (_view.Farm.Blaster || _view.Carrying() || _self.Engaged())
        return false;
    std::vector<Spot> spots;
    // Here the index is the number of the part, the same in the farm, the biomes and the layout's
    // spots.
    for (int part = 0; part < VaultRules::LostPartCount; ++part)
        if (!_view.Farm.HasLostPart(part) && _view.BiomeOpen(VaultRules::LostPartBiomes[part]))
            spots.push_back({part, ValleyLayout::Current().LostPartSpots[part]});
    return Fetch(_lostPart, LostPart, spots, "a Lost Part near");
}

bool LyingAbout::LostPartStill() const
{
    // Being engaged bars the start in `LostPartNow` but doesn't end a walk that has begun.
    return !_view.Farm.Blaster && !_view.Carrying() && !_view.Farm.HasLostPart(_lostPart.Index);
}

void LyingAbout::LostPartAct()
{
    if (!LostPartStill())
        return _self.Finish(Job::LostPart, "the Lost Part is ours");
    StandOn(_lostPart, LostPart, ValleyLayout::Current().LostPartSpots[_lostPart.Index]);
}

// What a lost dog remembers

bool LyingAbout::MemoryNow()
{
    // Pool bots leave memories alone as soon as people are here, with no share of their own as
    // with crystals.
    if (LeavesToPeople() || _view.Carrying() || _view.Farm.EchoEggGiven() || _self.Engaged())
        return false;
    std::vector<Spot> spots;
    for (int memory = 0; memory < EchoRules::MemoryCount; ++memory)
        if (const Vec3& at = DimensionLayout::Current().MemorySpots[memory];
            !_view.Farm.HasMemory(memory) && EchoRules::SpaceOf(memory) != EggSpace::Hollow && _view.InReach(at))
            spots.push_back({memory, at});
    return Fetch(_memory, Memory, spots, "Echo's memory near", _self.Options.Qa & EggBotQa::Echo ? 100.0f : 1.0f);
}

bool LyingAbout::MemoryStill() const
{
    // Reads the index that `Fetch` chose, so it makes sense after `MemoryNow` has taken the job.
    return !LeavesToPeople() && !_view.Carrying() && !_view.Farm.HasMemory(_memory.Index) && !_view.Farm.EchoEggGiven();
}

void LyingAbout::MemoryAct()
{
    // Asked again each frame, as picking the memory up is what normally makes it false; the farm
    // then tells which ending to log.
    if (!MemoryStill())
        return _self.Finish(Job::Memory, _view.Farm.HasMemory(_memory.Index) ? "Echo's memory is found" : "the memory is let be");
    StandOn(_memory, Memory, DimensionLayout::Current().MemorySpots[_memory.Index]);
}

}
