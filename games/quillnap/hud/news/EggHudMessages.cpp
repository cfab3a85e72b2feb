#include "games/quillnap/hud/news/EggHudMessages.h"

#include <bitset>

#include "platform/ui/UiRoot.h"

// How news is told, and how some of it waits for what belongs to it.
namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr double LongestWait = 1.5;
constexpr size_t MostIncomes = 256;

/// The text for eggs that are something special; null for the nests'.
const char* HatchedKey(EggKind kind)
{
    switch (kind)
    {
    case EggKind::Monster: return "quillnap.msg.monster_hatched";
    case EggKind::Rift: return "quillnap.msg.rift_hatched";
    case EggKind::Lab: return "quillnap.msg.lab_hatched";
    case EggKind::Experiment: return "quillnap.msg.experiment_hatched";
    case EggKind::Extinct: return "quillnap.msg.extinct_hatched";
    case EggKind::Secret: return "quillnap.msg.secret_hatched";
    case EggKind::Pumpkin: return "quillnap.msg.pumpkin_hatched";
    case EggKind::Nest: break;
    }
    return nullptr;
}

bool CarriesMonster(uint64_t agent, int species)
{
    const EggAgent* a = EggAgent::ById(agent);
    return a && a->IsSpawned() && a->Carry->IsMonster() && a->Carry->Species == species;
}

}

void EggHudMessages::Toast(const std::string& text, float seconds, bool danger)
{
    if (UiRoot* ui = UiRoot::Instance())
        ui->Toast(text, danger, seconds);
}

void EggHudMessages::Banner(const std::string& title, const std::string& text, float seconds, bool danger)
{
    if (UiRoot* ui = UiRoot::Instance())
        ui->Column().Banner(title, text, seconds, danger);
}

void EggHudMessages::Whisk(std::string_view line) const { Say("quillnap.whisk.says", {T(line)}, 6.0f); }

std::string EggHudMessages::EggOf(const EggNews& n, int incubator, uint64_t carrier, uint64_t otherCarrier) const
{
    const int species = n.E.Species();
    const auto& incubators = n.M.Room.Incubators;
    const IncubatorNet egg = incubator >= 0 && incubator < incubators.Count() ? incubators[incubator] : IncubatorNet();
    const bool isMonster = (egg.IsMonster() && egg.Species == species) || CarriesMonster(carrier, species) || CarriesMonster(otherCarrier, species);
    return EggHudFormat::EggName(_w.L, species, isMonster);
}

std::string EggHudMessages::HatchTime(const EggNews& n, EggKind kind) const
{
    const Logic::Species* species = SpeciesCatalog::At(n.E.Species());
    return _w.Time(Economy::IncubationSeconds(n.M.Farm, n.SlotIndex(), kind, species ? species->Rarity : Rarity::Rare));
}

// What comes in

void EggHudMessages::OnEvent(const HudMoment& m, const EggEvent& e)
{
    const Logic::Species* species = SpeciesCatalog::At(e.Species());
    const uint64_t me = m.Me.ObjectId();
    const EggNews n{m, e, e.Who() == me, e.Other() == me, Species(e.Species()), RarityOf(species)};
    for (const auto tell : {&EggHudMessages::TellThefts, &EggHudMessages::TellFarm, &EggHudMessages::TellRift, &EggHudMessages::TellRaid,
                            &EggHudMessages::TellLab, &EggHudMessages::TellForest, &EggHudMessages::TellRace, &EggHudMessages::TellDimension,
                            &EggHudMessages::TellTrain})
        if ((this->*tell)(n))
            return;
}

void EggHudMessages::OnResult(EggRequest request, ActionResult result)
{
    if (const auto toast = Answers.OnResult(request, result))
        Toast(toast->Text, toast->Seconds, toast->Danger);
}

void EggHudMessages::OnMessage(EggMessage message, int value)
{
    if (const auto toast = Answers.OnMessage(message, value))
        Toast(toast->Text, toast->Seconds, toast->Danger);
}

// What waits

void EggHudMessages::Wait(std::function<bool(const HudMoment&, bool)> tell)
{
    _later.push_back({Clock::Real() + LongestWait, std::move(tell)});
}

void EggHudMessages::Tick(const HudMoment& m)
{
    const double now = Clock::Real();
    if (_incomes.size() > MostIncomes)
        _incomes.clear();
    for (const PetNet& pet : m.Me.Pets)
        _incomes[pet.Id] = pet.Income;

    std::erase_if(_hatches, [&](const Hatch& hatch)
    {
        const auto pet = std::ranges::find(m.Me.Pets.begin(), m.Me.Pets.end(), hatch.PetId, &PetNet::Id);
        const bool isThere = pet != m.Me.Pets.end();
        if (!isThere && now < hatch.Until)
            return false;
        TellHatch(hatch, isThere ? &*pet : nullptr);
        return true;
    });
    std::erase_if(_deposits, [&](const Deposit& deposit)
    {
        const int at = m.Plot * PlotSpec::IncubatorSpots + deposit.Slot;
        const IncubatorNet* egg = m.Plot >= 0 && at < m.Room.Incubators.Count() ? &m.Room.Incubators[at] : nullptr;
        const bool isThere = egg && egg->HasEgg() && egg->Species == deposit.Species;
        if (!isThere && now < deposit.Until)
            return false;
        TellDeposit(m, deposit, isThere ? egg : nullptr);
        return true;
    });
    std::erase_if(_later, [&](const Later& later) { return later.Tell(m, now >= later.Until); });
    WatchLute(m);
}

void EggHudMessages::TellHatch(const Hatch& hatch, const PetNet* pet) const
{
    const std::string name = Species(hatch.Species), bonus = pet ? EggHudFormat::Have(_w.L, pet->Income * Economy::IndexRewardSeconds) : "";
    const std::string discovered = pet ? T("quillnap.msg.new_species", {name, bonus}) : T("quillnap.msg.new_species_plain", {name});
    if (hatch.IndexOnly)
    {
        if (hatch.IsFirst)
            Toast(discovered, 5.0f);
        return;
    }
    const Logic::Species* species = SpeciesCatalog::At(hatch.Species);
    const char* special = HatchedKey(hatch.From);
    std::string what = hatch.IsFirst ? discovered : T("quillnap.msg.hatched", {name});
    if (special)
    {
        const std::string news = pet ? T("quillnap.msg.new_in_index", {bonus}) : T("quillnap.msg.new_in_index_plain");
        what = Joined({T(special, {name, RarityOf(species)}), hatch.IsFirst ? news : ""});
    }
    const bool isLong = special || hatch.Parasites > 0 || hatch.Mutated >= Mutation::Fractured;
    Toast(Joined({what, MutationPart(hatch.Mutated), hatch.Mutated == Mutation::Fractured ? T("quillnap.msg.potion_used") : "",
                  hatch.Mutated == Mutation::Scrambled ? T("quillnap.msg.serum_used") : "",
                  pet && pet->IsHuge() ? T("quillnap.pen.huge") : "",
                  pet && !pet->Equipped ? T("quillnap.msg.to_storage") : "", hatch.Parasites > 0 ? ParasitePart(hatch.Parasites) : ""}),
          isLong ? 6.0f : 5.0f);
}

std::string EggHudMessages::ParasitePart(int count) const
{
    return count >= Economy::FrogFeed ? T("quillnap.msg.parasite_enough", {count}) : T("quillnap.msg.parasite", {count, Economy::FrogFeed});
}

/// Comes out together with a pet: then one line tells both.
void EggHudMessages::FoundParasite(int species, int count)
{
    const auto isIts = [species](const Hatch& hatch) { return hatch.Species == species && hatch.Parasites == 0; };
    const auto hatch = std::find_if(_hatches.rbegin(), _hatches.rend(), isIts);
    if (hatch != _hatches.rend())
        hatch->Parasites = std::max(1, count);
    else
        Say("quillnap.msg.parasite_found", {ParasitePart(std::max(1, count))}, 5.0f);
}

void EggHudMessages::QueueHatch(const EggNews& n, EggKind from, bool indexOnly)
{
    _hatches.push_back({.PetId = n.E.Pet(), .Species = n.E.Species(), .Mutated = n.E.Mutated(), .IsFirst = n.E.NewSpecies(),
                        .From = from, .IndexOnly = indexOnly, .Until = Clock::Real() + LongestWait});
}

void EggHudMessages::QueueDeposit(const EggNews& n, bool isStolen)
{
    if (n.E.Incubator() < 0)
        return;
    const int slot = n.E.Incubator() % PlotSpec::IncubatorSpots;
    const auto queued = std::ranges::find(_deposits, slot, &Deposit::Slot);
    if (queued == _deposits.end())
        _deposits.push_back({slot, n.E.Species(), isStolen, Clock::Real() + LongestWait});
    else
        queued->IsStolen |= isStolen;
}

void EggHudMessages::TellDeposit(const HudMoment& m, const Deposit& deposit, const IncubatorNet* egg) const
{
    const std::string name = EggHudFormat::EggName(_w.L, deposit.Species, egg && egg->IsMonster());
    const Logic::Species* species = SpeciesCatalog::At(deposit.Species);
    const int slot = deposit.Slot + 1;
    double left = -1.0;
    if (egg)
        left = std::max(0.0, egg->ReadyAt - m.Now);
    else if (!deposit.IsStolen && species)
        left = Economy::IncubationSeconds(m.Farm, deposit.Slot, EggKind::Nest, species->Rarity);
    if (left < 0.0)
        Say("quillnap.msg.stolen", {name});
    else if (left < 1.0)
        Say(deposit.IsStolen ? "quillnap.msg.stolen_ready" : "quillnap.msg.deposited_ready", {name, slot});
    else
        Say(deposit.IsStolen ? "quillnap.msg.stolen_in" : "quillnap.msg.deposited", {name, slot, _w.Time(left)});
}

void EggHudMessages::WaitForEgg(const HudMoment& m, std::function<bool(const IncubatorNet&)> isIt, std::function<void(const BoughtEgg&)> tell)
{
    const auto slotsWith = [](const HudMoment& at, const std::function<bool(const IncubatorNet&)>& test)
    {
        std::bitset<PlotSpec::IncubatorSpots> slots;
        const int first = at.Plot * PlotSpec::IncubatorSpots;
        for (int i = 0; at.Plot >= 0 && i < PlotSpec::IncubatorSpots && first + i < at.Room.Incubators.Count(); ++i)
            slots[i] = test(at.Room.Incubators[first + i]);
        return slots;
    };
    Wait([=, this, before = slotsWith(m, &IncubatorNet::HasEgg)](const HudMoment& at, bool last)
    {
        const auto fresh = slotsWith(at, isIt) & ~before;
        if (fresh.none() && !last)
            return false;
        BoughtEgg bought;
        if (fresh.any())
        {
            const int slot = std::countr_zero(fresh.to_ulong());
            const IncubatorNet& egg = at.Room.Incubators[at.Plot * PlotSpec::IncubatorSpots + slot];
            bought = {egg.Species, RarityOf(static_cast<Rarity>(egg.Rarity)), _w.Time(egg.ReadyAt - at.Now), slot + 1};
        }
        tell(bought);
        return true;
    });
}

/// Tells the lute's player when it works again.
void EggHudMessages::WatchLute(const HudMoment& m)
{
    const bool cools = _hasPlayedLute && m.Farm.Lute && m.Farm.LuteCooldownLeft(m.Now) > 0.0;
    if (std::exchange(_luteCools, cools) && !cools && m.Farm.Lute)
        Say("quillnap.msg.lute_ready", {}, 3.0f);
}

}
