#pragma once

#include "app/studios/AvatarStudio.h"
#include "app/studios/Poster.h"
#include "app/studios/Staging.h"

/// The scenes of posters, each in the world of its game. They build below the root and say how to photograph it.
namespace Zuvo::Shell::Stages
{

Shot Survival(Object& root);
Shot Quillnap(Object& root);
Shot Parkour(Object& root);
Shot Mystery(Object& root);
Shot Creative(Object& root);
Shot Town(Object& root);
Shot Clash(Object& root);
Shot Gloamforge(Object& root);
Shot Hub(Object& root);

// Anomalies in a corridor of their site
Shot Scp173(Object& root);
Shot Scp096(Object& root);
Shot Scp106(Object& root);
Shot Scp049(Object& root);
Shot Scp939(Object& root);
Shot Scp966(Object& root);
Shot Scp457(Object& root);
Shot Scp008(Object& root);
Shot Scp280(Object& root);
Shot Scp513(Object& root);
Shot Scp2006(Object& root);
Shot Scp682(Object& root);
Shot Scp178(Object& root);
Shot Scp372(Object& root);
// Close to their victim
Shot Scp303(Object& root);
Shot Scp035(Object& root);
Shot Scp3199(Object& root);
Shot Scp250(Object& root);
Shot Scp017(Object& root);
Shot Scp1471(Object& root);
Shot Scp066(Object& root);
Shot Scp650(Object& root);
Shot Scp244(Object& root);
// Where nothing else lives
Shot Scp079(Object& root);
Shot Scp3008(Object& root);
Shot Scp860(Object& root);
Shot Scp087(Object& root);
Shot Scp019(Object& root);
Shot Scp432(Object& root);
Shot Scp265(Object& root);
Shot Scp125(Object& root);

inline const Platform::AvatarConfig& Outfit(int index)
{
    return AvatarStudio::Outfits()[static_cast<size_t>(index)];
}

}
