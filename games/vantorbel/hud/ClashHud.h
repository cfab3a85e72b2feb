#pragma once

#include <memory>

#include "games/vantorbel/hud/Blows.h"
#include "games/vantorbel/hud/CoreMeter.h"
#include "games/vantorbel/hud/CoreSigns.h"
#include "games/vantorbel/hud/NextStep.h"
#include "games/vantorbel/hud/UpgradeShop.h"
#include "games/vantorbel/session/ClashRunner.h"
#include "platform/ui/TouchControls.h"
#include "platform/ui/session/SessionChat.h"

namespace Zuvo::Games::Vantorbel
{

class ClashResults;

/// What lies over the match: clock, cores, the well and how the player does; upgrades, buttons, and words for what just happened. In
/// the end, the results. It reads what the session holds.
class ClashHud final : public Component
{
public:
    ClashHud(ClashRunner& session, Platform::App& app);
    ~ClashHud() override;

    /// The fighter whose match is shown; none: the local player.
    Ref<ClashAgent> Whom;

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    void AddLines();
    /// Returns it.
    Element& AddCorner();
    void AddTouchButtons();

    void Refresh(const ClashAgent* me);
    void ShowMatch(double now);
    void ShowFallenCore(const ClashAgent& me) const;
    void ShowNextStep(const ClashAgent& me);
    /// Once in a match: people wait for it behind cover.
    void TellAboutHealing(const ClashAgent& me);
    /// At each quarter that a core loses.
    void TellOfCracks(const ClashAgent& me);
    /// The rivals took it, and their core strikes gain by it.
    void TellOfLostWell(const ClashAgent& me);
    void ShowWell(double now);
    void ShowMe(const ClashAgent& me, double now);
    /// Energy rings as it comes, higher and higher.
    void RingEnergy(const ClashAgent& me);
    std::string ShortStateOf(const ClashAgent& me, double now) const;
    void PlaceSounds() const;
    void ShowResults(const ClashAgent& me);

    void Follow(ClashAgent* me);
    void OnNote(ClashNote note, int value);
    void TellOfCore(bool isOurs) const;
    std::string LeadToShard(const std::string& key) const;

    ClashRunner& _session;
    Platform::App& _app;
    const bool _isTouch;

    std::shared_ptr<Element> _root = Platform::Ui::Column("hud");
    Ref<Label> _clock, _arena, _well, _me, _state;
    std::vector<CoreMeter> _cores;    ///< By team.
    std::unique_ptr<CoreSigns> _signs;
    std::unique_ptr<Blows> _blows;
    NextStep _next;
    std::unique_ptr<UpgradeShop> _shop;
    Ref<Element> _shopButton;         ///< On touch screens.
    std::unique_ptr<Platform::SessionChat> _chat;
    std::unique_ptr<Platform::TouchControls> _touch;
    std::unique_ptr<ClashResults> _results;

    Ref<ClashAgent> _followed;
    Subscription _notes;
    double _nextRefresh = 0.0;
    int _rungEnergy = 0;
    bool _knowsHealing = false, _areRivalsCharged = false;
    std::array<int, 2> _quarters{};    ///< Of each core, begun ones too, when last seen.
};

}
