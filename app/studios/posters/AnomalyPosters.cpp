#include "app/studios/posters/Stages.h"

namespace Zuvo::Shell
{

std::span<const Poster> AnomalyPosters()
{
    using namespace Stages;
    static const Poster posters[] = {
        {"scp173", Scp173},   {"scp096", Scp096}, {"scp106", Scp106}, {"scp049", Scp049}, {"scp939", Scp939},   {"scp966", Scp966},
        {"scp457", Scp457},   {"scp008", Scp008}, {"scp280", Scp280}, {"scp513", Scp513}, {"scp2006", Scp2006}, {"scp682", Scp682},
        {"scp178", Scp178},   {"scp372", Scp372}, {"scp303", Scp303}, {"scp079", Scp079}, {"scp3008", Scp3008}, {"scp035", Scp035},
        {"scp3199", Scp3199}, {"scp860", Scp860}, {"scp250", Scp250}, {"scp017", Scp017}, {"scp087", Scp087},   {"scp019", Scp019},
        {"scp1471", Scp1471}, {"scp066", Scp066}, {"scp650", Scp650}, {"scp432", Scp432}, {"scp265", Scp265},   {"scp244", Scp244},
        {"scp125", Scp125},   {"scp", Scp173},    // the home screen's card for all of them
    };
    return posters;
}

}
