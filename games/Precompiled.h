// What nearly every file of the games and of the app reads anyway: the compiler takes it in once for all of them. Each file
// still includes what it uses, and what is edited often does not belong here: an edit makes every game build again.

#include "base/Precompiled.h"

#include "base/Color.h"
#include "base/Event.h"
#include "base/Math.h"
#include "base/Text.h"
#include "engine/graphics/Renderer.h"
#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "engine/world/Component.h"
#include "engine/world/World.h"
#include "platform/net/GameRunner.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/net/session/WorldSlot.h"
#include "platform/ui/Ui.h"
