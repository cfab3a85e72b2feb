#pragma once

#include "platform/core/social/BackendCopy.h"
#include "platform/records/PartyRecords.h"

namespace Zuvo::Platform
{

/// The party the user is in, if any, and the invitations into others.
class PartyClient final : public BackendCopy
{
public:
    PartyClient(ApiClient& api, RealtimeClient& realtime) : BackendCopy(api, realtime, "Party") {}

    const std::optional<PartyDto>& Current() const { return _current; }
    const std::vector<InviteDto>& Invites() const { return _invites; }
    Event<const InviteDto&> InviteReceived;

    Task<> CreateAsync();
    Task<InviteCreated> InviteAsync(std::string userId);
    Task<> AcceptAsync(std::string inviteId);
    Task<> DeclineAsync(std::string inviteId);
    Task<> LeaveAsync();
    // These show once the backend has told all members.
    Task<> KickAsync(std::string userId);
    Task<> PromoteAsync(std::string userId);
    Task<> SetReadyAsync(bool ready);

    /// None without a party, and for everybody outside it.
    const PartyMemberDto* Member(std::string_view userId) const;
    int BotCount() const;
    /// How many people the user brings to a game, themselves included.
    int PeopleCount() const;
    /// Whoever has no party leads.
    bool IsLeader(std::string_view userId) const { return !_current || _current->LeaderId == userId; }

private:
    Task<> Load() override;
    void Clear() override;
    void Received(const std::string& type, const Json& data) override;
    /// Ignores an older copy of the same party.
    void Set(std::optional<PartyDto> party);
    /// Without `invite`: it was answered, or has ended.
    void Hear(const std::string& inviteId, const std::optional<InviteDto>& invite);
    void Show(const std::string& inviteId, const std::optional<InviteDto>& invite);

    std::optional<PartyDto> _current;
    int _changes = 0;    ///< How often the party has changed.
    std::vector<InviteDto> _invites;    ///< The oldest first.
    std::vector<std::pair<std::string, std::optional<InviteDto>>> _heard;    ///< News of invitations since the last load began.
};

}
