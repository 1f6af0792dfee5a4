#include "Program.h"

int main(int argc, char** argv) {
    return GameMain(argc, argv);
}
