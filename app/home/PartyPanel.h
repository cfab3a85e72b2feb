#pragma once

#include <memory>
#include <string>

#include "app/Names.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{
class ChatPanel;
struct PartyDto;
struct PartyMemberDto;
}

namespace Zuvo::Shell
{

class HomeScreen;

/// The party at the side of home, with what its leader may do and its chat. Nothing changes here before the backend has said so.
class PartyPanel
{
public:
    PartyPanel(App& app, HomeScreen& home);
    ~PartyPanel();

    const std::shared_ptr<Element> Root = Ui::Panel("party");

    /// As the party is now. Its chat stays as long as it is the same conversation.
    void RenderParty();

private:
    void AddMember(const PartyMemberDto& member, bool leading);
    void OpenMenu(const PartyMemberDto& member);
    void AddActions(const PartyDto& party);
    void ShowChat(const std::string& conversation);
    /// Fits it into the height that the members leave, so that its field is in sight.
    void FitChat();
    void DropPartyChat();

    App& _app;
    HomeScreen& _home;
    ScrollView& _scroll;
    Element& _info;
    std::unique_ptr<ChatPanel> _chat;
    std::string _chatId;    ///< The party's conversation.
};

}
