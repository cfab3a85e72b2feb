#include "games/social/Friend.h"
#include "platform/net/Roles.h"

int main(int count, char** arguments)
{
    using Zuvo::Games::Social::Testing::FriendProcess;
    return Zuvo::Platform::Testing::Main(count, arguments, {{FriendProcess::Option, &FriendProcess::Main}});
}
