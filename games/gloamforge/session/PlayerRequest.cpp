#include "games/gloamforge/session/PlayerRequest.h"

#include <algorithm>

namespace Zuvo::Games::Gloamforge
{

void RequestBatch::Serialize(NetStream& s)
{
    auto count = static_cast<uint8_t>(Requests.size());
    s.Fields(count);
    if (count > Most)
        return s.Fail();
    Requests.resize(count);
    for (PlayerRequest& request : Requests)
        request.Serialize(s);
}

void RequestInbox::Receive(const PlayerRequest& request, double now)
{
    const auto at = std::ranges::lower_bound(_waiting, request.Number, {}, [](const Waiting& w) { return w.Request.Number; });
    const bool isMadeUp = request.Number > _next + MostWaiting;    // Honest ones don't leave that many out.
    const bool known = request.Number < _next || (at != _waiting.end() && at->Request.Number == request.Number);
    if (!known && !isMadeUp)
        _waiting.insert(at, {request, now});
}

std::optional<PlayerRequest> RequestInbox::Next(uint32_t step, double now)
{
    if (_waiting.empty())
        return std::nullopt;
    const Waiting first = _waiting.front();
    const bool isDue = first.Request.Step <= step || now - first.Since >= PatienceSeconds || _waiting.size() > MostWaiting;
    if (first.Request.Number != _next || !isDue)
        return std::nullopt;
    _waiting.erase(_waiting.begin());
    ++_next;
    return first.Request;
}

}
