#include "games/parkour/BotProcess.h"
#include "platform/net/Roles.h"

int main(int count, char** arguments)
{
    using Zuvo::Games::Parkour::Testing::BotProcess;
    return Zuvo::Platform::Testing::Main(count, arguments, {{BotProcess::Option, &BotProcess::Main}});
}
