#include "games/quillnap/session/wire/EggEvent.h"

#include <fmt/format.h>

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

namespace
{

/// Some events name the boss in place of another player.
bool NamesBoss(EggEventKind kind) { return RoomEvent::ValuesOf(kind).back() == EventValue::Boss; }

}

EggEvent::EggEvent(EggEventKind kind, uint64_t who, uint64_t other, int32_t first, int32_t second, int32_t third)
    : RoomEvent{kind, {first, second, third, static_cast<int32_t>(other)}}, _who(who), _other(other)
{
}

EggEvent EggEvent::Of(const SimEvent& event, const Wire::AgentOf& agentOf)
{
    const auto [first, second, third, boss] = event.Numbers;
    const uint64_t other = NamesBoss(event.Kind) ? static_cast<uint64_t>(boss) : agentOf(event.OtherUserId);
    return {event.Kind, agentOf(event.UserId), other, first, second, third};
}

uint64_t EggEvent::Other() const { return NamesBoss(Kind) ? 0 : _other; }

std::string EggEvent::ToString() const
{
    return fmt::format("event {} a={} b={} c={} d={} e={}", static_cast<int>(Kind), _who, _other, Numbers[0], Numbers[1], Numbers[2]);
}

}
