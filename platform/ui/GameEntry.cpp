#include "platform/ui/GameEntry.h"

#include "engine/world/Tasks.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/ui/GameFacts.h"
#include "platform/ui/Refusals.h"

namespace Zuvo::Platform
{

namespace
{

Task<> FillRecord(App& app, Ref<Label> line, std::string gameId)
{
    co_await app.Progress.RefreshAsync();
    if (line && line->GetPanel())
        line->SetText(RecordText::For(app.Loc, gameId, app.Progress.For(gameId)));
}

}

void GameEntry::Queue(App& app, std::string_view gameId, std::string_view mode, std::optional<std::string> mapId)
{
    QueueOrTell(app, WithoutAnswer(Matchmaking::Queue(app, Matchmaking::RequestFor(app, gameId, mode, std::move(mapId)))));
}

std::function<void()> GameEntry::ToQueue(std::string_view mode, std::optional<std::string> mapId) const
{
    return [&app = _app, id = _gameId, mode, mapId] { Queue(app, id, mode, mapId); };
}

GameEntry::Choices GameEntry::Ways(bool friends)
{
    Choices ways{{_app.Loc.T("game.play"), ToQueue(Matchmaking::Quick), true}};
    if (friends)
        ways.push_back({_app.Loc.T("game.private_room"), ToQueue(Matchmaking::Private)});
    return ways;
}

void GameEntry::AddRecords(const AddLine& add)
{
    const Ref<Label> record = add(RecordText::For(_app.Loc, _gameId, _app.Progress.For(_gameId)));
    if (!_app.Progress.Loaded())
        Start(FillRecord(_app, record, _gameId));
}

void GameEntry::KeepText(Element& modal)
{
    if (Element* text = modal.Find("modal__text"))
        text->Style().FlexShrink(0);
}

void GameEntry::InsertAboveButtons(Element& modal, std::shared_ptr<Element> element)
{
    Element& panel = *modal.Find("modal");
    panel.Insert(panel.ChildCount() - 1, std::move(element));
}

void GameEntry::InsertList(Element& modal, std::shared_ptr<Element> list)
{
    KeepText(modal);
    InsertAboveButtons(modal, std::move(list));
}

}
