#include "backend/Program.h"

int main(int count, char** words)
{
    return Zuvo::Backend::RunProgram(count, words);
}
