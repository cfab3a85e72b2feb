#include "platform/core/social/ClanClient.h"

#include "base/Text.h"
#include "engine/web/Http.h"
#include "platform/logic/BackendWords.h"

namespace Zuvo::Platform
{

Task<> ClanClient::Load()
{
    _mine = co_await Get<MyClanDto>("/v1/clans/mine");
    Changed.Raise();
}

void ClanClient::Received(const std::string& type, const Json& data)
{
    if (type == Logic::EventNames::ClanInvite)
        InviteReceived.Raise(FromJson<ClanInviteDto>(data));
    if (type == Logic::EventNames::ClanInvite || type == Logic::EventNames::ClanUpdated || type == Logic::EventNames::ClanLeft ||
        type == Logic::EventNames::ClanJoined || type == Logic::EventNames::ClanRequest)
        LoadSoon();
}

Task<std::vector<ClanCardDto>> ClanClient::SearchAsync(std::string query)
{
    std::string path = "/v1/clans";
    if (const std::string_view wanted = Trim(query); !wanted.empty())
        path += "?q=" + EscapeUrl(wanted);
    ClanSearchPage page = co_await _api.Get<ClanSearchPage>(std::move(path));
    co_return std::move(page.Clans);
}

Task<ClanDto> ClanClient::ViewAsync(std::string clanId)
{
    return _api.Get<ClanDto>("/v1/clans/" + clanId);
}

Task<> ClanClient::CreateAsync(std::string name, std::string tag, std::string description, std::string emblem, std::string joinPolicy)
{
    return ThenLoad(_api.Post<void>(
        "/v1/clans",
        JsonObject{{"name", name}, {"tag", tag}, {"description", description}, {"emblem", emblem}, {"joinPolicy", joinPolicy}}));
}

Task<ClanJoinResult> ClanClient::JoinAsync(std::string clanId)
{
    ClanJoinResult result;
    constexpr auto join = [](ApiClient& api, std::string path, ClanJoinResult& into) -> Task<>
    { into = co_await api.Post<ClanJoinResult>(std::move(path)); };
    co_await ThenLoad(join(_api, "/v1/clans/" + clanId + "/join", result));
    co_return result;
}

Task<> ClanClient::LeaveAsync()
{
    return ThenLoad(_api.Post<void>("/v1/clans/mine/leave"));
}

Task<> ClanClient::AcceptInviteAsync(std::string inviteId)
{
    return ThenLoad(_api.Post<void>("/v1/clans/invites/" + inviteId + "/accept"));
}

Task<> ClanClient::DeclineInviteAsync(std::string inviteId)
{
    return ThenLoad(_api.Post<void>("/v1/clans/invites/" + inviteId + "/decline"));
}

Task<> ClanClient::CancelRequestAsync(std::string requestId)
{
    return ThenLoad(_api.Delete<void>("/v1/clans/requests/" + requestId));
}

Task<std::vector<ClanJoinRequestDto>> ClanClient::RequestsAsync(std::string clanId)
{
    ClanRequestsPage page = co_await _api.Get<ClanRequestsPage>("/v1/clans/" + clanId + "/requests");
    co_return std::move(page.Requests);
}

Task<> ClanClient::AcceptRequestAsync(std::string requestId)
{
    return ThenLoad(_api.Post<void>("/v1/clans/requests/" + requestId + "/accept"));
}

Task<> ClanClient::DeclineRequestAsync(std::string requestId)
{
    return ThenLoad(_api.Post<void>("/v1/clans/requests/" + requestId + "/decline"));
}

Task<> ClanClient::InviteAsync(std::string clanId, std::string userId)
{
    return _api.Post<void>("/v1/clans/" + clanId + "/invites", JsonObject{{"userId", userId}});
}

Task<> ClanClient::SetRoleAsync(std::string clanId, std::string userId, std::string role)
{
    return ThenLoad(_api.Post<void>("/v1/clans/" + clanId + "/members/" + userId + "/role", JsonObject{{"role", role}}));
}

Task<> ClanClient::KickAsync(std::string clanId, std::string userId)
{
    return ThenLoad(_api.Delete<void>("/v1/clans/" + clanId + "/members/" + userId));
}

Task<> ClanClient::TransferAsync(std::string clanId, std::string userId)
{
    return ThenLoad(_api.Post<void>("/v1/clans/" + clanId + "/owner", JsonObject{{"userId", userId}}));
}

Task<> ClanClient::UpdateAsync(std::string clanId, std::string description, std::string emblem, std::string joinPolicy)
{
    return ThenLoad(_api.Patch<void>("/v1/clans/" + clanId,
                                     JsonObject{{"description", description}, {"emblem", emblem}, {"joinPolicy", joinPolicy}}));
}

Task<> ClanClient::DisbandAsync(std::string clanId)
{
    return ThenLoad(_api.Delete<void>("/v1/clans/" + clanId));
}

}
