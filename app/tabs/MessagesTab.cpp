#include "app/tabs/MessagesTab.h"

#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/social/ChatClient.h"
#include "platform/ui/ChatPanel.h"

namespace Zuvo::Shell
{

namespace
{

const bool Registered = HomePages::Register<MessagesTab>("messages");

std::string TitleOf(const ConversationDto& conversation)
{
    return conversation.Members.empty() ? "?" : conversation.Members.front().DisplayName;
}

}

MessagesTab::MessagesTab(const PagePlace& place) : TabPage(place) {}
MessagesTab::~MessagesTab() = default;

void MessagesTab::Render()
{
    _root.Clear();
    Element& row = _root.Add(Ui::Row("grow"));
    row.Style().AlignItems(Align::Stretch);
    _list = row.Add(Ui::Scroll("conversations"));
    _list->Style().Width(360).FlexShrink(0);
    _host = row.Add(Ui::Column("grow"));
    Start(Load());
}

Task<> MessagesTab::Load()
{
    const Ref<MessagesTab> self = this;
    const Loc& loc = _app.Loc;
    ConversationsResponse answer;
    const std::optional<ApiException> refusal = co_await RefusalOf(Into(answer, _app.Chat.ConversationsAsync()));
    if (!self)
        co_return;
    if (refusal)
    {
        _list->Add(Ui::Paragraph(ErrorText::For(loc, *refusal), "muted"));
        co_return;
    }

    for (const ConversationDto& conversation : answer.Conversations)
    {
        if (conversation.Kind != "DM")
            continue;
        const std::string title = TitleOf(conversation);
        Element& row = _list->Add(Ui::Row("list-item", "conversation"));
        row.Name = conversation.ConversationId;
        row.Add(Ui::Label(title, "grow"));
        if (conversation.Unread > 0)
            row.Add(Ui::Label(loc.Number(conversation.Unread), "badge"));
        row.On(UiEventKind::Click, [this, id = conversation.ConversationId, title](UiEvent&) { Open(id, title); });
    }
    if (_list->ChildCount() == 0)
        _list->Add(Ui::Paragraph(loc.T("messages.none"), "muted"));

    const std::string pending = std::exchange(PendingConversation, {});
    if (pending.empty())
        co_return;
    const auto known = std::ranges::find(answer.Conversations, pending, &ConversationDto::ConversationId);
    Open(pending, known == answer.Conversations.end() || known->Members.empty() ? "" : TitleOf(*known));
}

void MessagesTab::Open(const std::string& conversationId, const std::string& title)
{
    if (Element* before = _list->Find("", _open); before && !_open.empty())
        before->RemoveClass("conversation--open");
    _open = conversationId;
    if (Element* now = _list->Find("", _open))
    {
        now->AddClass("conversation--open");
        if (Element* unread = now->Find("badge"))
            unread->Remove();
    }

    _chat = std::make_unique<ChatPanel>(_app);
    _chat->Root->AddClass("grow");
    _chat->Root->Style().Width(Percent(100)).MaxHeight(Unset);
    _chat->SetChannels({{"dm:" + conversationId, title}});
    _host->Add(_chat->Root);
}

}
