// Players come, get their farms, and leave. What they earned meanwhile and the waits they owe are kept for them.

#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

// Ties players, plots and farms together as people come and go. A player whose farm isn't there
// yet gets a fresh one marked Loading, and AttachFarm later puts the real one in its place; both
// pass through Normalized. Waits and held pay are stored by user id, apart from the player, so
// they outlast a leave: RemovePlayer stores the waits, and the next AddPlayer takes them back.
// Adding somebody who is already here returns them unchanged.
SimPlayer* EggSim::AddPlayer(const std::string& userId, int plot, std::optional<FarmState> farm, bool isBot, bool isPerson,
                             double utcNow)
{
    if (SimPlayer* here = Find(userId))
        return here;
    // A negative plot asks for the first one without an owner. If all are taken, the search gives
    // Plots.size(), which the next check turns into null.
    if (plot < 0)
        plot = static_cast<int>(std::ranges::find(Plots, nullptr, &PlotState::Owner) - Plots.begin());
    if (plot >= static_cast<int>(Plots.size()) || Plots[plot].Owner)
        return nullptr;
    if (!Started)
        UtcNow = utcNow;

    const bool loading = !farm.has_value();
    SimPlayer& p =
        Players.emplace_back(userId, plot, Normalized(loading ? FarmState::Fresh() : std::move(*farm)), isBot, isPerson);
    p.Position = Plots[plot].Spec->Spawn;
    p.Loading = loading;
    Plots[plot].SetOwner(&p);
    p.Recount();
    CountPeople();
    GiveBackWaits(p);
    PayHeld(p);
    return &p;
}

FarmState EggSim::Normalized(FarmState farm)
{
    FarmRules::Upgrade(farm);
    farm.PetsMalformed = farm.EggsMalformed = farm.IndexMalformed = farm.ItemsMalformed = farm.OwedMalformed =
        farm.MountsMalformed = farm.StatsMalformed = false;
    const auto malformed = [](const PetRecord& pet) { return pet.Malformed; };
    std::erase_if(farm.Mounts, malformed);
    // A mount is never equipped; UseStar clears the same flag when it makes one.
    for (PetRecord& mount : farm.Mounts)
        mount.Eq = false;
    std::erase_if(farm.Pets, malformed);
    // With 3 incubators, slots 0 to 2 stay and an egg in slot 3 is dropped.
    std::erase_if(farm.Eggs,
                  [&](const EggRecord& egg) { return egg.Malformed || egg.Slot < 0 || egg.Slot >= farm.Incubators; });

    // Takes off the poorest earner each round. With 5 equipped and room for 3, it runs twice and
    // the three best stay on.
    for (int tooMany = farm.EquippedCount() - farm.Capacity(); tooMany > 0; --tooMany)
    {
        PetRecord* poorest = nullptr;
        for (PetRecord& pet : farm.Pets)
            if (pet.Eq && (!poorest || Economy::PetIncome(pet) < Economy::PetIncome(*poorest)))
                poorest = &pet;
        poorest->Eq = false;
    }
    return farm;
}

void EggSim::AttachFarm(SimPlayer& p, FarmState farm)
{
    // Done while the old farm is still in place, since the eggs in other hands were taken from it.
    CancelCarriesFrom(p);
    Plots[p.Plot].Taken.fill(false);
    p.Farm = Normalized(std::move(farm));
    p.Recount();
    p.Dirty = false;
    p.Loading = false;
    if (p.Riding() && !p.Farm.Mount(p.RidingId))
        Unseat(p, UnseatCause::Gone, false);
    p.WispShown = false;
    p.WispStage = 0;
    // Must follow the clearing of Loading, or nothing would be paid, and of Dirty, or the mark
    // that a payment sets would be lost.
    PayHeld(p);
}

/// Eggs of this farm vanish from the hands of others. Their records never left it.
void EggSim::CancelCarriesFrom(const SimPlayer& owner)
{
    for (SimPlayer& carrier : Players)
    {
        if (&carrier == &owner || !carrier.Carry || carrier.Carry->Owner != owner.UserId)
            continue;
        // The hands are emptied before the event goes out; the copy supplies its details.
        const CarriedEgg egg = *std::exchange(carrier.Carry, std::nullopt);
        Emit(SimEventKind::Returned, {.UserId = owner.UserId,
                                      .OtherUserId = carrier.UserId,
                                      .Species = egg.Species,
                                      .Rarity = egg.Rarity,
                                      .Plot = owner.Plot,
                                      .Slot = egg.FromSlot()});
    }
}

bool EggSim::RemovePlayer(std::string_view userId)
{
    const auto found = std::ranges::find(Players, userId, &SimPlayer::UserId);
    if (found == Players.end())
        return false;
    SimPlayer& p = *found;
    // From here to the erase, each step still needs the player, because p refers into Players.
    DropCarry(p);
    CancelCarriesFrom(p);
    KeepWaits(p);
    if (Race.InIt(p.UserId))
        RacerOut(*Race.Of(p.UserId), RaceOut::Left);
    if (Mushrooms.Active() && Mushrooms.UserId == p.UserId)
        Mushrooms.Reset();
    LeaveTrain(p);
    std::erase_if(Traps, [&](const Trap& trap) { return trap.OwnerUserId == p.UserId; });
    // The plot holds a pointer to the player, so it has to let go before the erase.
    Plots[p.Plot].SetOwner(nullptr);
    Players.erase(found);
    CountPeople();
    return true;
}

SimPlayer* EggSim::Find(std::string_view userId)
{
    const auto found = std::ranges::find(Players, userId, &SimPlayer::UserId);
    return found == Players.end() ? nullptr : &*found;
}

void EggSim::CountPeople() { PeopleHere = static_cast<int>(std::ranges::count(Players, true, &SimPlayer::IsPerson)); }

void EggSim::KeepWaits(const SimPlayer& p)
{
    const auto over = [&](const KeptWaits& waits) {
        return waits.LuteReadyAt <= Now && waits.MushroomRetryAt <= Now && waits.MountReadyAt <= Now &&
               waits.BoostReadyAt <= Now;
    };
    // Clears out everybody's finished waits, so the map doesn't keep those who never return. A
    // wait that ends exactly at Now counts as over.
    std::erase_if(_keptWaits, [&](const auto& entry) { return over(entry.second); });
    if (over(p))
        _keptWaits.erase(p.UserId);
    else
        _keptWaits.insert_or_assign(p.UserId, p);
}

void EggSim::GiveBackWaits(SimPlayer& p)
{
    const auto kept = _keptWaits.extract(p.UserId);
    if (kept.empty())
        return;
    // The later time wins, so coming back can't shorten a wait: 40 kept against 0 on the new
    // player gives 40.
    for (double KeptWaits::*wait : {&KeptWaits::LuteReadyAt, &KeptWaits::MushroomRetryAt, &KeptWaits::MountReadyAt,
                                    &KeptWaits::BoostUntil, &KeptWaits::BoostReadyAt})
        p.*wait = std::max(p.*wait, kept.mapped().*wait);
}

void EggSim::PayHeld(SimPlayer& p)
{
    if (p.Loading)
        return;
    // Taken out of the map before paying, so no entry can be paid twice.
    const auto held = _heldPay.extract(p.UserId);
    if (held.empty())
        return;
    for (const HeldPay& pay : held.mapped())
        PayOrHold(p, pay);
}

}
