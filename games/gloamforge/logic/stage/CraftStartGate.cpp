#include "games/gloamforge/logic/stage/CraftStartGate.h"

namespace Zuvo::Games::Gloamforge::Logic
{

void CraftStartGate::Joined(const std::string& id, float now)
{
    if (id.empty())
        return;
    if (!_firstArrivalAt)
        _firstArrivalAt = now;
    _present.insert(id);
    _connected.insert(id);
    _ready.erase(id);
    _joinedAt[id] = now;
}

void CraftStartGate::Dropped(const std::string& id)
{
    _connected.erase(id);
    _ready.erase(id);
}

void CraftStartGate::Left(const std::string& id)
{
    Dropped(id);
    _present.erase(id);
    _joinedAt.erase(id);
}

bool CraftStartGate::Ready(const std::string& id)
{
    return _connected.contains(id) && _ready.insert(id).second;
}

std::optional<float> CraftStartGate::JoinedAt(const std::string& id) const
{
    const auto at = _joinedAt.find(id);
    return at == _joinedAt.end() ? std::nullopt : std::optional(at->second);
}

CraftStart CraftStartGate::Check(float now)
{
    if (_startedAt || !_firstArrivalAt)
        return _reason;
    const bool missing = _lobby.Missing([&](const std::string& id) { return _present.contains(id); }, now) > 0;
    const float waited = now - *_firstArrivalAt;
    if (waited >= ReadyCap)
        _reason = CraftStart::Cap;
    else if ((missing && waited < StartAfterFirst) || NotReady() > 0)
        return CraftStart::Wait;
    else
        _reason = missing ? CraftStart::AfterFirst : CraftStart::AllIn;
    _startedAt = now;
    return _reason;
}

}
