#include "games/quillnap/panels/pen/PenItems.h"

#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/logic/economy/MountRules.h"
#include "games/quillnap/logic/events/ForestLute.h"
#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/texts/Reckoning.h"
#include "games/quillnap/texts/StatusLines.h"

namespace Zuvo::Games::Quillnap
{

using namespace EggHudFormat;

namespace
{

constexpr Color RiftColor{0.86f, 0.76f, 1}, WhiskColor{0.6f, 0.95f, 1}, LabColor{0.62f, 1, 0.72f}, GiftColor{1, 0.84f, 0.46f},
    TreeColor{0.62f, 0.96f, 0.74f}, ButterflyColor{0.72f, 0.94f, 1}, EssenceColor{0.86f, 0.78f, 1}, StarColor{1, 0.92f, 0.6f},
    LuteColor{0.8f, 0.92f, 0.7f}, CandyColor{1, 0.74f, 0.4f}, TicketColor{0.8f, 0.76f, 1}, EchoColor{0.76f, 0.9f, 1};

/// Only what changes the lines: money has its own line elsewhere, and nobody sees parts of a second.
FarmNet Steady(FarmNet farm)
{
    farm.Money = farm.IncomePerSec = 0.0;
    for (float* left : {&farm.CharmLeft, &farm.SpeedBoostLeft, &farm.LuckBoostLeft})
        *left = std::ceil(*left);
    return farm;
}

}

PenItems::PenItems(EggPanel& p)
    : _panel(p), _title(p.AddHeading()), _things(p.AddLine()),
      _openChest(p.AddButton([] { EggPanel::Ask(&EggLocalControls::TryOpenChest); }, "btn--primary")), _chestNote(p.AddNote()),
      _feedFrog(p.AddButton([] { EggPanel::Ask(&EggLocalControls::TryFeedFrog); })), _frogNote(p.AddNote()),
      _rift(p.AddLine(RiftColor)), _milestone(p.AddNote()), _potions(p.AddLine()), _charms(p.AddLine()),
      _useCharm(p.AddButton([] { EggPanel::Ask(&EggLocalControls::TryUseCharm); }, "btn--primary")), _charmNote(p.AddNote()),
      _luminous(p.AddLine()), _riftEggs(p.AddLine()), _samples(p.AddLine(WhiskColor)), _vault(p.AddLine()), _mech(p.AddLine(WhiskColor)),
      _pity(p.AddLine(LabColor)), _serums(p.AddLine()), _labEggs(p.AddLine()), _chompy(p.AddLine()), _owed(p.AddLine(GiftColor)),
      _speed(p.AddLine()),
      _useSpeed(p.AddButton([] { EggPanel::Ask(&EggLocalControls::TryUseBooster, BoosterKind::Speed); }, "btn--primary")), _luck(p.AddLine()),
      _useLuck(p.AddButton([] { EggPanel::Ask(&EggLocalControls::TryUseBooster, BoosterKind::Luck); }, "btn--primary")),
      _boostNote(p.AddNote()), _tree(p.AddLine(TreeColor)), _butterflies(p.AddLine(ButterflyColor)), _net(p.AddNote()),
      _essences(p.AddLine(EssenceColor)), _stars(p.AddLine(StarColor)), _lute(p.AddLine(LuteColor)), _candy(p.AddLine(CandyColor)),
      _tickets(p.AddLine(TicketColor)), _echo(p.AddLine(EchoColor))
{
}

void PenItems::Refresh(const EggAgent& me, const EggRunner& room, bool home)
{
    const FarmNet& farm = me.Farm;
    const bool out = room.ButterfliesOn();
    const Shown shown{.Farm = Steady(farm),
                      .Home = home,
                      .HasRoom = EggPanel::HasFreeIncubator(me, room),
                      .AtFrog = EggPanel::Stands(&EggLocalControls::AtFrog),
                      .ButterfliesOut = out,
                      .Butterflies = farm.Net ? EggPanel::Whole(out ? room.ButterfliesSecondsLeft() : room.SecondsToNextButterflies()) : 0,
                      .Lute = EggPanel::Whole(farm.LuteCooldownLeft(room.ServerNow()))};
    if (!_drawn.Changed(shown))
        return;
    ShowThings(shown);
    ShowRift(shown);
    ShowWhisk(shown.Farm);
    ShowBoosters(shown);
    ShowForest(shown);
    ShowDimension(shown.Farm);
    ShowTitle();
}

/// Only over something.
void PenItems::ShowTitle()
{
    const ScrollView& body = _panel.Body;
    bool any = false;
    for (int i = body.IndexOf(_title) + 1; i <= body.IndexOf(_echo); ++i)
        any |= body.Child(i).Style().Get(&ResolvedStyle::Display, Display::Flex) == Display::Flex;
    _panel.Say(_title, any, "quillnap.pen.items_title");
}

void PenItems::ShowThings(const Shown& s)
{
    const FarmNet& farm = s.Farm;
    EggPanel::Say(_things, Items(_panel.L, farm, false));
    const bool hasChest = farm.Chests > 0;
    EggPanel::Offer(_openChest, hasChest, s.Home && s.HasRoom);
    _openChest.SetText(_panel.L.T("quillnap.pen.open_chest", {_panel.N(farm.Chests)}));
    _panel.Say(_chestNote, hasChest && !(s.Home && s.HasRoom), s.Home ? "quillnap.pen.chest_full" : "quillnap.pen.chest_home");

    EggPanel::Offer(_feedFrog, farm.CanFeedFrog(), s.AtFrog);
    _feedFrog.SetText(_panel.L.T("quillnap.pen.feed_frog", {_panel.N(Economy::FrogFeed)}));
    _panel.Say(_frogNote, farm.CanFeedFrog() && !s.AtFrog, "quillnap.pen.frog_where");
}

void PenItems::ShowRift(const Shown& s)
{
    const FarmNet& farm = s.Farm;
    const EggPanel& p = _panel;
    const int toNext = PointsToNextMilestone(farm.Mastery);
    const bool fights = farm.Tokens > 0 || farm.Mastery > 0;
    p.Say(_rift, fights, "quillnap.pen.rift_line", {p.N(farm.Tokens), p.N(farm.MasteryLevel()), p.N(farm.Mastery)});
    p.Say(_milestone, fights && toNext > 0, "quillnap.pen.next_milestone", {p.N(toNext)});
    p.Say(_potions, farm.Potions > 0, "quillnap.pen.potions", {p.N(farm.Potions), Times(p.L, Mutations::Income(Mutation::Fractured))});
    ShowEffect(_charms, "quillnap.pen.charm_on", BossShop::CharmFactor, farm.CharmLeft, "quillnap.pen.charms", farm.Charms);
    EggPanel::Offer(_useCharm, farm.Charms > 0, s.Home);
    _useCharm.SetText(p.L.T("quillnap.pen.use_charm", {Times(p.L, BossShop::CharmFactor), p.L.Duration(BossShop::CharmSeconds)}));
    p.Say(_charmNote, farm.Charms > 0 && !s.Home, "quillnap.pen.charm_home");
    p.Say(_luminous, farm.Luminous > 0, s.Home ? "quillnap.pen.luminous" : "quillnap.pen.luminous_home", {p.N(farm.Luminous)});
    p.Say(_riftEggs, farm.RiftEggs > 0, "quillnap.pen.tickets", {p.N(farm.RiftEggs)});
}

void PenItems::ShowWhisk(const FarmNet& farm)
{
    const EggPanel& p = _panel;
    p.Say(_samples, farm.Samples > 0, "quillnap.pen.samples", {p.N(farm.Samples)});

    const int found = LostPartsFound(farm.LostParts), drones = farm.VaultParts() - found;
    if (farm.Blaster)
        p.Say(_vault, true, "quillnap.pen.blaster", {Times(p.L, VaultRules::BlasterDamage), p.N(VaultRules::SplashEvery)});
    else if (farm.CanOpenVault())
        p.Say(_vault, true, "quillnap.pen.vault_ready", {BiomeName(p.L, VaultRules::VaultBiome)});
    else
        p.Say(_vault, farm.VaultParts() > 0, "quillnap.pen.vault",
              {p.N(found), p.N(VaultRules::LostPartCount), p.N(drones), p.N(VaultRules::DronePartsNeeded)});

    const int next = farm.NextMechMilestone();
    if (next < 0)
        p.Say(_mech, farm.MechPoints > 0, "quillnap.pen.mech_done", {p.N(farm.MechPoints)});
    else
        p.Say(_mech, farm.MechPoints > 0, "quillnap.pen.mech",
              {p.N(farm.MechPoints), p.N(next - farm.MechPoints), MechMilestoneReward(p.L, next)});

    if (farm.LabPity < LabRules::PityTop)
        p.Say(_pity, farm.LabPity > 0, "quillnap.pen.pity", {p.N(farm.LabPity), p.N(LabRules::PityTop)});
    else
        p.Say(_pity, true, "quillnap.pen.pity_top", {p.N(LabRules::PityTop)});
    p.Say(_serums, farm.Serums > 0, "quillnap.pen.serums", {p.N(farm.Serums), Times(p.L, Mutations::Income(Mutation::Scrambled))});
    p.Say(_labEggs, farm.LabTickets > 0, "quillnap.pen.lab_tickets", {p.N(farm.LabTickets)});
    p.Say(_chompy, farm.ChompyOwed(), "quillnap.pen.chompy_owed");
    p.Say(_owed, farm.Owes(), "quillnap.pen.owed", {OwedNames(p.L, farm)});
}

void PenItems::ShowBoosters(const Shown& s)
{
    const FarmNet& farm = s.Farm;
    const Loc& loc = _panel.L;
    const std::string lasts = loc.Duration(Boosters::Seconds);
    ShowEffect(_speed, "quillnap.pen.speed_on", Boosters::SpeedFactor, farm.SpeedBoostLeft, "quillnap.pen.speed_boosts", farm.SpeedBoosts);
    EggPanel::Offer(_useSpeed, farm.SpeedBoosts > 0, s.Home);
    _useSpeed.SetText(loc.T("quillnap.pen.use_speed", {Times(loc, Boosters::SpeedFactor), lasts}));
    ShowEffect(_luck, "quillnap.pen.luck_on", Boosters::LuckFactor, farm.LuckBoostLeft, "quillnap.pen.luck_boosts", farm.LuckBoosts);
    EggPanel::Offer(_useLuck, farm.LuckBoosts > 0, s.Home);
    _useLuck.SetText(loc.T("quillnap.pen.use_luck", {Times(loc, Boosters::LuckFactor), lasts}));
    _panel.Say(_boostNote, (farm.SpeedBoosts > 0 || farm.LuckBoosts > 0) && !s.Home, "quillnap.pen.boost_home");
}

/// One that runs, and how many more there are.
void PenItems::ShowEffect(Label& line, std::string_view key, double factor, float left, std::string_view heldKey, int held)
{
    const Loc& loc = _panel.L;
    EggPanel::Say(line, Joined(loc, {left > 0.0f ? loc.T(key, {Times(loc, factor), loc.Duration(left)}) : "",
                                     held > 0 ? loc.T(heldKey, {loc.Number(held)}) : ""}));
}

void PenItems::ShowForest(const Shown& s)
{
    const FarmNet& farm = s.Farm;
    const EggPanel& p = _panel;
    const bool treeReady = farm.TreeEggs() == EnchantedTree::EggsNeeded;
    p.Say(_tree, farm.Forest && !farm.TreeBloomed(), treeReady ? "quillnap.pen.tree_ready" : "quillnap.pen.tree",
          {p.N(farm.TreeEggs()), p.N(EnchantedTree::EggsNeeded)});
    p.Say(_butterflies, farm.Butterflies > 0 || farm.Net, "quillnap.pen.butterflies",
          {p.N(farm.Butterflies), p.N(EnchantRules::ButterfliesPerEssence)});
    p.Say(_net, farm.Net, s.ButterfliesOut ? "quillnap.pen.net_on" : "quillnap.pen.net", {Clock(p.L, s.Butterflies)});
    p.Say(_essences, farm.Essences > 0, s.Home ? "quillnap.pen.essences" : "quillnap.pen.essences_home",
          {p.N(farm.Essences), Times(p.L, Mutations::Income(EnchantRules::Enchanted))});
    const bool full = farm.MountCount >= MountRules::MaxMounts;
    p.Say(_stars, farm.Stars > 0, full ? "quillnap.pen.stars_full" : s.Home ? "quillnap.pen.stars" : "quillnap.pen.stars_home",
          {p.N(farm.Stars), p.N(MountRules::MaxMounts)});
    const std::string ready = s.Lute > 0 ? p.L.T("quillnap.pen.lute_cool", {p.L.Duration(s.Lute)}) : p.L.T("quillnap.pen.lute_ready");
    p.Say(_lute, farm.Lute, "quillnap.pen.lute", {p.N(ForestLute::LullRadius), p.N(ForestLute::SleepSeconds), ready});
}

void PenItems::ShowDimension(const FarmNet& farm)
{
    const EggPanel& p = _panel;
    p.Say(_candy, farm.Candy > 0, farm.CanBuyPumpkinEgg() ? "quillnap.pen.candy_enough" : "quillnap.pen.candy",
          {p.N(farm.Candy), p.N(GiantPumpkin::Price)});
    p.Say(_tickets, farm.Tickets > 0, "quillnap.pen.train_tickets", {p.N(farm.Tickets)});
    p.Say(_echo, farm.Echo != 0, farm.EchoEggGiven() ? "quillnap.pen.echo_done" : "quillnap.pen.echo",
          {p.N(farm.Memories()), p.N(EchoRules::MemoryCount)});
}

}
