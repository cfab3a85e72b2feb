#include "games/townlife/logic/Festival.h"

namespace Zuvo::Games::TownLife::Logic
{

std::optional<FestivalPhase> Festival::Tick(double now, int people)
{
    if (_phase == FestivalPhase::Idle)
    {
        if (people < 1 || now < StartFor(_nextStart, people))
            return std::nullopt;
        Empty();
        _phaseEndsAt = now + Duration;
        return _phase = FestivalPhase::Active;
    }
    if (now < _phaseEndsAt)
        return std::nullopt;
    if (_phase == FestivalPhase::Active)
        Empty();
    _nextStart = now + Rest;
    return _phase = FestivalPhase::Idle;
}

Festival::Hanging Festival::Hang(int hook, const std::string& userId, double now)
{
    if (_phase != FestivalPhase::Active || hook < 0 || hook >= Hooks || IsHung(hook))
        return Hanging::Refused;
    _hooks.set(static_cast<size_t>(hook));
    _hangers.insert(userId);
    if (!_hooks.all())
        return Hanging::Hung;
    _phase = FestivalPhase::Lit;
    _phaseEndsAt = now + LitSeconds;
    return Hanging::LitAll;
}

void Festival::Empty()
{
    _hooks.reset();
    _hangers.clear();
}

}
