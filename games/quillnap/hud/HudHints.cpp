#include "games/quillnap/hud/HudHints.h"

#include "games/quillnap/logic/events/ButterflyBloom.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/events/GreatBloom.h"
#include "games/quillnap/logic/events/PumpkinCollection.h"
#include "games/quillnap/texts/Reckoning.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/App.h"
#include "platform/core/social/PartyClient.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float GateRange = 3.0f;
constexpr double GateHintEvery = 12.0;
constexpr double WarnFrom = 30.0, WarnUntil = 24.0;    ///< Seconds before an event.
constexpr double TipAfter = 2.0, FriendAfter = 12.0;    ///< Seconds
constexpr double GoalEvery = 30.0;

void Say(const std::string& text, float seconds) { UiRoot::Instance()->Toast(text, false, seconds); }

/// Once for each time it comes.
template <typename Event>
void WarnOf(const HudMoment& m, int& warned, const char* key)
{
    const double left = Event::UntilNext(m.Room.Elapsed());
    if (!m.Room.HasBegun() || left < WarnUntil || left > WarnFrom)
        return;
    const int which = RoundToInt((m.Room.Elapsed() + left - Event::FirstSeconds) / Event::EverySeconds);
    if (std::exchange(warned, which) != which)
        Say(m.T(key, {m.Time(left)}), 6.0f);
}

/// Empty when there is nothing to remind of.
std::string TipFor(const HudMoment& m)
{
    const FarmNet& farm = m.Farm;
    if (farm.Treadmill == 0)
        return m.T("quillnap.tip.treadmill");
    if (farm.Chests > 0)
        return m.T("quillnap.tip.chest", {farm.Chests});
    if (farm.CanBuySakura())
        return m.T("quillnap.msg.crystals_enough", {farm.Crystals});
    if (farm.CanOpenVault())
        return m.T("quillnap.tip.vault", {EggHudFormat::BiomeName(m.L, VaultRules::VaultBiome)});
    if (farm.Charms > 0 && !farm.CharmOn())
        return m.T("quillnap.tip.charm", {farm.Charms, EggHudFormat::Times(m.L, BossShop::CharmFactor)});
    if (farm.Luminous > 0)
        return m.T("quillnap.tip.luminous", {farm.Luminous});
    if (const int boosters = farm.SpeedBoosts + farm.LuckBoosts; boosters > 0 && !farm.SpeedBoostOn() && !farm.LuckBoostOn())
        return m.T("quillnap.tip.booster", {boosters});
    if (farm.CanMakeMount())
        return m.T("quillnap.tip.star", {farm.Stars});
    if (farm.Essences > 0)
        return m.T("quillnap.tip.essence", {farm.Essences, EggHudFormat::Times(m.L, Mutations::Income(Mutation::Enchanted))});
    if (farm.HasMount() && !m.Me.Riding())
        return m.T("quillnap.tip.mount", {farm.MountCount});
    if (farm.CanBuyPumpkinEgg())
        return m.T("quillnap.tip.pumpkin", {farm.Candy, GiantPumpkin::Price});
    return farm.HasTicket() ? m.T("quillnap.tip.ticket", {farm.Tickets}) : "";
}

/// The first biome that is still closed to the player, where they are.
const BiomeSpec* NextClosed(const HudMoment& m)
{
    const int next = m.InValley() ? EggHudFormat::OpenTo(&m.Me) + 1 : EggHudFormat::DimensionOpenTo(&m.Me) + 1;
    const BiomeSpec* spec = m.Space == EggSpace::Hollow ? nullptr : Spaces::Spec(next);
    return spec && Spaces::SpaceOf(next) == m.Space ? spec : nullptr;
}

}

void HudHints::PlayerCame() { _cameAt = Clock::Real(); }

void HudHints::Refresh(const HudMoment& m)
{
    GateHint(m);
    Training(m);
    FirstSteps(m);
    WarnOf<GreatBloom>(m, _bloomWarned, "quillnap.msg.bloom_soon");
    if (m.Farm.Net)
        WarnOf<ButterflyBloom>(m, _butterfliesWarned, "quillnap.msg.butterflies_soon");
    if (m.Space == EggSpace::Dimension)
        WarnOf<PumpkinCollection>(m, _pumpkinsWarned, "quillnap.msg.pumpkins_soon");
    Keys(m);
    Tips(m);
    FriendsFarms(m);
}

void HudHints::GateHint(const HudMoment& m)
{
    const BiomeSpec* closed = NextClosed(m);
    if (!closed || m.Feet.z < closed->Near - GateRange || Clock::Real() < _gateHintAt)
        return;
    _gateHintAt = Clock::Real() + GateHintEvery;
    const std::string name = EggHudFormat::BiomeName(m.L, closed->Index);
    if (closed->OpensByTrail())
        Say(m.T("quillnap.msg.gate_trail", {name}), 3.5f);
    else
        Say(m.T("quillnap.msg.gate_closed", {name, EggHudFormat::Price(m.L, closed->Gate)}), 3.5f);
}

/// What running on the treadmill is good for, and what it has brought.
void HudHints::Training(const HudMoment& m)
{
    if (m.Loading || !m.InValley())
        return;
    const int open = EggHudFormat::OpenTo(&m.Me), before = std::exchange(_openTo, open);
    if (_isTraining && open > before)
    {
        Say(m.T("quillnap.msg.gate_opened", {EggHudFormat::BiomeName(m.L, open)}), 6.0f);
        AudioDirector::Ui("fanfare");
    }
    _isTraining = m.Me.Training;
    const BiomeSpec* closed = _isTraining && Clock::Real() >= _goalAt ? NextClosed(m) : nullptr;
    if (!closed || closed->OpensByTrail())
        return;
    _goalAt = Clock::Real() + GoalEvery;
    Say(m.T("quillnap.msg.training_goal", {EggHudFormat::Have(m.L, m.Me.SpeedStat), EggHudFormat::Price(m.L, closed->Gate),
                                           EggHudFormat::BiomeName(m.L, closed->Index)}), 5.0f);
}

/// What a newcomer can't know, at the moment it helps: on the long way to the first egg, and when the first treadmill can be paid.
void HudHints::FirstSteps(const HudMoment& m)
{
    if (m.Loading || !m.InValley() || m.Me.Carrying())
        return;
    if (!_isBoostTold && m.OnFirstWay())
    {
        _isBoostTold = true;
        Say(m.T(m.Touch ? "quillnap.tip.boost" : "quillnap.tip.boost_keys"), 7.0f);
    }
    if (!_isTreadmillTold && m.Farm.Hatched > 0 && m.Farm.Treadmill == 0 && m.Farm.Money >= EggHudFormat::PriceOf(m.Farm, BuyItem::Treadmill))
    {
        _isTreadmillTold = true;
        Say(m.T("quillnap.tip.treadmill_price"), 8.0f);
    }
}

void HudHints::Tips(const HudMoment& m)
{
    if (m.Loading || _isTipTold || !_cameAt || Clock::Real() < *_cameAt + TipAfter)
        return;
    _isTipTold = true;
    if (m.Farm.Hatched == 0 && !m.Me.Carrying())
        UiRoot::Instance()->Hint(m.T("quillnap.tip.first"), 9.0f);
    else if (const std::string tip = TipFor(m); !tip.empty())
        Say(tip, 8.0f);
}

/// When the first notes have gone: above them, so many keys would draw the eye from what to do.
void HudHints::Keys(const HudMoment& m)
{
    if (m.Touch || !_isTipTold || _areKeysTold || UiRoot::Instance()->Column().MessagesArea.ChildCount() > 0)
        return;
    _areKeysTold = true;
    Say(m.T("quillnap.tip.keys"), 10.0f);
}

void HudHints::FriendsFarms(const HudMoment& m)
{
    const App* app = App::Instance();
    if (!app || m.Loading || !m.InValley() || !_cameAt || Clock::Real() < *_cameAt + FriendAfter)
        return;
    for (const EggAgent* agent : EggAgent::All())
    {
        const NetPlayer* player = agent->Player();
        const bool isFriend = player && agent != &m.Me && !player->IsBot() && app->Party.Member(player->UserIdString());
        if (!isFriend || agent->PlotIndex() < 0 || !_friendsTold.insert(player->UserIdString()).second)
            continue;
        if (const Way way = WayTo(m, ValleyLayout::Plot(agent->PlotIndex()).Gate))
            Say(m.T("quillnap.tip.friend_farm", {m.OwnerOf(agent->PlotIndex()), way.Arrow(), way.Metres}), 8.0f);
    }
}

}
