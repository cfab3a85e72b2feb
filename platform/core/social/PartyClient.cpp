#include "platform/core/social/PartyClient.h"
#include "platform/logic/BackendWords.h"

#include <algorithm>

namespace Zuvo::Platform
{

Task<> PartyClient::Load()
{
    const int asked = _changes;
    _heard.clear();
    const SharedTask<PartyResponse> party(Get<PartyResponse>("/v1/parties/current"));
    const SharedTask<InvitesResponse> invites(Get<InvitesResponse>("/v1/parties/invites"));
    PartyResponse partyAnswer = co_await party.Wait();
    InvitesResponse invitesAnswer = co_await invites.Wait();
    const std::vector<InviteDto> known = std::exchange(_invites, std::move(invitesAnswer.Invites));
    // What was heard meanwhile is newer than this answer.
    for (const auto& [id, invite] : _heard)
        Show(id, invite);
    if (_changes == asked)
        Set(std::move(partyAnswer.Party));
    // Those that came while the phone slept.
    for (const InviteDto& invite : std::vector(_invites))
        if (std::ranges::find(known, invite.InviteId, &InviteDto::InviteId) == known.end())
            InviteReceived.Raise(invite);
}

void PartyClient::Clear()
{
    _current.reset();
    _invites.clear();
    _heard.clear();
    ++_changes;
}

void PartyClient::Received(const std::string& type, const Json& data)
{
    if (type == Logic::EventNames::PartyUpdated)
        Set(FromJson<PartyDto>(data));
    else if (type == Logic::EventNames::PartyLeft)
        Set(std::nullopt);
    else if (type == Logic::EventNames::PartyInvite)
    {
        const auto invite = FromJson<InviteDto>(data);
        Hear(invite.InviteId, invite);
        InviteReceived.Raise(invite);
    }
    else if (type == Logic::EventNames::PartyInviteEnded)
    {
        Hear(FromJson<InviteEnded>(data).InviteId, {});
        Changed.Raise();
    }
}

void PartyClient::Set(std::optional<PartyDto> party)
{
    if (party && _current && party->PartyId == _current->PartyId && party->Version < _current->Version)
        return;
    _current = std::move(party);
    ++_changes;
    Changed.Raise();
}

void PartyClient::Hear(const std::string& inviteId, const std::optional<InviteDto>& invite)
{
    _heard.emplace_back(inviteId, invite);
    Show(inviteId, invite);
}

void PartyClient::Show(const std::string& inviteId, const std::optional<InviteDto>& invite)
{
    std::erase_if(_invites, [&](const InviteDto& other) { return other.InviteId == inviteId; });
    if (invite)
        _invites.push_back(*invite);
}

Task<> PartyClient::CreateAsync()
{
    PartyResponse answer = co_await _api.Post<PartyResponse>("/v1/parties");
    Set(std::move(answer.Party));
}

Task<InviteCreated> PartyClient::InviteAsync(std::string userId)
{
    return _api.Post<InviteCreated>("/v1/parties/current/invites", JsonObject{{"userId", userId}});
}

Task<> PartyClient::AcceptAsync(std::string inviteId)
{
    const auto invite = std::ranges::find(_invites, inviteId, &InviteDto::InviteId);
    const std::string sender = invite == _invites.end() ? "" : invite->From.UserId;
    std::optional<ApiException> refusal;
    try
    {
        PartyResponse answer = co_await _api.Post<PartyResponse>("/v1/parties/invites/" + inviteId + "/accept");
        Hear(inviteId, {});
        Set(std::move(answer.Party));
        co_return;
    }
    catch (const ApiException& failure)
    {
        if (failure.Code != Logic::Codes::NotFound)
            throw;
        refusal = failure;
    }
    // Of two friends who accept each other's invitations, the second finds none: the first is in their party by now.
    co_await LoadAfresh();
    if (!Member(sender))
        throw *refusal;
}

Task<> PartyClient::DeclineAsync(std::string inviteId)
{
    co_await _api.Post<void>("/v1/parties/invites/" + inviteId + "/decline");
    Hear(inviteId, {});
}

Task<> PartyClient::LeaveAsync()
{
    co_await _api.Post<void>("/v1/parties/current/leave");
    Set(std::nullopt);
}

Task<> PartyClient::KickAsync(std::string userId)
{
    return _api.Post<void>("/v1/parties/current/kick", JsonObject{{"userId", userId}});
}

Task<> PartyClient::PromoteAsync(std::string userId)
{
    return _api.Post<void>("/v1/parties/current/leader", JsonObject{{"userId", userId}});
}

Task<> PartyClient::SetReadyAsync(bool ready)
{
    return _api.Post<void>("/v1/parties/current/ready", JsonObject{{"ready", ready}});
}

const PartyMemberDto* PartyClient::Member(std::string_view userId) const
{
    if (!_current)
        return nullptr;
    const auto found = std::ranges::find(_current->Members, userId, &PartyMemberDto::UserId);
    return found == _current->Members.end() ? nullptr : &*found;
}

int PartyClient::BotCount() const
{
    if (!_current)
        return 0;
    const auto& members = _current->Members;
    return static_cast<int>(std::count_if(members.begin(), members.end(), [](const PartyMemberDto& member) { return member.IsBot; }));
}

int PartyClient::PeopleCount() const
{
    return !_current ? 1 : std::max(1, static_cast<int>(_current->Members.size()) - BotCount());
}

}
