#include "games/creative/logic/ChallengeRound.h"

#include <algorithm>

#include "base/Text.h"

namespace Zuvo::Games::Creative::Logic
{

std::string_view ChallengeRound::ThemeFor(std::string_view sessionId)
{
    uint32_t hash = 17;
    for (const char16_t unit : ToUtf16(sessionId))
        hash = hash * 31 + unit;
    return Themes[(hash & 0x7FFFFFFF) % Themes.size()];
}

void ChallengeRound::PlayerArrived(double now, int players, int capacity)
{
    if (_phase != ChallengePhase::Lobby)
        return;
    if (_phaseEndsAt <= 0.0)
        _phaseEndsAt = now + LobbySeconds;
    if (players >= capacity)
        _phaseEndsAt = std::min(_phaseEndsAt, now + FullRoomLobbySeconds);
}

bool ChallengeRound::Tick(double now)
{
    if (_phase == ChallengePhase::Over || _phaseEndsAt <= 0.0 || now < _phaseEndsAt)
        return false;
    switch (_phase)
    {
    case ChallengePhase::Lobby:
        _phase = ChallengePhase::Building;
        _buildStartedAt = now;
        _phaseEndsAt = now + _buildSeconds;
        break;
    case ChallengePhase::Building:
        _phase = ChallengePhase::Showcase;
        _phaseEndsAt = now + ShowcaseSeconds;
        break;
    default: _phase = ChallengePhase::Over; break;
    }
    return true;
}

}
