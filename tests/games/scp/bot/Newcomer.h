#pragma once

#include <set>

#include "games/scp/session/ScpRunner.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Scp::Testing
{

/// Somebody who plays for the first time: walks, and reads and looks around for a while before each new thing. Or the other kind, who
/// reads nothing, runs, and looks only where they go.
class Newcomer final : public Platform::IBotPilot
{
public:
    static constexpr float Reads = 20.0f;    ///< Seconds.

    /// `hands` knows the way; the newcomer follows it at their own pace.
    Newcomer(ScpRunner& session, IBotPilot& hands, bool isRash) : _hands(hands), _isRash(isRash)
    {
        _events = session.EventReceived.Subscribe([this](const SiteEventNet& event)
        {
            using enum SiteEventKind;
            for (const SiteEventKind isNew : {Breach, Found, Picked, FuseIn, BlackoutStarts, PlayerTaken, GateCharging, GateOpens})
                if (event.Kind == isNew && _known.insert(isNew).second)
                    _reads += Reads;
        });
    }

    void Tick(Platform::BotHands& hands, float dt) override
    {
        if (!_isRash && _reads > 0.0f)
        {
            _reads -= dt;
            hands.Look = 40.0f * _reads;
            return;
        }
        _hands.Tick(hands, dt);
        hands.Sprint = _isRash;
        if (_isRash && hands.Move != Zero)
            hands.Look = HeadingOf(hands.Move);
    }

private:
    IBotPilot& _hands;
    const bool _isRash;
    Subscription _events;
    std::set<SiteEventKind> _known;
    float _reads = Reads;    ///< Seconds left.
};

}
