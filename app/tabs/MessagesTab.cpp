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
    const int load = ++_loads;
    ConversationsResponse answer;
    const std::optional<ApiException> refusal = co_await RefusalOf(Into(answer, _app.Chat.ConversationsAsync()));
    if (!self || load != _loads)
        co_return;
    if (refusal)
    {
        if (_list->ChildCount() == 0)
            _list->Add(Ui::Paragraph(ErrorText::For(_app.Loc, *refusal), "muted"));
        co_return;
    }
    WhenFree([this, conversations = std::move(answer.Conversations)] { List(conversations); });
}

void MessagesTab::List(const std::vector<ConversationDto>& conversations)
{
    const Loc& loc = _app.Loc;
    _list->Clear();
    for (const ConversationDto& conversation : conversations)
    {
        if (conversation.Kind != "DM")
            continue;
        const std::string title = TitleOf(conversation);
        const bool isOpen = conversation.ConversationId == _open;
        Element& row = _list->Add(Ui::Row("list-item", "conversation", isOpen ? "conversation--open" : ""));
        row.Name = conversation.ConversationId;
        row.Add(Ui::Label(title, "grow"));
        if (conversation.Unread > 0 && !isOpen)
            row.Add(Ui::Label(loc.Number(conversation.Unread), "badge"));
        row.On(UiEventKind::Click, [this, id = conversation.ConversationId, title](UiEvent&) { Open(id, title); });
    }
    if (_list->ChildCount() == 0)
        _list->Add(Ui::Paragraph(loc.T("messages.none"), "muted"));

    const std::string pending = std::exchange(PendingConversation, {});
    if (pending.empty())
        return;
    const auto known = std::ranges::find(conversations, pending, &ConversationDto::ConversationId);
    Open(pending, known == conversations.end() || known->Members.empty() ? "" : TitleOf(*known));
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
