#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/tabs/TabPage.h"
#include "platform/records/ClanRecords.h"

namespace Zuvo::Platform
{
class ChatPanel;
}

namespace Zuvo::Shell
{

/// Clans: a way into one for players without a clan, else the clan with its people, its settings and its chat.
///
/// The upper half is drawn anew with every news. The lower half holds what the player types, so it stays until they enter or leave
/// a clan or get another role.
class ClanTab final : public TabPage
{
public:
    explicit ClanTab(const PagePlace& place);
    ~ClanTab() override;

    void Render() override;
    void Changed() override { Start(Reload(false)); }

private:
    Task<> Reload(bool refreshClan);
    Task<> LoadRequests(bool refreshClan);
    void Draw();
    void Build(const std::optional<ClanDto>& clan);
    /// Makes a button's call, then loads again what the page shows.
    void Act(Task<> call, std::string_view success = {}, bool refreshClan = false);

    // Without a clan
    void DrawWaiting(Element& into);
    void BuildFinder(Element& into);
    Task<> Search(std::string query);
    std::shared_ptr<Element> ClanRow(const ClanCardDto& clan);
    Task<> Join(std::string clanId);

    // In one
    void DrawClan(Element& into, const ClanDto& clan);
    std::shared_ptr<Element> MemberRow(const ClanDto& clan, const ClanMemberDto& member);
    void AddMemberActions(Element& row, const ClanDto& clan, const ClanMemberDto& member, bool owner);
    void BuildManage(Element& into, const ClanDto& clan);
    void AddFriendsToInvite(Element& into, const ClanDto& clan);
    void Confirm(std::string_view title, const std::string& body, std::function<void()> action, bool primary = false);
    void UpdateChat(const std::optional<ClanDto>& clan);

    /// Two buttons that go round through emblems and ways to join.
    void AddEmblemAndPolicy(Element& into);
    std::string EmblemName(const std::string& emblem) const;
    std::string PolicyName(const std::string& policy) const;
    static std::string ClanName(const ClanCardDto& clan);
    static bool IsStaff(const ClanDto& clan);

    Ref<Element> _body, _chatHost;
    Ref<Element> _dynamic;                         ///< The upper half.
    Ref<Element> _results;                         ///< What the search found.
    std::optional<std::string> _builtFor;          ///< Clan and role that the lower half is for; an empty text for no clan.

    std::unique_ptr<ChatPanel> _chat;
    std::string _chatId;

    std::vector<ClanJoinRequestDto> _requests;     ///< For owner and officers.

    std::string _emblem = "lantern";
    std::string _policy = "REQUEST";
};

}
