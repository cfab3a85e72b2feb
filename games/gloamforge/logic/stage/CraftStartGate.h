#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "platform/logic/LobbyGate.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// Why a stage has started.
enum class CraftStart : uint8_t { Wait, AllIn, AfterFirst, Cap };

/// Holds a stage back until the players are there and their phones have built its island. Times are the caller's seconds.
class CraftStartGate
{
public:
    static constexpr float StartAfterFirst = 6.0f;    ///< Seconds to wait for expected players after the first arrival.
    static constexpr float ReadyCap = 30.0f;          ///< Then the stage starts, whatever is missing.

    explicit CraftStartGate(Platform::Logic::LobbyGate lobby = {}) : _lobby(std::move(lobby)) {}

    /// Also for somebody who comes back: their phone builds the island anew.
    void Joined(const std::string& id, float now);
    void Dropped(const std::string& id);
    void Left(const std::string& id);
    /// False when this was known, or nobody with that id is connected.
    bool Ready(const std::string& id);
    bool IsReady(const std::string& id) const { return _ready.contains(id); }
    std::optional<float> JoinedAt(const std::string& id) const;

    /// Ask until it says start; from then on the answer stays the same.
    CraftStart Check(float now);

    int Present() const { return static_cast<int>(_present.size()); }
    int Connected() const { return static_cast<int>(_connected.size()); }
    int NotReady() const { return Present() - static_cast<int>(_ready.size()); }
    std::optional<float> FirstArrivalAt() const { return _firstArrivalAt; }
    std::optional<float> StartedAt() const { return _startedAt; }
    CraftStart Reason() const { return _reason; }

private:
    Platform::Logic::LobbyGate _lobby;
    std::set<std::string> _present, _connected, _ready;    ///< each within the one before
    std::map<std::string, float> _joinedAt;
    std::optional<float> _firstArrivalAt, _startedAt;
    CraftStart _reason = CraftStart::Wait;
};

}
