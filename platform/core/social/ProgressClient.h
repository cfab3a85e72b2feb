#pragma once

#include "platform/core/social/BackendCopy.h"
#include "platform/records/ProgressRecords.h"

namespace Zuvo::Platform
{

class Loc;

/// The user's record in each game. A failed load is only logged.
class ProgressClient final : public BackendCopy
{
public:
    ProgressClient(ApiClient& api, RealtimeClient& realtime) : BackendCopy(api, realtime, "Progress") {}

    /// None for a game never played.
    const GameProgressDto* For(std::string_view gameId) const;
    /// False until a load has succeeded.
    bool Loaded() const { return _loaded; }
    /// The user may begin at any stage.
    bool StagesOpen() const { return _stagesOpen; }

private:
    Task<> Load() override;
    void Clear() override;
    void Received(const std::string& type, const Json& data) override;

    std::map<std::string, GameProgressDto, std::less<>> _games;
    bool _loaded = false;
    bool _stagesOpen = false;
};

namespace RewardText
{

/// The lines of a result panel.
std::string For(const Loc& loc, const RewardDto& reward);

}

}
