#include "games/social/Roles.h"

int main(int count, char** arguments)
{
    return Zuvo::Games::Social::Testing::Main(count, arguments);
}
