#include "games/quillnap/hud/HudButtons.h"

#include "games/quillnap/controls/EggLocalControls.h"
#include "games/quillnap/hud/EggHud.h"
#include "games/quillnap/texts/Reckoning.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/core/ZuvoInput.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr std::string_view Attention = "!";

/// The farm can afford something in the shop.
bool IsWorthALook(const FarmNet& farm)
{
    return farm.Money >= EggHudFormat::PriceOf(farm, BuyItem::Treadmill) || farm.Money >= EggHudFormat::PriceOf(farm, BuyItem::Trail) ||
           EggHudFormat::RebirthAllowed(farm) || farm.CanBuySakura();
}

}

HudButtons::HudButtons(App& app, Element& hud, EggHud& owner) : _loc(app.Loc), _touch(app.Input, hud, app.Settings.TouchControlScale)
{
    ZuvoInput& input = app.Input;
    const auto ask = [](bool (EggLocalControls::*what)())
    {
        return [what]
        {
            if (EggLocalControls* hands = EggLocalControls::Active())
                (hands->*what)();
        };
    };
    const auto hold = [](bool held)
    {
        if (EggLocalControls* hands = EggLocalControls::Active())
            hands->HoldFire(held);
    };
    const auto touch = [&owner, &input](bool held)
    {
        input.TouchInteract(held);
        if (held)
            owner.HandAtStall();
    };
    const auto fire = []
    {
        if (EggLocalControls* hands = EggLocalControls::Active())
            hands->TryFire();
    };
    const auto open = [&owner](EggPanelKind kind) { return [&owner, kind] { owner.Press(kind); }; };
    const auto word = [&app](const char* key) { return app.Loc.T(key); };
    const auto mount = ask(&EggLocalControls::TryToggleMount), lute = ask(&EggLocalControls::TryPlayLute), boost = ask(&EggLocalControls::TryBoost);
    _touch.SetButtons({
        {.Id = "interact", .Label = word("touch.interact"), .Icon = IconId::Interact, .Slot = {0, 1}, .Held = touch},
        {.Id = "trap", .Label = word("quillnap.touch.trap"), .Icon = IconId::Trap, .Slot = {1, 0}, .Pressed = [&owner] { owner.Trap(); }},
        {.Id = "lock", .Label = word("quillnap.touch.lock"), .Icon = IconId::Seal, .Slot = {1, 1}, .Pressed = [&owner] { owner.Lock(); }},
        {.Id = "sling", .Label = word("quillnap.touch.sling"), .Icon = IconId::Sling, .Slot = {1, 1}, .Pressed = fire, .Held = hold},
        {.Id = "pen", .Label = word("quillnap.touch.pen"), .Icon = IconId::Pen, .Slot = {2, 0}, .Pressed = open(EggPanelKind::Pen)},
        {.Id = "shop", .Label = word("quillnap.touch.shop"), .Icon = IconId::Shop, .Slot = {2, 1}, .Pressed = open(EggPanelKind::Shop)},
        {.Id = "mount", .Label = word("quillnap.touch.mount"), .Icon = IconId::Mount, .Slot = {1, 2}, .Pressed = mount},
        {.Id = "lute", .Label = word("quillnap.touch.lute"), .Icon = IconId::Lute, .Slot = {2, 2}, .Pressed = lute},
        {.Id = "boost", .Label = word("quillnap.touch.boost"), .Icon = IconId::Boost, .Slot = {3, 0}, .Pressed = boost},
        {.Id = "jump", .Label = word("touch.jump"), .Icon = IconId::Jump, .Slot = {0, 0}, .Pressed = [&input] { input.TouchJump(); }},
    });
    for (const char* id : {"lock", "sling", "mount", "lute"})
        _touch.SetButtonVisible(id, false);
    _touch.SetTaps(true);
}

float HudButtons::Width(float scale)
{
    return TouchControls::Reach(4, scale);
}

void HudButtons::Badge(std::string_view id, int number) { _touch.SetButtonBadge(id, number > 0 ? _loc.Number(number) : ""); }

void HudButtons::Follow(const HudMoment& m, const EggLocalControls* hands)
{
    ShowBoost(m);
    const bool reaches = hands && (hands->HasFocus() || EggPanels::Here());
    if (_reaches.Changed(reaches))
        _touch.SetButtonOn("interact", reaches);
}

void HudButtons::ShowBoost(const HudMoment& m)
{
    using Is = HudMoment::Boost::Is;
    const HudMoment::Boost boost = m.BoostNow();
    const bool isBlocked = m.Me.Carrying() || m.Me.OnTrain() || m.Room.Racing(&m.Me);
    _hasBoosted |= boost.State != Is::Ready;
    const bool isNew = !_hasBoosted && m.OnFirstWay();
    if (!_boost.Changed({boost.State, boost.Seconds, isBlocked, isNew}))
        return;
    _touch.SetButtonOn("boost", boost.State == Is::On);
    _touch.SetButtonDim("boost", boost.State == Is::Resting || (isBlocked && boost.State == Is::Ready));
    if (isNew)
        _touch.SetButtonBadge("boost", Attention);
    else
        Badge("boost", boost.Seconds);
}

void HudButtons::Refresh(const HudMoment& m, const EggLocalControls* hands)
{
    const bool hasMount = (m.Farm.HasMount() || m.Me.Riding()) && !m.Me.OnTrain();
    const Ride ride{hasMount, m.Me.Riding(), m.Farm.Lute, WholeSeconds(m.Farm.LuteCooldownLeft(m.Now))};
    if (_ride.Changed(ride))
    {
        _touch.SetButtonVisible("mount", ride.HasMount);
        _touch.SetButtonOn("mount", ride.IsRiding);
        _touch.SetButtonVisible("lute", ride.HasLute);
        Badge("lute", ride.LuteSeconds);
    }

    const Farm farm = FarmOf(m, hands && hands->SlingShown());
    if (!_farm.Changed(farm))
        return;
    _touch.SetButtonBadge("trap", _loc.Number(farm.Traps));
    _touch.SetButtonVisible("lock", farm.IsHome);
    _touch.SetButtonOn("lock", farm.IsLocked);
    _touch.SetButtonVisible("sling", farm.ShowsSling);
    if (EggLocalControls* shooting = EggLocalControls::Active(); shooting && !farm.ShowsSling)
        shooting->HoldFire(false);
    Badge("pen", farm.ReadyEggs);
    if (farm.ReadyEggs == 0 && farm.CanOpenChest)
        _touch.SetButtonBadge("pen", Attention);
    _touch.SetButtonBadge("shop", farm.CanBuy ? Attention : "");
}

HudButtons::Farm HudButtons::FarmOf(const HudMoment& m, bool showsSling)
{
    const HudMoment::Incubators eggs = m.IncubatorsNow();
    const bool isHome = m.AtHome();
    return {.Traps = m.Farm.Traps, .ReadyEggs = eggs.Ready, .IsHome = isHome, .IsLocked = m.Home.LockedAt(m.Now), .CanBuy = IsWorthALook(m.Farm),
            .CanOpenChest = m.Farm.Chests > 0 && eggs.Full < eggs.Owned, .ShowsSling = showsSling && !isHome};
}

void HudButtons::ShowPanel(std::optional<EggPanelKind> open)
{
    _touch.SetButtonOn("pen", open == EggPanelKind::Pen || open == EggPanelKind::Index);
    _touch.SetButtonOn("shop", open == EggPanelKind::Shop);
}

}
