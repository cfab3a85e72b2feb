#include "platform/ui/session/ResultButtons.h"

#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{

void ResultButtons::Add(Element& row, App& app, bool playAgain)
{
    const SessionCoordinator* session = SessionCoordinator::Instance();
    const SessionJoinDto* current = session ? session->Current() : nullptr;
    const bool offersAgain = playAgain && current && Matchmaking::CanPlayAgain(current->GameId, current->MapId);
    const auto add = [&](std::string_view key, bool isFirst, void (*act)(SessionCoordinator&))
    {
        row.Add(Ui::Button(app.Loc.T(key), [act]
        {
            if (SessionCoordinator* session = SessionCoordinator::Instance())
                act(*session);
        }, isFirst ? "btn--primary" : "btn--ghost"));
    };
    if (offersAgain)
        add("session.play_again", true, [](SessionCoordinator& session) { session.PlayAgain(); });
    add("session.back_to_party", !offersAgain, [](SessionCoordinator& session) { session.BackToParty(); });
}

}
