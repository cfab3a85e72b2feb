#pragma once

#include "platform/core/social/BackendCopy.h"
#include "platform/records/ClanRecords.h"

namespace Zuvo::Platform
{

/// The user's clan, the invitations into clans and the requests to join one.
class ClanClient final : public BackendCopy
{
public:
    ClanClient(ApiClient& api, RealtimeClient& realtime) : BackendCopy(api, realtime, "Clan") {}

    const MyClanDto& Mine() const { return _mine; }
    const std::optional<ClanDto>& Current() const { return _mine.Clan; }
    Event<const ClanInviteDto&> InviteReceived;

    // Looking around
    /// An empty query finds all clans.
    Task<std::vector<ClanCardDto>> SearchAsync(std::string query);
    Task<ClanDto> ViewAsync(std::string clanId);

    // Coming and going
    Task<> CreateAsync(std::string name, std::string tag, std::string description, std::string emblem, std::string joinPolicy);
    Task<ClanJoinResult> JoinAsync(std::string clanId);
    Task<> LeaveAsync();
    Task<> AcceptInviteAsync(std::string inviteId);
    Task<> DeclineInviteAsync(std::string inviteId);
    Task<> CancelRequestAsync(std::string requestId);

    // Leading one
    Task<std::vector<ClanJoinRequestDto>> RequestsAsync(std::string clanId);
    Task<> AcceptRequestAsync(std::string requestId);
    Task<> DeclineRequestAsync(std::string requestId);
    Task<> InviteAsync(std::string clanId, std::string userId);
    Task<> SetRoleAsync(std::string clanId, std::string userId, std::string role);
    Task<> KickAsync(std::string clanId, std::string userId);
    Task<> TransferAsync(std::string clanId, std::string userId);
    Task<> UpdateAsync(std::string clanId, std::string description, std::string emblem, std::string joinPolicy);
    Task<> DisbandAsync(std::string clanId);

private:
    Task<> Load() override;
    void Clear() override { _mine = {}; }
    void Received(const std::string& type, const Json& data) override;

    MyClanDto _mine;
};

}
