#include "games/mystery/BotProcess.h"
#include "platform/net/Roles.h"

int main(int count, char** arguments)
{
    using Zuvo::Games::Mystery::Testing::BotProcess;
    return Zuvo::Platform::Testing::Main(count, arguments, {{BotProcess::Option, &BotProcess::Main}});
}
