#include "games/vantorbel/BotProcess.h"
#include "platform/net/Roles.h"

int main(int count, char** arguments)
{
    using Zuvo::Games::Vantorbel::Testing::BotProcess;
    return Zuvo::Platform::Testing::Main(count, arguments, {{BotProcess::Option, &BotProcess::Main}});
}
