/*
 * Works out the flags for the hour and the bot's own state that other bot code reads through the
 * getters.
 */
#include "games/gloamforge/bot/dangers/BotSenses.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"

namespace Zuvo::Games::Gloamforge
{

void BotSenses::Update(const Moment& m)
{
    // Cleared first, so leave to sprint lasts only until the next update.
    _sprintOk = false;
    _quiet = _bot.Listener.Sense(m);
    // The dusk before a stormy night counts already, without waiting for lightning.
    _stormNight = CraftWeather::LightningNow(m.Spec, m.Clock) ||
                  (m.Clock.Part == DayPart::Dusk && CraftWeather::SkyOn(m.Spec, m.Clock.Night) == CraftWeather::Sky::Storm);
    _stormDay = m.Clock.Part == DayPart::Day && CraftWeather::DayStorm(m.Spec, m.Clock.Night);
    _dayWalkers = m.Spec.Realm == Realm::EmberDeep && m.Clock.Part == DayPart::Day && m.Clock.Night > 1;
    _withered = m.Me.Withering;
    _bot.Rooms.Sense(m);
    _bot.Fireballs.Watch(m);
}

bool BotSenses::InSight(const Moment& m, const MobNet& mob)
{
    return m.World.LineOfSight(m.Eye(), mob.Position() + Up * (MobKinds::BodyHeight(mob.Kind) / 2.0f));
}

}
