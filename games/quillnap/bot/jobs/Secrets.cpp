/*
 * Runs three errands in which the bot takes what it has gathered to a fixed place and trades it
 * there. For each, the Now method checks the conditions, works out where to stand and sets the
 * job, the Act method walks there and sends the request, and the On method takes the answer. A
 * refusal or a blocked way moves that errand's earliest time forward, and the Still methods read
 * this time, so a failed errand rests before it can start again. The stand or way has to be
 * planned before Act runs, because Act only follows it.
 */
#include "games/quillnap/bot/jobs/Secrets.h"

#include "games/quillnap/bot/EggBotBrain.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

// Metres
constexpr float ShrineReach = 2.6f, EnchantStand = 2.1f, EnchantReach = 2.7f, VaultStand = 2.2f, VaultReach = 2.5f;
constexpr float ForestDetour = 260.0f;

// Seconds
constexpr double NoWayPause = 120.0, VaultHold = 2.1, VaultAnswer = 4.0;

}

// The hill's shrine

bool Secrets::HasPet(const Species& species) const
{
    const auto& pets = _view.Me->Pets;
    return std::ranges::find(pets.begin(), pets.end(), species.Index, &PetNet::Species) != pets.end();
}

// A pool bot holds back while people are there, and both pets must still be held. Now and later
// checks share these conditions, so a pet lost on the way ends the reason for the trip.
bool Secrets::ShrineStill() const
{
    return _self.Clock >= _shrineAt && !_view.Carrying() && !(_self.Options.PoolBot && _view.PeopleHere()) &&
           Gates::IsOpen(ValleyLayout::HillBiome, _view.SpeedStat) && HasPet(SpeciesCatalog::Archon) && HasPet(SpeciesCatalog::Burner);
}

bool Secrets::ShrineNow()
{
    if (!ShrineStill())
        return false;
    PlanShrineWay();
    _self.Set(Job::Shrine, "both of the hill's Divines for the Secret Shrine");
    return true;
}

// Leads around the shrine to its far side, seen from x = 0. With the shrine at x -10, z 0 and the
// bot at x 0, z 20, `in` and `side` are both 1, and the points are (-7.5, 8.2), (-13.5, 6.5) and
// (-12.4, 0). The last point is added without condition, so the way is not empty when ShrineAct
// indexes it.
void Secrets::PlanShrineWay()
{
    const Vec3& shrine = ValleyLayout::Current().ShrineSpot;
    const Vec3& from = _view.Position;
    const float in = shrine.x < 0.0f ? 1.0f : -1.0f, side = from.z >= shrine.z ? 1.0f : -1.0f;
    _shrineWay.clear();
    _shrineStep = 0;
    if ((from.x - shrine.x) * in > -1.5f)
        _shrineWay.push_back({shrine.x + 2.5f * in, 0.0f, shrine.z + 8.2f * side});
    // A bot already on the far side and within 3 m along z can go straight to the last point.
    if (!_shrineWay.empty() || std::abs(from.z - shrine.z) > 3.0f)
        _shrineWay.push_back({shrine.x - 3.5f * in, 0.0f, shrine.z + 6.5f * side});
    _shrineWay.push_back({shrine.x - 2.4f * in, 0.0f, shrine.z});
}

void Secrets::ShrineAct()
{
    const Vec3& shrine = ValleyLayout::Current().ShrineSpot;
    const bool isLast = _shrineStep + 1 == _shrineWay.size();
    const Vec3& next = _shrineWay[_shrineStep];
    // Points on the way count as passed within 1.3 m of the point itself. At the last one the
    // distance to the shrine counts, since the request is about the shrine and not the spot beside
    // it.
    if (_self.Walk(next, isLast ? 0.5f : 1.2f) || _self.DistanceTo(isLast ? shrine : next) <= (isLast ? ShrineReach : 1.3f))
    {
        if (!isLast)
        {
            ++_shrineStep;
            return;
        }
        _self.Stand();
        _self.LookAt(shrine);
        if (_self.AskErrand(EggRequest::FuseShrine))
            _self.Say("fuse the hill's two Divines at the Secret Shrine ({:.1f} m from it)", _self.DistanceTo(shrine));
    }
    else if (_self.Nav.Blocked())
    {
        _shrineAt = _self.Clock + NoWayPause;
        _self.Finish(Job::Shrine, "no way to the shrine");
    }
}

void Secrets::OnShrine(ActionResult result)
{
    if (result == ActionResult::TooFar && _self.TryAgain(3))
        return;
    if (result == ActionResult::Ok)
    {
        ++_self.Tally.ShrineFused;
        _brain.Shopping.EquipSoon();
        return _self.Finish(Job::Shrine, "fused the Divines into Aetheron");
    }
    // The pause depends on what has to change first: 60 s when not allowed, 120 s without the
    // Divines, 300 s for other refusals.
    _shrineAt = _self.Clock + (result == ActionResult::NotAllowed ? 60.0 : result == ActionResult::NoDivines ? 120.0 : 300.0);
    _self.Finish(Job::Shrine, Refusal("shrine", result));
}

// The forest's shrine

bool Secrets::EnchantShrineStill() const
{
    return !_view.Carrying() && _view.Farm.CanMakeEssence() && _self.Clock >= _enchantAt;
}

bool Secrets::EnchantShrineNow()
{
    if (!EnchantShrineStill() || !_view.Farm.ShrineOpen() || !_view.BiomeOpen(ValleyLayout::ForestBiome))
        return false;
    // Beyond 260 m the trip needs a second reason: butterflies for two essences, or another errand
    // in the forest.
    const bool isWorthIt = _view.Farm.Butterflies >= 2 * EnchantRules::ButterfliesPerEssence || _brain.ForestErrands.Anywhere();
    if (_self.TripTo(ValleyLayout::EnchantShrineSpot) > ForestDetour && !isWorthIt)
        return false;
    _enchantStand = BotGround::StandNear(ValleyLayout::EnchantShrineSpot, EnchantStand, _view.Position);
    _self.Set(Job::EnchantShrine, fmt::format("{} butterflies for the Enchanted Mutation Shrine", _view.Farm.Butterflies));
    return true;
}

void Secrets::EnchantShrineAct()
{
    const Vec3& shrine = ValleyLayout::EnchantShrineSpot;
    if (_self.Walk(_enchantStand, 0.5f) || _self.DistanceTo(shrine) <= EnchantReach)
    {
        _self.Stand();
        _self.LookAt(shrine);
        if (_self.AskErrand(EggRequest::ShrineTrade))
            _self.Say("twelve of {} butterflies for an Enchanted Essence", _view.Farm.Butterflies);
    }
    else if (_self.Nav.Blocked())
    {
        _enchantAt = _self.Clock + NoWayPause;
        _self.Finish(Job::EnchantShrine, "no way to the shrine");
    }
}

void Secrets::OnEnchantShrine(ActionResult result)
{
    // Success leaves the job set, so the bot can trade again from the same spot while it has
    // enough butterflies.
    if (result == ActionResult::Ok)
    {
        ++_self.Tally.EssencesMade;
        return;
    }
    if ((result == ActionResult::TooFar || result == ActionResult::NotHere) && _self.TryAgain(3))
        return;
    _enchantAt = _self.Clock + (result == ActionResult::ShrineShut ? 300.0 : 20.0);
    _self.Finish(Job::EnchantShrine, Refusal("shrine", result));
}

// The vault

bool Secrets::VaultStill() const
{
    return !_view.Carrying() && _self.Clock >= _vaultAt && _view.Farm.CanOpenVault() && Gates::IsOpen(VaultRules::VaultBiome, _view.SpeedStat);
}

bool Secrets::VaultNow()
{
    if (!VaultStill())
        return false;
    _vaultStand = BotGround::StandNear(ValleyLayout::Current().VaultSpot, VaultStand, _view.Position);
    _holdingSince.reset();
    _self.Set(Job::Vault, "all five parts for the Stolen Vault");
    return true;
}

// The request goes out only after 2.1 s without a break within reach. Stepping out of reach clears
// the start time, and the hold begins again from zero.
void Secrets::VaultAct()
{
    const Vec3& vault = ValleyLayout::Current().VaultSpot;
    const bool isThere = _self.Walk(_vaultStand, 0.35f) || _self.DistanceTo(vault) <= VaultReach;
    _self.Busy = isThere;
    if (!isThere)
    {
        _holdingSince.reset();
        if (_self.Nav.Blocked())
        {
            _vaultAt = _self.Clock + NoWayPause;
            _self.Finish(Job::Vault, "no way to the vault");
        }
        return;
    }
    _self.Stand();
    _self.LookAt(vault);
    if (!_holdingSince)
        _holdingSince = _self.Clock;
    const double held = _self.Clock - *_holdingSince;
    if (held >= VaultHold && _self.AskErrand(EggRequest::OpenVault, 0, VaultAnswer))
        _self.Say("open the Stolen Vault ({:.1f} m from it, the hand held {:.1f} s)", _self.DistanceTo(vault), held);
}

void Secrets::OnVault(ActionResult result)
{
    // Cleared for each answer, so another try has to hold for the full time again.
    _holdingSince.reset();
    if (result == ActionResult::Ok)
    {
        ++_self.Tally.VaultOpened;
        return _self.Finish(Job::Vault, "the Stolen Vault is open: the Whisk Blaster is ours");
    }
    if ((result == ActionResult::TooFar || result == ActionResult::Stunned) && _self.TryAgain(4))
        return;
    // Without the parts, or with the maximum reached, asking again soon would be pointless, hence
    // 600 s instead of 60 s.
    _vaultAt = _self.Clock + (result == ActionResult::NoParts || result == ActionResult::Max ? 600.0 : 60.0);
    _self.Finish(Job::Vault, Refusal("vault", result));
}

}
