/*
 * Plays a whole room without people, as a load for long tests. Each step has two halves: Act lets
 * every player take one decision, and Advance moves the clock, steps the room and applies knocks.
 * Players work through a ring of errands built once at the start, each an action with or without a
 * place; carrying eggs home, races, chases and fights come before them. An errand's action may be
 * refused, and its player simply goes on to the next. Only Advance moves time, so everything in
 * Act happens at the time of the previous step.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/events/HungryFrog.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// A full room that plays by itself: eight players of different tastes who walk to everything there is, do it, and get in each
/// other's way. They move as phones would make them, and know only what a player could see.
class ScriptedRoom
{
public:
    static constexpr double Utc0 = 1.8e9;
    static constexpr float Dt = 0.1f;

    explicit ScriptedRoom(uint64_t seed) : Room(seed)
    {
        Room.Step(0.0, 0.0f, Utc0);
        for (int i = 0; i < 8; ++i)
        {
            const bool bot = i >= 6;
            // Players 0 to 5 are people, 6 and 7 bots. The actor keeps the player's address, and
            // the errands refer to it and to this object, so both must keep their place in memory
            // from here on.
            _actors.push_back({.P = Room.AddPlayer("player-" + std::to_string(i), -1, FarmOf(i), bot, !bot, Utc0), .Taste = i});
            _actors.back().Errands = ErrandsOf(_actors.back());
        }
    }

    /// Events stay until the next call.
    void Step()
    {
        Act();
        Advance();
    }

    /// The players' part of a step.
    void Act()
    {
        Room.Events.clear();
        for (Actor& actor : _actors)
            Act(actor);
    }

    /// The room's part.
    void Advance()
    {
        _now += Dt;
        Room.Step(_now, Dt, Utc0 + _now);
        for (Actor& actor : _actors)
        {
            // The room only hands out the push. It is applied here, and clamped like any walk, so
            // that nobody is thrown through a closed gate.
            if (const auto knock = actor.P->TakeKnock())
                actor.P->Position = Clamp(*actor.P, actor.P->Position + *knock);
            actor.P->TakeMove();
        }
    }

    EggSim Room;

private:
    /// A place to go to, and what to do there. Without a place, where one stands.
    struct Errand
    {
        std::optional<Vec3> Place;
        std::function<void()> Do;
    };

    struct Actor
    {
        SimPlayer* P;
        int Taste;
        std::vector<Errand> Errands;
        size_t Next = 0;
        double Since = 0.0;    ///< began the present errand
    };

    /// The first is new; the others have come far, each with what its errands use up.
    static FarmState FarmOf(int taste)
    {
        FarmState farm = FarmState::Fresh();
        if (taste == 0)
            return farm;
        farm.Speed = 2e11;
        farm.Money = 1e12;
        farm.Treadmill = 5;
        farm.Incubators = 8;
        farm.Rebirths = 4;
        farm.BestBiome = 5;
        farm.Forest = taste % 2 == 0;
        farm.Mounts.push_back({.Id = farm.NextPetId++, .S = "meadow.chick"});
        farm.Items = {.Crystals = 30,
                      .Parasites = 10,
                      .Tokens = 900,
                      .Potions = 1,
                      .Charms = 3,
                      .Samples = 20000,
                      .Essences = 2,
                      .Stars = 1,
                      .Candy = 5000};
        farm.MechPoints = 45;
        farm.Owed.emplace_back(SpeciesCatalog::Prototype.Id);
        if (taste == 2)
            for (const Species* species : {&SpeciesCatalog::Archon, &SpeciesCatalog::Burner})
                farm.Pets.push_back({.Id = farm.NextPetId++, .S = std::string(species->Id), .B = 8});
        return farm;
    }

    Vec3 Clamp(const SimPlayer& p, const Vec3& to) const { return Spaces::Clamp(to, p.Farm.Speed, p.Farm.Forest); }

    /// True on arrival. Into another space the way leads through portals.
    bool Walk(SimPlayer& p, Vec3 to, float arrive = 1.0f)
    {
        const EggSpace space = p.Space(), wanted = Spaces::Of(to);
        // The hollow is reached from the dimension by train, so that way is not sent to a portal;
        // the way out of the hollow is.
        if (space != wanted && !(space == EggSpace::Dimension && wanted == EggSpace::Hollow))
        {
            to = PortalRules::PortalOf(space);
            // Goes right onto the portal's point instead of stopping a unit short.
            arrive = 0.0f;
        }
        const float distance = Flat::DistanceXZ(p.Position, to);
        const float stride = p.RunSpeed(_now) * Dt;
        // Checked before anything that holds a player, so one who is already there has arrived
        // even when held. At a portal the spaces still differ and the answer stays false.
        if (distance <= arrive)
            return space == wanted;
        if (stride <= 0.0f || p.Held(_now) || p.OnTrain())
            return false;
        const Vec3 way = Flat::DirectionXZ(p.Position, to);
        p.Yaw = HeadingOf(way);
        p.MoveInput = {way.x, way.z};
        // A stride that would pass the target ends on it: at a run speed of 20 it is 2 units, and
        // from 1.5 away the player lands exactly there. Without this it would swing to and fro
        // around the target.
        p.Position = Clamp(p, stride >= distance ? Flat::OnGround(to) : p.Position + way * stride);
        return false;
    }

    const PlotSpec& HomeOf(const SimPlayer& p) const { return ValleyLayout::Plot(p.Plot); }

    // One decision a turn, the first that applies: carry an egg home, race, hunt, fight, go on
    // with the errand. Each of them may walk, so taking two would give a player two strides in one
    // step.
    void Act(Actor& actor)
    {
        SimPlayer& p = *actor.P;
        p.MoveInput = {0.0f, 0.0f};
        if (p.OnTrain() || p.Stunned(_now))
            return;
        // Some booty is shown around until it flies home.
        const bool showsOff = p.Carrying() && !p.Carry->FromNest() && p.Carry->FromSlot() == 0;
        // FreeAtHome comes last because it also hatches and sells. If it says no, the player keeps
        // the egg in hand and goes on with its errands.
        if (p.Carrying() && !showsOff && FreeAtHome(p))
        {
            Walk(p, HomeOf(p).Spawn);
            return;
        }
        if (Races(actor) || (!p.Carrying() && (Hunts(actor) || Fights(actor))))
            return;

        // What lies behind a closed gate is left out, and what leads nowhere is given up after a while.
        Errand& errand = actor.Errands[actor.Next];
        // Clamp returns a place unchanged only when the player may stand there.
        const bool open = !errand.Place || Clamp(p, *errand.Place) == *errand.Place;
        // A closed place is skipped at once; an open one gets 150 seconds from the errand's start,
        // including time lost to races or chases. Errands without a place take one turn each, so a
        // hundred in a row fill 10 seconds.
        if (!errand.Place || (open && Walk(p, *errand.Place)))
            errand.Do();
        else if (open && _now - actor.Since < 150.0)
            return;
        actor.Next = (actor.Next + 1) % actor.Errands.size();
        actor.Since = _now;
    }

    bool FreeAtHome(SimPlayer& p)
    {
        // Away from the own plot the answer is yes unseen. On it, whatever is ready is hatched
        // first, and a nest egg then needs a free slot; booty goes on to the spawn regardless.
        if (ValleyLayout::PlotAt(p.Position) != p.Plot)
            return true;
        Tend(p);
        return Room.Incubators.FreeSlot(p) >= 0 || !p.Carry->FromNest();
    }

    void Tend(SimPlayer& p)
    {
        for (int slot = 0; slot < 8; ++slot)
            Room.Hatching.Hatch(p, slot);
        Room.Farming.EquipBest(p);
        // From the back, because a sale shortens the list and would shift pets not yet visited if
        // this ran forwards. Equipped pets stay, so more than 24 can remain.
        for (size_t i = p.Farm.Pets.size(); i-- > 0 && p.Farm.Pets.size() > 24;)
            if (!p.Farm.Pets[i].Eq)
                Room.Farming.Sell(p, p.Farm.Pets[i].Id);
    }

    /// Runs after whoever carries off an egg of its farm; the thieves after everybody.
    bool Hunts(Actor& actor)
    {
        SimPlayer& p = *actor.P;
        for (SimPlayer& other : Room.Players)
        {
            const bool robbed = other.Carry && other.Carry->Owner == p.UserId;
            // Thieves keep to their kind: taste 1 chases people, taste 7 only the other bot.
            const bool prey =
                other.Carry && other.Carry->FromNest() && (actor.Taste == 1 || actor.Taste == 7) && other.IsBot == p.IsBot;
            if (other.Space() != p.Space() || !(robbed || prey) || Flat::DistanceXZ(other.Position, p.Position) > 60.0f)
                continue;
            Walk(p, other.Position);
            Room.Hands.Snatch(p, other);
            return true;
        }
        return false;
    }

    /// Fighters go where the boss is, or the drones. Now and then they have better things to do.
    bool Fights(Actor& actor)
    {
        SimPlayer& p = *actor.P;
        // Tastes 2 to 5, and not while the rift's number leaves 4 or 5 when divided by 6, so two
        // rifts in six, and the raids meanwhile, go without them.
        if (actor.Taste < 2 || actor.Taste > 5 || Room.Rift.Number % 6 > 3)
            return false;
        if (Room.Rift.Open() && p.Space() == EggSpace::Main && Room.Rift.Biome <= p.OpenTo())
        {
            // Steps of 1.5 radians on a circle of 10, so the four fighters stand at 3.0, 4.5, 6.0
            // and 7.5 and not on each other.
            const float angle = static_cast<float>(actor.Taste) * 1.5f;
            if (Walk(p, Room.Rift.Position + Vec3(std::cos(angle), 0.0f, std::sin(angle)) * 10.0f))
                Shoot(p, Room.Rift.Position);
            return true;
        }
        if (!Room.Raid.On() || p.Space() != EggSpace::Main)
            return false;
        for (const Drone& drone : Room.Raid.Drones)
            if (!drone.Down() && (drone.Index + actor.Taste) % 2 == 0 && drone.Biome <= p.OpenTo())
            {
                if (Walk(p, drone.Ground(), 8.0f))
                    Shoot(p, drone.Position);
                return true;
            }
        return false;
    }

    void Shoot(SimPlayer& p, const Vec3& at)
    {
        p.Yaw = HeadingOf(at - p.Position);
        Room.Slingshot.Fire(p, -1);
    }

    /// Whoever is in the race rides it; the others join if they like races.
    bool Races(Actor& actor)
    {
        SimPlayer& p = *actor.P;
        if (!Room.Race.InIt(p.UserId))
        {
            if (!Room.Race.Joining() || actor.Taste < 4 || p.Carrying() || p.Space() != EggSpace::Main)
                return false;
            if (Walk(p, RaceRules::Gate(), 3.0f))
            {
                Room.Riding.Mount(p, true);
                Room.Race.Join(p);
            }
            return true;
        }
        // It stays entered but goes on with its errands, which can lead it off the start and out
        // of the race.
        if (actor.Taste == 5 && Room.Race.Joining())
            return false;    // forgets it
        // NextRing is held to 9, so that a rider through all ten rings still has a valid one to go
        // to.
        Walk(p, Room.Race.Running() ? Room.Layout.RaceRings[std::min(9, Room.Race.Of(p.UserId)->NextRing)]
                                    : Room.Layout.RaceStart);
        return true;
    }

    /// Grabs what it can carry; in its own biome the guardian wakes.
    void GrabNearest(SimPlayer& p)
    {
        // No distances are compared: nests are tried in list order, Grab refuses what is out of
        // reach or not allowed, and the first one granted ends the search.
        for (const NestState& nest : Room.Nests)
            if (nest.HasEgg() && Room.Hands.Grab(p, nest.Index()) == ActionResult::Ok)
                return;
    }

    std::vector<Errand> ErrandsOf(const Actor& actor)
    {
        // The actions run long after this function has returned. They may hold p and this, which
        // last, but loop variables and the parameters of the helpers below have to be copied in.
        SimPlayer& p = *actor.P;
        const PlotSpec& home = HomeOf(p);
        std::vector<Errand> errands;
        const auto add = [&](std::optional<Vec3> place, std::function<void()> action) {
            errands.push_back({place, std::move(action)});
        };
        const auto nest = [&](int biome, int i) {
            add(Room.Nests[ValleyLayout::NestIndex(biome, i)].Nest.Position, [&] { GrabNearest(p); });
        };

        // At home
        add(home.Spawn, [&] {
            Tend(p);
            Room.Frog.OpenChest(p);
            Room.RiftMarket.UseCharm(p);
            Room.Lab.UseBooster(p, BoosterKind::Speed);
            Room.Lab.UseBooster(p, BoosterKind::Luck);
            // Needs at least one pet, as front() does below: neither is defined for an empty list.
            Room.Butterflies.UseEssence(p, p.Farm.Pets.back().Id);
            Room.Stars.Use(p, p.Farm.Pets.front().Id);
            for (int slot = 0; slot < 8; ++slot)
                Room.RiftMarket.UseLuminous(p, slot);
            for (int item = 0; item <= static_cast<int>(BuyItem::Sakura); ++item)
                Room.Farming.Buy(p, static_cast<BuyItem>(item));
        });
        add(home.LockPost, [&] { Room.Guards.Lock(p); });
        // A hundred turns on the pad are 10 seconds of running on the spot: the input points
        // inward while the position stays.
        for (int i = 0; i < 100; ++i)
            add(home.PadCentre, [&] { p.MoveInput = {HomeOf(p).Inward.x, HomeOf(p).Inward.z}; });
        nest(0, actor.Taste);
        if (actor.Taste == 0)
        {
            for (int biome = 0; biome <= 5; ++biome)
                nest(biome, 1);
            add(home.LockPost, [&] { Room.Farming.Rebirth(p); });
            return errands;
        }

        // Thieves: the neighbours' eggs, and whoever carries one past
        if (actor.Taste == 1 || actor.Taste == 7)
            for (int plot = 0; plot < 8; ++plot)
                for (int slot = 0; slot < 3; ++slot)
                    add(ValleyLayout::Plot(plot).Incubators[slot], [this, &p, plot, slot] { Room.Hands.TakeEgg(p, plot, slot); });
        add({}, [&] {
            for (SimPlayer& victim : Room.Players)
                Room.Hands.Snatch(p, victim);
        });

        nest(actor.Taste, 2);
        add(Room.Layout.PatrolPoint(actor.Taste, 1.0f), [&] { Room.Guards.PlaceTrap(p); });
        add({}, [&] { Room.Forest.PlayLute(p); });
        add({}, [&] { Room.Boosts.Start(p, _now); });
        nest(ValleyLayout::ForestBiome, actor.Taste);

        // Shops and stalls; a wisp that was met before goes back meanwhile
        add(Room.Layout.WispSpots[0], [] {});
        const auto stall = [&](StallKind kind, std::function<void()> action) {
            add(ValleyLayout::StallOf(kind).Position, std::move(action));
        };
        stall(StallKind::FuseMachine, [&] { Room.Farming.Fuse(p, p.Farm.Pets.front().Id); });
        // The counter lives in the stored function, so each round of errands tries the next item:
        // 0, 1, 2, 3, 4 and then 0 again.
        stall(StallKind::BossShop, [&, item = 0]() mutable { Room.RiftMarket.Buy(p, static_cast<BossItem>(item++ % 5)); });
        stall(StallKind::ExperimentShop,
              [&, item = 0]() mutable { Room.Lab.Buy(p, static_cast<ExperimentItem>(item++ % 6)); });
        stall(StallKind::Laboratory, [&] { OfferEggs(p); });
        stall(StallKind::RiftAltar, [&] { OfferUnequipped(p); });
        add(HungryFrog::Position(), [&] { Room.Frog.Feed(p); });
        stall(StallKind::RaceGate, [&] {
            Room.Riding.Mount(p, true);
            Room.Race.Start(p);
        });

        // The valley's sights
        for (const Vec3& spot : Room.Layout.LostPartSpots)
            add(spot, [] {});
        add(Room.Layout.VaultSpot, [&] { Room.Vault.Open(p); });
        for (const Vec3& spot : Room.Layout.CrateSpots)
            add(spot + Vec3(4.0f, 0.0f, 0.0f), [this, &p, spot] { Shoot(p, spot); });
        for (const Vec3& spot : Room.Layout.WispSpots)
            add(spot, [] {});
        add(Room.Layout.ShrineSpot, [&] { Room.RiftMarket.FuseShrine(p); });
        for (int i = 0; i < 3; ++i)
            nest(ValleyLayout::ForestBiome, actor.Taste);
        add(ValleyLayout::TreeSpot - Vec3(4.0f, 0.0f, 0.0f), [] {});
        add(Room.Layout.LuteSpot, [&] { Room.Forest.PlayLute(p); });
        add(ValleyLayout::EnchantShrineSpot, [&] { Room.Butterflies.Trade(p); });
        add(Room.Layout.MushroomRingSpot, [] {});
        // 70 seconds of turns at the ring, in which PlayMushrooms can follow a game.
        for (int i = 0; i < 700; ++i)
            add({}, [&] { PlayMushrooms(p); });
        for (int i = 0; i < 60; ++i)
            add({}, [&] { Collect(p); });

        // The dimension, by train to the hollow and back
        if (actor.Taste < 3)
            return errands;
        // Errands 0, 300 and 600 have a place, 30 units before homes 10, 11 and 12; the 299 after
        // each collect from there, so about 30 seconds a stop.
        for (int i = 0; i < 900; ++i)
            add(i % 300 == 0 ? std::optional(Room.Dimension.HomeOf(10 + i / 300) - Vec3(0.0f, 0.0f, 30.0f)) : std::nullopt,
                [&] { Collect(p); });
        // Walk finds no portal into the hollow, so its spots are left out here.
        for (const Vec3& spot : Room.Dimension.MemorySpots)
            if (Spaces::Of(spot) != EggSpace::Hollow)
                add(spot, [] {});
        add(DimensionLayout::StallOf(StallKind::TicketBooth).Position, [&] { Room.Candy.BuyTicket(p); });
        // 270 seconds in which each turn looks at where the player is now: first to the train,
        // then, in the hollow, to the last memory spot until five memories are held, then to the
        // pumpkin. BuyEgg is asked at either place.
        for (int i = 0; i < 2700; ++i)
            add({}, [&] {
                if (p.Space() == EggSpace::Hollow)
                {
                    if (Walk(p, p.Farm.Memories() < 5 ? Room.Dimension.MemorySpots.back() : GiantPumpkin::Position()))
                        Room.Candy.BuyEgg(p);
                }
                else if (Walk(p, TrainRules::DimensionDoor))
                    Room.Train.Board(p, true);
            });
        add(Room.Nests[80 + actor.Taste].Nest.Position, [&] { GrabNearest(p); });
        return errands;
    }

    void OfferUnequipped(SimPlayer& p)
    {
        std::vector<int> ids;
        for (const PetRecord& pet : p.Farm.Pets)
            if (!pet.Eq && RiftAltar::Offerable(pet))
                ids.push_back(pet.Id);
        if (ids.size() >= 3)
            Room.RiftMarket.Offer(p, ids[0], ids[1], ids[2]);
    }

    void OfferEggs(SimPlayer& p)
    {
        const auto& eggs = p.Farm.Eggs;
        if (eggs.size() >= 3)
            Room.Lab.Offer(p, eggs[0].Slot, eggs[1].Slot, eggs[2].Slot);
    }

    /// Whatever lies about nearby: crystals, stars, pumpkins, butterflies; and heads to shoot.
    void Collect(SimPlayer& p)
    {
        std::optional<Vec3> nearest;
        const auto look = [&](const Vec3& at) {
            if (Spaces::Of(at) == p.Space() &&
                (!nearest || Flat::DistanceXZ(at, p.Position) < Flat::DistanceXZ(*nearest, p.Position)))
                nearest = at;
        };
        for (const Crystal& crystal : Room.Bloom.Crystals)
            if (!crystal.Taken)
                look(crystal.Position);
        for (const ShootingStar& star : Room.Stars.All)
            if (star.Lying(_now))
                look(star.Position);
        for (const Pumpkin& pumpkin : Room.Pumpkins.All)
            if (!pumpkin.Taken)
                look(pumpkin.Position);
        for (const Butterfly& butterfly : Room.Butterflies.All)
            if (!butterfly.Caught && p.Farm.Net)
                look(Room.Butterflies.PositionOf(butterfly));
        // A living head within 20 units comes before gathering, and only for people. Shooting ends
        // the turn without a step.
        for (const PumpkinHead& head : Room.Heads.All)
            if (head.Alive() && p.IsPerson && Flat::DistanceXZ(head.PositionAt(_now), p.Position) < 20.0f)
                return Shoot(p, head.PositionAt(_now));
        if (nearest)
            Walk(p, *nearest, 0.2f);
        Room.Butterflies.Catch(p, -1);
    }

    /// Remembers the order perfectly, most of the time.
    void PlayMushrooms(SimPlayer& p)
    {
        const MushroomGame& game = Room.Mushrooms;
        if (game.UserId != p.UserId || game.Phase != MushroomPhase::Input || game.Wanted() < 0)
            return;
        const Vec3& middle = Room.Layout.MushroomRingSpot;
        const Vec3 wanted = MushroomRing::MushroomAt(middle, game.Wanted());
        // Around the outside, so that no wrong one is on the way.
        const Vec3 out = Flat::DirectionXZ(middle, p.Position);
        const float turn = DeltaAngle(HeadingOf(out), HeadingOf(wanted - middle));
        const bool outside = Flat::DistanceXZ(p.Position, middle) > 5.0f;
        // From 90 degrees off, it first goes out to radius 6 if it is inside 5, then aims at most
        // 25 degrees ahead on that circle in each step, and turns inwards once less than 5 degrees
        // remain.
        if (std::abs(turn) < 5.0f)
            Walk(p, wanted, 0.5f);
        else if (!outside)
            Walk(p, middle + (out == Zero ? Forward : out) * 6.0f, 0.1f);
        else
            Walk(p, middle + HeadingVector(HeadingOf(out) + std::clamp(turn, -25.0f, 25.0f)) * 6.0f, 0.0f);
    }

    double _now = 0.0;
    std::vector<Actor> _actors;
};

}
