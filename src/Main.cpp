#include "engine/app/Application.h"
#include "engine/scene/Scenes.h"

int main(int argc, char** argv) {
    Application application({.title = "Slambuckle", .sidePicture = "art/side-curtain.svg"});
    return application.Run(argc, argv, [] { Scenes::Load("start"); });
}
