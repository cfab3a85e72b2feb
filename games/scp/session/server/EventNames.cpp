#include "games/scp/session/server/EventNames.h"

#include "base/EnumNames.h"

namespace Zuvo::Games::Scp
{

std::string_view NameOf(Logic::SiteEventKind kind)
{
    return Zuvo::NameOf<Logic::SiteEventKind::Blinded>(kind);
}

}
