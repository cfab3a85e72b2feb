#include "games/mystery/bot/MysteryBotPilot.h"

#include <boost/describe/enum_to_string.hpp>
#include <fmt/ranges.h>

#include "base/LogOutput.h"
#include "engine/world/World.h"
#include "games/mystery/controls/MysteryLocalControls.h"
#include "games/mystery/logic/StationMap.h"
#include "games/mystery/session/MysteryAgent.h"
#include "games/mystery/session/MysteryClient.h"
#include "games/mystery/session/MysteryRunner.h"

namespace Zuvo::Games::Mystery
{

using namespace Platform;
using boost::describe::enum_to_string;

namespace
{

constexpr double ReportEvery = 5.0;

void Write(const std::string& line)
{
    LogLine(LogLevel::Info, "[mystery-bot] " + line);
}

const bool Registered = BotPilots::Register<MysteryRunner, MysteryBotPilot>();

}

MysteryBotPilot::MysteryBotPilot(MysteryRunner&) : _mind(*this, static_cast<uint64_t>(Clock::Real() * 1000.0)) {}

std::string MysteryBotPilot::Outcome() const
{
    const MysteryClient* client = MysteryClient::Instance();
    if (!client || !client->HasView() || client->View().Phase != MysteryPhase::Ended)
        return {};
    const MysteryViewNet& v = client->View();
    return fmt::format("{}/{}/{}/{}", enum_to_string(v.Outcome, "?"), enum_to_string(v.Reason, "?"),
                       v.Role == MysteryRole::Saboteur ? "saboteur" : "crew", enum_to_string(v.State, "?"));
}

void MysteryBotPilot::Tick(BotHands& hands, float dt)
{
    MysteryClient* client = MysteryClient::Instance();
    const MysteryAgent* me = MysteryAgent::Local();
    const MysteryLocalControls* controls = me ? me->Owner().Get<MysteryLocalControls>() : nullptr;
    if (!client || !client->HasView() || !controls)
        return;
    if (!std::exchange(_listens, true))
        _listening = client->ChatReceived.Subscribe([this, client](ChatChannel channel)
        {
            const MysteryClient::ChatEntry& said = client->Chat().back();
            Write(fmt::format("chat channel={} from={} myState={}", enum_to_string(channel, "?"), said.Seat,
                              enum_to_string(client->View().State, "?")));
            if (channel == ChatChannel::Meeting)
                Hear(*client, said.Seat, said.Text);
        });
    const std::vector<Figure> people = MysteryLocalControls::PeopleInSight(), statues = MysteryLocalControls::StatuesInSight();
    const BotSight sight{dt, Clock::Time(), client->View(), me->Owner().Position(), controls->InReach(), controls->Working(), people, statues};
    _mind.Think(sight, hands);
    if (sight.View.Phase == MysteryPhase::Roam && sight.Now >= _nextReport)
    {
        _nextReport = sight.Now + ReportEvery;
        Report(sight);
    }
}

void MysteryBotPilot::Report(const BotSight& s) const
{
    const auto seats = [](std::span<const Figure> all)
    {
        std::vector<int> each;
        std::ranges::transform(all, std::back_inserter(each), &Figure::Seat);
        return each;
    };
    Write(fmt::format("t={:.0f} seat={} pos=({:.1f},{:.1f}) zone={} state={} sabotage={} task={} focusSpot={} working={} sees=[{}] statues=[{}]",
                      _mind.Elapsed(), int(s.View.You), s.Position.x, s.Position.z, StationMap::Current().ZoneAt(s.Position),
                      enum_to_string(s.View.State, "?"), enum_to_string(s.View.Sabotage, "?"), _mind.Task(), s.InReach.Spot,
                      s.Working ? "True" : "False", fmt::join(seats(s.People), ","), fmt::join(seats(s.Statues), ",")));
}

/// Understands only names in what people type: a player who is mentioned is accused.
void MysteryBotPilot::Hear(const MysteryClient& client, int speaker, const std::string& line)
{
    const MysteryViewNet& v = client.View();
    if (speaker == v.You)
        return;
    if (const std::optional<Phrase> phrase = Phrase::Unpack(line))
        return _mind.Hear(speaker, *phrase);
    for (const SeatNet& seat : v.Seats)
        if (seat.Seat != speaker && SpeaksOf(line, client.NameOf(seat.Seat)))
            _mind.Hear(speaker, {PhraseKind::Saw, seat.Seat}, true);
}

// Requests

void MysteryBotPilot::Say(ChatChannel channel, const Phrase& phrase)
{
    MysteryAgent::Local()->ChatRpc(channel, ChatLine(phrase.Pack()));
}

void MysteryBotPilot::Vote(int target)
{
    MysteryAgent::Local()->VoteRpc(static_cast<int16_t>(target));
}

void MysteryBotPilot::Sabotage(SabotageKind kind)
{
    MysteryAgent::Local()->SabotageRpc(kind);
}

}
