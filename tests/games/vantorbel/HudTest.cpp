#include "games/vantorbel/FastArena.h"
#include "games/vantorbel/hud/ClashHud.h"
#include "games/vantorbel/session/server/ClashRoom.h"
#include "platform/ui/UiTest.h"

using namespace Zuvo;
using namespace Zuvo::Games::Vantorbel;
using namespace Zuvo::Games::Vantorbel::Testing;

using ArenaHudTest = Platform::UiTest;

TEST_F(ArenaHudTest, NewsOfFallsAndReturnsFitsTheCores)
{
    World.Keep(TheApp().Root);
    FastArena arena(World, ClashArenas::GraveyardId);
    arena.Join("ada");
    arena.Join("bo");
    ClashAgent& me = arena.Agent("ada");
    arena.Session->Owner().Add<ClashHud>(*arena.Session, TheApp()).Whom = me;
    arena.Start();

    const auto says = [&](ClashNote note, const char* key)
    {
        Root->ClearToasts();
        arena.Frame();
        me.NoteReceived.Raise(note, 0);
        std::vector<Label*> bubbles;
        Column().MessagesArea.FindAll(bubbles, "hud-col__text");
        return std::ranges::any_of(bubbles, [&](const Label* bubble) { return bubble->Text() == TheApp().Loc.T(key); });
    };
    EXPECT_TRUE(says(ClashNote::Downed, "clash.note.downed"));
    EXPECT_TRUE(says(ClashNote::Respawned, "clash.note.respawned"));
    ClashMatch& match = arena.Session->Room()->Match;
    while (match.CoreStanding(1))
        match.HitCore("ada", 1, arena.Session->ServerTime());
    EXPECT_TRUE(says(ClashNote::Downed, "clash.note.downed"));
    EXPECT_TRUE(says(ClashNote::Respawned, "clash.note.coredestroyed"));
    while (match.CoreStanding(0))
        match.HitCore("bo", 0, arena.Session->ServerTime());
    EXPECT_TRUE(says(ClashNote::Downed, "clash.out"));
}
