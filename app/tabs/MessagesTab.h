#pragma once

#include <memory>
#include <string>

#include "app/tabs/TabPage.h"

namespace Zuvo::Platform
{
class ChatPanel;
struct ConversationDto;
}

namespace Zuvo::Shell
{

/// The player's conversations between two, and the open one beside them.
class MessagesTab final : public TabPage
{
public:
    /// Opened by itself as soon as the tab is shown next.
    inline static std::string PendingConversation;

    explicit MessagesTab(const PagePlace& place);
    ~MessagesTab() override;

    void Render() override;
    void Changed() override { Start(Load()); }

private:
    Task<> Load();
    void List(const std::vector<ConversationDto>& conversations);
    void Open(const std::string& conversationId, const std::string& title);

    Ref<Element> _list, _host;
    std::unique_ptr<ChatPanel> _chat;
    std::string _open;    ///< Its conversation's id.
    int _loads = 0;       ///< Begun so far: only the latest counts.
};

}
